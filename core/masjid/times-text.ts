import type { Settings } from '@/core/document/document';
import type { JumuahSession } from '@/core/document/masjid-times';
import { minutesLabel } from '@/core/text/date-forms';
import type { I18n } from '@/core/text/i18n';
import { formatTimeWithCity } from '@/core/text/zone-times';
import { masjidZone } from './in-force';

/** The times of one session that are known: "Khutbah 1:00 PM · Prayer 1:30 PM". */
export const sessionText = (i18n: I18n, { khutbah, prayer }: Pick<JumuahSession, 'khutbah' | 'prayer'>) =>
  joinWithDots([
    khutbah !== null && i18n.t('masjid.jumuah.khutbah', { time: minutesLabel(i18n, khutbah) }),
    prayer !== null && i18n.t('masjid.jumuah.prayer', { time: minutesLabel(i18n, prayer) }),
  ]);

/** An instant on the clock of the masjid that is the user's in these settings. */
export const masjidTimeText = (i18n: I18n, at: Date, settings: Settings) =>
  formatTimeWithCity(i18n, at, masjidZone(settings));

/** All Friday sessions in one line. */
export function sessionsText(i18n: I18n, sessions: readonly JumuahSession[]): string {
  const [first] = sessions;
  if (sessions.length <= 1)
    return first ? joinWithDots([first.label, sessionText(i18n, first)]) : jumuahText(i18n, []);
  const khutbahs = sessions.flatMap(({ khutbah }) => khutbah ?? []);
  if (khutbahs.length < sessions.length) {
    return jumuahText(
      i18n,
      sessions.map(({ khutbah, prayer }) => khutbah ?? prayer ?? 0),
    );
  }
  const times = khutbahs.map((minute) => minutesLabel(i18n, minute)).join(', ');
  return i18n.t('masjid.jumuah.several', { count: i18n.number(sessions.length), times });
}

/** Friday's times, if it isn't known which is the khutbah's. */
export const jumuahText = (i18n: I18n, minutes: readonly number[]) =>
  minutes.length > 0
    ? `${i18n.t('masjid.jumuah')} ${minutes.map((minute) => minutesLabel(i18n, minute)).join(' · ')}`
    : i18n.t('masjid.jumuah.none');

const CLOCK_WITH_HALF = /^(.*\d)[^\p{L}\d]*([ap])\.?m\.?$/iu;

/** A time and, where the clock has halves, its AM or PM, which is written smaller. */
export function clockParts(text: string): { clock: string; period: string } {
  const [, clock, half] = CLOCK_WITH_HALF.exec(text.trim()) ?? [];
  return half ? { clock, period: `${half.toUpperCase()}M` } : { clock: text.trim(), period: '' };
}

/** Joins the parts that aren't empty with dots. */
export const joinWithDots = (parts: readonly (string | false | null | undefined)[]) =>
  parts.filter(Boolean).join(' · ');
