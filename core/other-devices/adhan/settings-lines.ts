import type { FardPrayer } from '@/core/prayer/terms';
import type { TextKey } from '@/core/text/en';
import type { I18n } from '@/core/text/i18n';
import type { AdhanOutcome } from './adhan-record';

// Lines about adhans in a TV's own settings.

const SHOWN = 6;

type LastAdhans = {
  record: readonly AdhanOutcome[];
  due: readonly { key: string; prayer: FardPrayer; at: Date }[];
  /** Keys of the adhans that began. */
  played: readonly string[];
  /** When the record began, in ms. */
  since: number;
  now: Date;
};

/** Whether the last adhans played, newest first. */
export function lastAdhansView(
  { record, due, played, since, now }: LastAdhans,
  { t, prayer: nameOf, time, dateWith }: I18n,
) {
  const outcomeOf = (key: string, at: number) => {
    if (!played.includes(key)) return 'missed';
    return at < since ? 'played' : 'started';
  };
  const unrecorded = due
    .filter(({ key }) => !record.some((each) => each.key === key))
    .map(({ key, prayer, at }) => ({ prayer, at: +at, outcome: outcomeOf(key, +at), muted: undefined }));
  const lines = [...record, ...unrecorded]
    .sort((a, b) => b.at - a.at)
    .slice(0, SHOWN)
    .map(({ prayer, outcome, muted, at: ms }) => {
      const at = new Date(ms);
      const key = outcome === 'played' && muted ? 'playedMuted' : outcome;
      const line = t(`adhanRecord.${key}` as TextKey, { prayer: nameOf(prayer), time: time(at) });
      if (at.toDateString() === now.toDateString()) return line;
      return t('adhanRecord.onDay', { day: dateWith(at, { weekday: 'short' }), line });
    });
  return lines.length > 0
    ? { value: lines[0], help: t('adhanRecord.help', { list: lines.join('; ') }), lines }
    : { value: t('adhanRecord.none'), help: t('adhanRecord.help.none'), lines };
}

type Waking = { canWake: boolean; android?: { overlayAllowed: boolean; canOpenAlarms: boolean } };

/** Says why a TV can't open the app for an adhan, and which setting allows it; null if it can. */
export function wakeNoticeView({ canWake, android }: Waking, { t }: I18n) {
  const notice = (value: TextKey, help: TextKey, fix?: 'overlay' | 'alarms') => ({
    value: t(value),
    help: t(help),
    fix,
  });
  if (canWake) return null;
  if (!android) return notice('tv.wake.value.open', 'tv.wake.help.open');
  if (!android.overlayAllowed) return notice('tv.wake.value.overlay', 'tv.wake.help.permission', 'overlay');
  return android.canOpenAlarms
    ? notice('tv.wake.value.alarms', 'tv.wake.help.permission', 'alarms')
    : notice('tv.wake.value.alarms', 'tv.wake.help.alarms.settings');
}
