import { DAY_MS, MINUTE_MS } from '@/core/numbers';
import { addDays, type CivilDate, placeDateAt } from './civil-date';
import { dayEvents, type PrayerDay, SCHOOL_POLICY, tryCalculate } from './day';
import { type CalcSettings, FARD, type FardPrayer, type PerPrayer, perPrayer } from './terms';

/** One prayer of one day of the place, such as 2024-03-15:maghrib. */
export type PrayerEventKey = `${CivilDate}:${FardPrayer}`;

export type NightSpan = { start: Date; end: Date; halfNight: Date; lastThird: Date };
export type ValidityWindow = { start: Date; end: Date };
export type PrayerStart = { prayer: FardPrayer; start: Date };

/** "UPCOMING_PRAYER" also hides a prayer that is still valid: see `current` for that. */
export type PrayerState = 'UPCOMING_PRAYER' | 'CURRENT_FARD_PRAYER' | 'SUNRISE_GAP' | 'BETWEEN_WINDOWS';

export type PrayerContext = {
  at: Date;
  state: PrayerState;
  /** The latest prayer that has begun, and the same one as `current` while its shown time lasts. */
  previous: PrayerStart;
  current: (PrayerStart & { displayEnd: Date }) | null;
  next: PrayerStart;
  msUntilNext: number;
  /** The next prayer once it is close. */
  upcoming: (PrayerStart & { msUntil: number }) | null;
  isNoCurrentFard: boolean;
  /** Between the brightening of the sky and sunrise fajr is no longer shown, yet can still be prayed. */
  fajrStillValid: boolean;
  /** The night that is passing, or by day the one to come. */
  night: NightSpan;
  qiyamEligible: boolean;
  inLastThird: boolean;
  milestones: { sunrise: Date; isfar: Date; redTwilight: Date | null; halfNight: Date; lastThird: Date };
  today: PrayerDay;
};

export type AdhanSettings = { enabled: PerPrayer<boolean>; delayMinutes: PerPrayer<number> };

export type AdhanEvent = ValidityWindow & {
  key: PrayerEventKey;
  prayer: FardPrayer;
  at: Date;
  /** The wanted delay was cut short, to leave time to pray. */
  clamped: boolean;
};

const MIN_TIME_TO_PRAY_MINUTES = 10;
export const DELAY_STEP_MINUTES = 5;

export function computePrayerContext(at: Date, calc: CalcSettings): PrayerContext {
  const date = placeDateAt(at, calc.location.zone ?? '');
  const dayFromToday = (days: number) => dayEvents(addDays(date, days), calc);
  // Prayers go from fajr to fajr, so after midnight it is still yesterday's round.
  const round = [1, 0, -1].find((days) => dayFromToday(days).fajr <= at) ?? -2;
  const [today, day, nextDay] = [0, round, round + 1].map(dayFromToday);

  const starts: PrayerStart[] = FARD.map((prayer) => ({ prayer, start: day[prayer] }));
  starts.push({ prayer: 'fajr', start: nextDay.fajr });
  const coming = Math.max(
    1,
    starts.findIndex(({ start }) => start > at),
  );
  const [previous, next] = starts.slice(coming - 1);

  const displayEnd = displayEndOf(previous.prayer, day, nextDay, calc);
  const current = at < displayEnd ? { ...previous, displayEnd } : null;
  const msUntilNext = Number(next.start) - Number(at);
  const upcoming = msUntilNext <= calc.upcomingMinutes * MINUTE_MS ? { ...next, msUntil: msUntilNext } : null;
  const afterFajr = !current && previous.prayer === 'fajr';
  const night = computeNight(day.maghrib, nextDay.fajr, day.nightStart);
  const qiyamEligible = previous.prayer === 'isha';

  return {
    at,
    state: upcoming
      ? 'UPCOMING_PRAYER'
      : current
        ? 'CURRENT_FARD_PRAYER'
        : afterFajr
          ? 'SUNRISE_GAP'
          : 'BETWEEN_WINDOWS',
    previous,
    current,
    next,
    msUntilNext,
    upcoming,
    isNoCurrentFard: !current,
    fajrStillValid: afterFajr && at < day.sunrise,
    night,
    qiyamEligible,
    inLastThird: qiyamEligible && at >= night.lastThird,
    milestones: {
      sunrise: today.sunrise,
      isfar: minutesAfter(today.sunrise, -calc.isfarMinutes),
      redTwilight: today.redTwilight,
      halfNight: night.halfNight,
      lastThird: night.lastThird,
    },
    today,
  };
}

