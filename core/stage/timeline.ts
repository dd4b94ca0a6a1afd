import type { PrayerContext, PrayerStart } from '@/core/prayer/context';
import { FARD, type FardPrayer } from '@/core/prayer/terms';
import type { I18n } from '@/core/text/i18n';

/** Whether a prayer of today is the current one, the next one or over; "" for a later one. */
export type SlotState = 'on' | 'next' | 'past' | '';
export type TimelineSlot = { prayer: FardPrayer; name: string; time: string; state: SlotState };
export type TimelineView = { slots: TimelineSlot[]; progress: number };

/** The five prayers of today at a glance. */
export function timelineView(context: PrayerContext, i18n: I18n): TimelineView {
  const { at, current, next, today } = context;
  const isToday = (start: PrayerStart | null, prayer: FardPrayer) =>
    start?.prayer === prayer && Number(start.start) === Number(today[prayer]);
  const stateOf = (prayer: FardPrayer): SlotState => {
    if (isToday(current, prayer)) return 'on';
    if (isToday(next, prayer)) return 'next';
    return today[prayer] <= at ? 'past' : '';
  };
  return {
    slots: FARD.map((prayer) => ({
      prayer,
      name: i18n.prayer(prayer),
      time: i18n.time(today[prayer]),
      state: stateOf(prayer),
    })),
    progress: railPosition(context, at),
  };
}

/** Where an instant lies on today's rail: fajr at 0, isha at 1, and the prayers between at equal distances. */
export function railPosition({ today }: Pick<PrayerContext, 'today'>, instant: Date): number {
  const begun = FARD.findLastIndex((prayer) => today[prayer] <= instant);
  if (begun < 0) return 0;
  const following = FARD[begun + 1];
  if (!following) return 1;
  const from = Number(today[FARD[begun]]);
  const passed = (Number(instant) - from) / (Number(today[following]) - from);
  return (begun + passed) / (FARD.length - 1);
}
