import { quranLayers } from '@/core/content/list';
import type { Settings } from '@/core/document/document';
import { scriptLayer } from '@/core/document/layers';
import { SURAHS } from '@/core/quran/surahs';
import type { QuranText } from '@/core/quran/text';
import { quranTextSize } from '@/core/quran/verse-card';
import type { I18n } from '@/core/text/i18n';

// Shares an ayah as a picture or as text.

export type ShareContent = {
  label: string;
  arabic: string;
  /** The `font` of the layer that gave the Arabic. */
  arabicFont: string;
  /** The Arabic to share as text: in the Madinah script if the shown one has signs that other apps' fonts lack. */
  plain: { arabic: string; source: string };
  meaning: string;
  meaningDir: 'ltr' | 'rtl';
  reference: string;
  /** The sources of the texts, or "". */
  arabicSource: string;
  meaningSource: string;
  size: ReturnType<typeof quranTextSize>;
};

/** `translation` is a layer's id, or "". */
export function shareContent(
  text: QuranText,
  settings: Settings,
  i18n: I18n,
  translation: string,
  surah: number,
  ayah: number,
): ShareContent {
  const { t, number } = i18n;
  const { name } = SURAHS[surah - 1];
  const layerOf = (id?: string) => quranLayers().find((layer) => layer.id === id);
  const first = (...ids: (string | undefined)[]) =>
    ids.map(layerOf).find((layer) => layer && text.ayah(layer.id, surah, ayah));
  const script = first(scriptLayer(settings)?.id, 'ar-madinah', 'ar');
  const arabic = script ? text.ayah(script.id, surah, ayah) : '';
  const plain = PRIVATE_SIGN.test(arabic) ? first('ar-madinah', 'ar') : script;
  const layer = layerOf(translation);
  const meaning = layer ? text.ayah(layer.id, surah, ayah) : '';
  return {
    label: t('reader.r2.share.label', { n: number(surah), surah: name }),
    arabic,
    arabicFont: script?.font ?? '',
    plain: { arabic: plain ? text.ayah(plain.id, surah, ayah) : '', source: plain?.source.name ?? '' },
    meaning,
    meaningDir: layer?.dir ?? 'ltr',
    reference: t('reader.r2.share.ref', { surah: name, ref: `${number(surah)}:${number(ayah)}` }),
    arabicSource: script?.source.name ?? '',
    meaningSource: meaning ? (layer?.source.name ?? '') : '',
    size: quranTextSize(arabic),
  };
}

/** A character that only the text's own font draws right: others have none for it, or an Arabic ligature. */
const PRIVATE_SIGN = /[\p{Co}\ufd35-\ufd3d\ufd40-\ufdbb]/u;

export function shareText({ plain, meaning, reference, meaningSource }: ShareContent): string {
  const origin = [reference, plain.source, meaningSource].filter(Boolean).join(' · ');
  return [plain.arabic, meaning, origin].filter(Boolean).join('\n\n');
}

/** The card is laid out this wide, and becomes a picture three times as large. */
export const SHARE_CARD = { width: 360, least: 450, picture: 1080 } as const;

export const SHARE_TYPE: Record<ShareContent['size'], { arabic: number; meaning: number; lines: number }> = {
  small: { arabic: 24, meaning: 15.5, lines: 22 },
  medium: { arabic: 30, meaning: 17, lines: 24.5 },
  large: { arabic: 37, meaning: 19, lines: 27 },
};