/** The current prayer as people see it: each lasts until the next one begins, only fajr ends at sunrise. */
export function prayerAtHand(context: PrayerContext): PrayerStart | null {
  const { previous, isNoCurrentFard, fajrStillValid } = context;
  return previous.prayer === 'fajr' && isNoCurrentFard && !fajrStillValid ? null : previous;
}

/** The time in which a prayer can be prayed. Fajr's lasts until sunrise, whatever is shown. */
export function validityWindow(
  prayer: FardPrayer,
  day: PrayerDay,
  nextDay: PrayerDay,
  calc: CalcSettings,
): ValidityWindow {
  const toRedTwilight = SCHOOL_POLICY[calc.school].maghribDisplayEnd === 'redTwilight';
  const ends: PerPrayer<Date> = {
    fajr: day.sunrise,
    dhuhr: day.asr,
    asr: day.maghrib,
    maghrib: (toRedTwilight && day.redTwilight) || day.isha,
    isha: nextDay.fajr,
  };
  return { start: day[prayer], end: ends[prayer] };
}

/** The adhans that sound between two instants, both included, in their order. A day without times has none. */
export function adhanEvents(from: Date, to: Date, calc: CalcSettings, adhan: AdhanSettings): AdhanEvent[] {
  const zone = calc.location.zone ?? '';
  const events: AdhanEvent[] = [];
  // A delayed isha may still be yesterday's, and a place far from its clock may have tomorrow's fajr today.
  const lastDate = addDays(placeDateAt(to, zone), 1);
  for (let date = addDays(placeDateAt(from, zone), -1); date <= lastDate; date = addDays(date, 1)) {
    const day = tryCalculate(() => dayEvents(date, calc));
    if (!day) continue;
    // Where the next day has no times, its fajr is taken to come a day after this one's.
    const nextDay = tryCalculate(() => dayEvents(addDays(date, 1), calc)) ?? {
      ...day,
      fajr: new Date(Number(day.fajr) + DAY_MS),
    };
    for (const prayer of FARD.filter((name) => adhan.enabled[name])) {
      const window = validityWindow(prayer, day, nextDay, calc);
      const wanted = Number(window.start) + Math.max(0, adhan.delayMinutes[prayer]) * MINUTE_MS;
      const latest = Math.max(
        Number(window.start),
        Number(window.end) - MIN_TIME_TO_PRAY_MINUTES * MINUTE_MS,
      );
      const clamped = wanted > latest;
      const at = new Date(clamped ? latest : wanted);
      if (at >= from && at <= to) events.push({ key: `${date}:${prayer}`, prayer, ...window, at, clamped });
    }
  }
  return events.sort((a, b) => Number(a.at) - Number(b.at));
}

/** For each prayer the longest delay, in minutes, that leaves time to pray on every one of the days. */
export function maxAdhanDelays(calc: CalcSettings, date: CivilDate, days = 366): PerPrayer<number> {
  const shortest = perPrayer(() => Infinity);
  let day = dayEvents(date, calc);
  for (let count = 1; count <= days; count += 1) {
    const nextDay = dayEvents(addDays(date, count), calc);
    for (const prayer of FARD) {
      const { start, end } = validityWindow(prayer, day, nextDay, calc);
      shortest[prayer] = Math.min(shortest[prayer], (Number(end) - Number(start)) / MINUTE_MS);
    }
    day = nextDay;
  }
  return perPrayer((prayer) => {
    const steps = Math.floor((shortest[prayer] - MIN_TIME_TO_PRAY_MINUTES) / DELAY_STEP_MINUTES);
    return Math.max(0, steps * DELAY_STEP_MINUTES);
  });
}

/** Half and last third are counted from sunset where the night began before maghrib. */
export function computeNight(start: Date, end: Date, nightStart = start): NightSpan {
  const length = Number(end) - Number(nightStart);
  const after = (share: number) => new Date(Math.round(Number(nightStart) + length * share));
  return { start, end, halfNight: after(1 / 2), lastThird: after(2 / 3) };
}

export function nightLength({ start, end }: NightSpan): number {
  return Math.max(0, Number(end) - Number(start));
}

function displayEndOf(prayer: FardPrayer, day: PrayerDay, nextDay: PrayerDay, calc: CalcSettings): Date {
  const { end } = validityWindow(prayer, day, nextDay, calc);
  return prayer === 'fajr' && calc.fajrDisplayEnd === 'isfar' ? minutesAfter(end, -calc.isfarMinutes) : end;
}

function minutesAfter(instant: Date, minutes: number): Date {
  return new Date(Number(instant) + minutes * MINUTE_MS);
}
