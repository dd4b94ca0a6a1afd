import { quranLayers, scriptLayers } from '@/core/content/list';
import { isContentId, type QuranLayer } from '@/core/content/terms';
import { DEFAULT_SCRIPT } from '@/core/quran/surahs';
import { type Settings, withQuran } from './document';
import { DEFAULT_TRANSLATION, DEFAULT_TRANSLITERATION } from './terms';

// Which texts of the Quran are shown. While a chosen text is missing from the content list another one is shown. The
// choice stays as it is, so that the text is used again once it is back.

type Kind = QuranLayer['kind'];

export const isListedLayer = (id: string, kind: Kind) =>
  quranLayers().some((layer) => layer.id === id && layer.kind === kind);

export const translationInUse = ({ quran }: Settings) => layerInUse(quran.translation, 'translation');
export const transliterationInUse = ({ quran }: Settings) =>
  layerInUse(quran.transliteration, 'transliteration');

/** The id of the usual layer of a kind, else of the first one, else "". */
export function defaultLayer(kind: Kind): string {
  const usual = usualLayer(kind);
  if (isListedLayer(usual, kind)) return usual;
  return quranLayers().find((layer) => layer.kind === kind)?.id ?? '';
}

/** The translation for screens that always show a meaning, even while translations are off. */
export function meaningTranslation(settings: Settings): string {
  const shown = translationInUse(settings);
  if (shown !== 'off') return shown;
  const { lastTranslation } = settings.quran;
  return isListedLayer(lastTranslation, 'translation') ? lastTranslation : defaultLayer('translation');
}

/** The direction in which a text is written. */
export const layerDir = (id: string) => quranLayers().find((layer) => layer.id === id)?.dir ?? 'ltr';

export function withTranslationToggled(settings: Settings): Settings {
  const { translation, lastTranslation } = settings.quran;
  if (translationInUse(settings) !== 'off') {
    return withQuran(settings, { translation: 'off', lastTranslation: translation });
  }
  const awaited = isAwaited(lastTranslation) && isListedLayer(DEFAULT_TRANSLATION, 'translation');
  const next =
    isListedLayer(lastTranslation, 'translation') || awaited ? lastTranslation : defaultLayer('translation');
  if (!next || (next === translation && next === lastTranslation)) return settings;
  return withQuran(settings, { translation: next, lastTranslation: next });
}

/** Switches to `preferred` if it exists: the transliteration that the reader showed last. */
export function withTransliterationToggled(settings: Settings, preferred = ''): Settings {
  if (transliterationInUse(settings) !== 'off') return withQuran(settings, { transliteration: 'off' });
  const usual = defaultLayer('transliteration');
  const canPrefer = isListedLayer(preferred, 'transliteration') || isAwaited(preferred);
  const next = usual && canPrefer ? preferred : usual;
  return !next || next === settings.quran.transliteration
    ? settings
    : withQuran(settings, { transliteration: next });
}

/** The chosen Arabic text, else the default one. */
export function scriptLayer({ quran }: Settings): QuranLayer | undefined {
  const scripts = scriptLayers();
  return (
    scripts.find(({ id }) => id === quran.script) ??
    scripts.find(({ id }) => id === DEFAULT_SCRIPT) ??
    quranLayers().find(({ id }) => id === 'ar')
  );
}

const usualLayer = (kind: Kind) => (kind === 'translation' ? DEFAULT_TRANSLATION : DEFAULT_TRANSLITERATION);

function layerInUse(id: string, kind: Kind): string {
  if (id === 'off' || isListedLayer(id, kind)) return id;
  return isListedLayer(usualLayer(kind), kind) ? usualLayer(kind) : 'off';
}

/** Whether a later catalog may still bring the layer: the content list has no entry of this id. */
const isAwaited = (id: string) => isContentId(id) && quranLayers().every((layer) => layer.id !== id);
