import type { PlayerState } from '@/core/player/state';
import type { I18n } from '@/core/text/i18n';

/** Why nothing is heard of the surah that is read, where the dock doesn't tell; "" for no reason. */
export function statusLine({ status, sajdah, surah }: PlayerState, read: number, { t }: I18n): string {
  if (surah !== read) return '';
  if (status === 'error') return t('quran.audioFailed');
  return status === 'paused' && sajdah ? t('quran.sajdahPause') : '';
}
