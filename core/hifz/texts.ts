import { surahName } from '@/core/player/texts';
import type { Portion } from '@/core/quran/units';
import type { I18n } from '@/core/text/i18n';

/** "An-Naas 1–6", or "Al-Baqara 255". */
export function rangeLabel({ surah, from, to }: Portion, { t, number }: I18n): string {
  const name = surahName(surah);
  return to > from
    ? t('hifzSide.range', { surah: name, from: number(from), to: number(to) })
    : t('hifzSide.range.one', { surah: name, ayah: number(from) });
}

const NAMED_MAX = 3;

/** The first few portions by name. */
export const rangeList = (portions: readonly Portion[], i18n: I18n) =>
  portions
    .slice(0, NAMED_MAX)
    .map((portion) => rangeLabel(portion, i18n))
    .join(', ') + (portions.length > NAMED_MAX ? '…' : '');
