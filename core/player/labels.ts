import type { I18n } from '@/core/text/i18n';

export const speedLabel = (rate: number, i18n: I18n) =>
  i18n.t('quran.speed', { rate: rate.toLocaleString(i18n.locale, { maximumFractionDigits: 2 }) });

/** Names the silence after an ayah. A negative one lasts as long as the ayah. */
export function pauseAfterLabel(ms: number, i18n: I18n): string {
  if (ms === 0) return i18n.t('quran.pauseAfter.off');
  if (ms < 0) return i18n.t('quran.pauseAfter.ayah');
  return i18n.t('quran.pauseAfter.seconds', { n: i18n.number(ms / 1000) });
}
