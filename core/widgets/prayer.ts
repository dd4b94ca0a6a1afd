import { inRamadan } from '@/core/companion/ramadan';
import { tasbihHours } from '@/core/companion/tasbih';
import type { Settings } from '@/core/document/document';
import { prayersAt, toCalcSettings } from '@/core/document/updaters';
import { reckoningOf } from '@/core/masjid/reckoning';
import { MINUTE_MS } from '@/core/numbers';
import { addDays, todayAt, zoneInstant } from '@/core/prayer/civil-date';
import type { PrayerStart } from '@/core/prayer/context';
import { dayEvents, type PrayerDay, tryCalculate } from '@/core/prayer/day';
import { hijriDisplayDate } from '@/core/prayer/hijri';
import { FARD } from '@/core/prayer/terms';
import type { I18n } from '@/core/text/i18n';

/** How long a prayer counts as the current one after it has begun. Then the widget shows the next one. */
export const NOW_MINUTES = 20;

export type PrayerWidget = {
  place: string;
  hijri: string;
  /** "NOW" or "Next", and which prayer that is. */
  label: string;
  prayer: string;
  time: string;
  /** When iftar is, for users who fast in Ramadan. "" after it, and for all others. */
  fast: string;
  /** The five prayers of that prayer's day. */
  rows: { prayer: string; time: string; marked: boolean }[];
};

/** What the prayer widget shows at a moment, or a message if it has no times. */
export function prayerWidget(
  now: Date,
  settings: Settings,
  i18n: I18n,
  fastPaused = false,
): PrayerWidget | string {
  const { t, time } = i18n;
  if (!settings.setupComplete) return t('widget.openApp');
  return (
    tryCalculate(() => {
      const { previous, next, today } = prayersAt(now, settings);
      const isNow = Number(now) < Number(previous.start) + NOW_MINUTES * MINUTE_MS;
      const marked = isNow ? previous : next;
      const day = dayOf(marked, settings);
      const fasting = !fastPaused && inRamadan(now, settings) && now < today.maghrib;
      return {
        place: settings.location.label,
        hijri: i18n.hijri(hijriDisplayDate(now, settings), reckoningOf(settings)),
        label: t(isNow ? 'card.now' : 'home.next'),
        prayer: i18n.prayer(marked.prayer),
        time: time(marked.start),
        fast: fasting ? t('widget.fast', { time: time(today.maghrib) }) : '',
        rows: FARD.map((prayer) => ({
          prayer: i18n.prayer(prayer),
          time: i18n.clockTime(day[prayer]),
          marked: prayer === marked.prayer,
        })),
      };
    }) ?? t('card.unavailable')
  );
}

/**
 * When the widgets change next: a prayer begins or no longer counts as the current one, its tasbih comes or goes, or
 * midnight comes.
 */
export function nextRedraw(now: Date, settings: Settings): Date | null {
  if (!settings.setupComplete) return null;
  return tryCalculate(() => {
    const context = prayersAt(now, settings);
    const { previous, next } = context;
    const midnight = zoneInstant(addDays(todayAt(now, settings), 1), 0, settings.location.zone ?? '');
    const nowEnds = new Date(Number(previous.start) + NOW_MINUTES * MINUTE_MS);
    const moments = [nowEnds, next.start, midnight, ...(tasbihHours(context, settings) ?? [])];
    return new Date(Math.min(...moments.filter((moment) => moment > now).map(Number)));
  });
}

/** Isha may begin after midnight and still belong to the day before, and fajr before it. */
function dayOf({ prayer, start }: PrayerStart, settings: Settings): PrayerDay {
  const calc = toCalcSettings(settings);
  const date = todayAt(start, settings);
  const [day, ...others] = [0, -1, 1].map((days) => dayEvents(addDays(date, days), calc));
  return others.find((other) => Number(other[prayer]) === Number(start)) ?? day;
}
