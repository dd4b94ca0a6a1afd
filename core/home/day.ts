import type { Settings } from '@/core/document/document';
import { homeIqamahAt, type IqamahStand } from '@/core/masjid/congregation';
import { clockDiffers } from '@/core/prayer/civil-date';
import { type PrayerContext, prayerAtHand } from '@/core/prayer/context';
import { FARD, type FardPrayer, type PerPrayer, perPrayer } from '@/core/prayer/terms';
import type { I18n, TextPart } from '@/core/text/i18n';

/** The current prayer and the next one, as the home shows them. */
export type HomeDay = {
  /** The prayer at hand, which holds until the next one begins; null between sunrise and dhuhr. */
  cur: FardPrayer | null;
  curStart: Date | null;
  next: FardPrayer;
  nextAt: Date;
  msUntilNext: number;
  /** The prayer at hand began yesterday, such as isha after midnight. */
  before: boolean;
  /** The prayer at hand has begun and its iqamah is still to come. */
  inWindow: boolean;
  /** How much of the time until the next prayer has passed, from 0 to 1. */
  share: number;
  iqamah: PerPrayer<IqamahStand | null>;
  /** The iqamah of the prayer at hand, else of the next one. */
  shownIqamah: IqamahStand | null;
  hasIqamah: boolean;
  /** Whether the masjid's clock differs from the phone's. */
  otherClock: boolean;
};

export function homeDay(context: PrayerContext, settings: Settings): HomeDay {
  const { at, today, next } = context;
  const atHand = prayerAtHand(context);
  const shown = atHand ?? next;
  const isToday = Number(shown.start) === Number(today[shown.prayer]);

  const iqamah = perPrayer((prayer) => homeIqamahAt(prayer, today[prayer], settings));
  const shownIqamah = isToday ? iqamah[shown.prayer] : homeIqamahAt(shown.prayer, shown.start, settings);
  const awaitsIqamah = shownIqamah?.inTime === true && !shownIqamah.jumuah && at < shownIqamah.at;

  const from = Number(atHand?.start ?? today.sunrise);
  const span = Number(next.start) - from;
  return {
    cur: atHand?.prayer ?? null,
    curStart: atHand?.start ?? null,
    next: next.prayer,
    nextAt: next.start,
    msUntilNext: Math.max(0, Number(next.start) - Number(at)),
    before: atHand !== null && !isToday,
    inWindow: atHand !== null && awaitsIqamah,
    share: span > 0 ? Math.min(1, Math.max(0, (Number(at) - from) / span)) : 0,
    iqamah,
    shownIqamah,
    hasIqamah: FARD.some((prayer) => iqamah[prayer] !== null),
    otherClock: FARD.some((prayer) => clockDiffers(iqamah[prayer]?.zone ?? '', at)),
  };
}

/** Counts down to the iqamah, to sunrise while fajr lasts, or to the next prayer. */
export function homeCountdown(day: HomeDay, { at, today }: PrayerContext, i18n: I18n): TextPart[] {
  const until = (moment: Date) => i18n.duration(Number(moment) - Number(at));
  if (day.inWindow && day.shownIqamah) {
    return i18n.parts('stage.iqamahIn', { duration: until(day.shownIqamah.at) });
  }
  if (day.cur === 'fajr' && !day.before && at < today.sunrise) {
    return i18n.parts('home.sunriseIn', { duration: until(today.sunrise) });
  }
  const duration = i18n.duration(day.msUntilNext);
  return day.cur
    ? i18n.parts('card.beginsIn', { prayer: i18n.prayer(day.next), duration })
    : i18n.parts('home.beginsIn', { duration });
}
