import { inRamadan, ramadanDayOf } from '@/core/companion/ramadan';
import type { Settings } from '@/core/document/document';
import { prayersAt, toCalcSettings } from '@/core/document/updaters';
import { homeIqamahAt } from '@/core/masjid/congregation';
import { effectiveMasjid, iqamahRuleOn, masjidZone, withEffectiveMasjid } from '@/core/masjid/in-force';
import { reckoningOf } from '@/core/masjid/reckoning';
import { addDays, type CivilDate, FRIDAY, todayAt, toLocalDate, weekdayOf } from '@/core/prayer/civil-date';
import type { PrayerContext } from '@/core/prayer/context';
import { dayEvents, tryCalculate } from '@/core/prayer/day';
import { localDay } from '@/core/prayer/hijri';
import { FARD, type FardPrayer, type PerPrayer, perPrayer } from '@/core/prayer/terms';
import type { TextKey } from '@/core/text/en';
import type { I18n, TextPart } from '@/core/text/i18n';
import { cityIfOtherTime } from '@/core/text/zone-times';
import { methodLine, placeLabel } from './calculation';
import { type HomeDay, homeCountdown, homeDay } from './day';
import { type DayPlan, type DayRow, dayRows } from './day-rows';
import { homeMasjidName, homeMasjidView } from './masjid';

/** Today and the six days after it. */
export const DAY_PAGES = 7;

export type DayPagesView = {
  pages: DayPage[];
  beginsHeading: string;
  /** "" if no day has an iqamah. */
  iqamahHeading: string;
  notice: MovesNotice | null;
  /** `clock` names the clock that the masjid's times are shown on, if it isn't the phone's. */
  masjid: { name: string; clock: string; place: string; choose: string };
  noIqamah: { title: string; detail: string } | null;
  railSwitch: { label: string; on: boolean } | null;
  foot: { method: string; detail: string; source: string; change: string };
};

/** `rows` is empty and `error` is set if the day can't be calculated. */
export type DayPage = {
  offset: number;
  date: CivilDate;
  label: string;
  dates: string;
  friday: boolean;
  ramadan: number | null;
  rows: DayRow[];
  error: string;
  fast: FastPagesRow | null;
};

/** The first coming change of an iqamah, and the page that shows it. */
export type MovesNotice = { text: string; page: number; prayer: FardPrayer };

/** Today's fast, in the words of the companion. */
export type FastPagesRow = { title: string; detail: string; action: string };

type DayPagesOptions = {
  sourceLine?: string;
  /** How today's adhans sound. */
  sounds?: Partial<PerPrayer<string>>;
  fast?: FastPagesRow | null;
  /** The user doesn't fast at present, so the pages don't mention the fast. */
  fastPaused?: boolean;
};

const FAST_ENDS: Partial<PerPrayer<TextKey>> = { maghrib: 'ramadan.iftarIn', fajr: 'ramadan.suhoorIn' };

export function dayPages(
  now: Date,
  settings: Settings,
  i18n: I18n,
  { sourceLine = '', sounds, fast = null, fastPaused = false }: DayPagesOptions = {},
): DayPagesView {
  const { t } = i18n;
  const today = todayAt(now, settings);
  const plans = Array.from({ length: DAY_PAGES }, (_, offset) =>
    dayPlan(addDays(today, offset), settings, fastPaused),
  );
  const iqamahs = plans.some((plan) => plan && FARD.some((prayer) => plan.iqamah[prayer]));
  const context = tryCalculate(() => prayersAt(now, settings));
  const home = context && homeDay(context, settings);

  const pages = plans.map((plan, offset): DayPage => {
    const head = pageHead(today, offset, settings, i18n);
    if (!plan) return { ...head, rows: [], error: t('home.times.error'), fast: null };
    const rows = dayRows(plan, i18n, {
      iqamahs,
      isChanged: (prayer) => iqamahs && iqamahMoves(prayer, head.date, offset, plan.settings),
      sounds: offset === 0 ? sounds : undefined,
    });
    const isToday = offset === 0 && context && home;
    return {
      ...head,
      rows: isToday ? rows.map((row) => markedNow(row, context, home, settings, i18n, fastPaused)) : rows,
      error: '',
      fast: offset === 0 && head.ramadan !== null ? fast : null,
    };
  });

  const inForce = effectiveMasjid(settings, now);
  const name = homeMasjidName(inForce, settings, i18n);
  const clock = iqamahs ? cityIfOtherTime(i18n, masjidZone(settings, inForce.masjid), now, 'iqamah') : '';
  const prompt = context && homeMasjidView(context, settings, i18n).prompt;
  return {
    pages,
    beginsHeading: t('home.begins'),
    iqamahHeading: iqamahs ? t('home.iqamah') : '',
    notice: movesNotice(pages, i18n),
    masjid: {
      name,
      clock,
      place: placeLabel(settings, i18n),
      choose: name || inForce.away !== null ? '' : t('home.masjid.choose'),
    },
    noIqamah: prompt?.kind === 'noIqamah' ? { title: prompt.title, detail: prompt.detail } : null,
    railSwitch:
      iqamahs && !clock ? { label: t('home.times.railIqamah'), on: settings.ambient.railIqamah } : null,
    foot: {
      ...methodLine(settings, i18n, home?.hasIqamah ? name : ''),
      source: sourceLine,
      change: t('home.times.change'),
    },
  };
}

function dayPlan(date: CivilDate, settings: Settings, fastPaused: boolean): DayPlan | null {
  const dayOf = (day: CivilDate) => tryCalculate(() => dayEvents(day, toCalcSettings(settings)));
  const times = dayOf(date);
  return (
    times && {
      times,
      nextFajr: dayOf(addDays(date, 1))?.fajr ?? null,
      friday: weekdayOf(date) === FRIDAY,
      ramadan: !fastPaused && ramadanDayOf(date, reckoningOf(settings)) !== null,
      iqamah: perPrayer((prayer) => homeIqamahAt(prayer, times[prayer], settings)),
      // A masjid that is followed for today only is no longer in force on the later days.
      settings: withEffectiveMasjid(settings, times.dhuhr),
    }
  );
}

function pageHead(today: CivilDate, offset: number, settings: Settings, i18n: I18n) {
  const reckoning = reckoningOf(settings);
  const date = addDays(today, offset);
  const noon = localDay(toLocalDate(date));
  const { day, month } = i18n.hijriParts(noon, reckoning);
  const near = [i18n.t('home.deck.today'), i18n.t('home.times.tomorrow')];
  return {
    offset,
    date,
    label: near[offset] ?? i18n.dateWith(noon, { weekday: 'long' }),
    dates: i18n.t('home.times.dates', {
      date: i18n.dateWith(noon, { month: 'long', day: 'numeric' }),
      hijri: i18n.t('home.times.hijri', { day, month }),
    }),
    friday: weekdayOf(date) === FRIDAY,
    ramadan: ramadanDayOf(date, reckoning),
  };
}

/** Whether a prayer's iqamah follows another rule than on the page before. Jumu'ah has no such rule. */
function iqamahMoves(prayer: FardPrayer, date: CivilDate, offset: number, settings: Settings): boolean {
  const isFriday = (day: CivilDate) => prayer === 'dhuhr' && weekdayOf(day) === FRIDAY;
  if (offset === 0 || isFriday(date)) return false;
  const before = addDays(date, offset > 1 && isFriday(addDays(date, -1)) ? -2 : -1);
  const rule = iqamahRuleOn(settings, prayer, date);
  const last = iqamahRuleOn(settings, prayer, before);
  return rule.mode !== last.mode || (rule.mode !== 'off' && rule.minutes !== last.minutes);
}

function movesNotice(pages: readonly DayPage[], i18n: I18n): MovesNotice | null {
  for (const { offset, date, rows } of pages) {
    const row = rows.find(({ changed, iqamahUnknown, iqamah }) => changed && iqamah && !iqamahUnknown);
    if (!row) continue;
    const prayer = row.id as FardPrayer;
    const day =
      offset === 1
        ? i18n.t('home.times.moves.tomorrow')
        : i18n.dateWith(localDay(toLocalDate(date)), { weekday: 'short' });
    const text = i18n.t('home.times.moves', { prayer: i18n.prayer(prayer), time: row.iqamah, day });
    return { text, page: offset, prayer };
  }
  return null;
}

/** Marks a row of today as current, next or past. After midnight, while isha lasts, only fajr is marked. */
function markedNow(
  row: DayRow,
  context: PrayerContext,
  home: HomeDay,
  settings: Settings,
  i18n: I18n,
  fastPaused: boolean,
): DayRow {
  if (row.fard && row.id === home.cur && !home.before) {
    const countdown = fastPaused
      ? homeCountdown(home, context, i18n)
      : rowCountdown(context, home, settings, i18n);
    return { ...row, state: 'on', tag: i18n.t('home.now'), countdown };
  }
  if (row.id !== 'qiyam' && row.at <= context.at && !home.before) return { ...row, state: 'past' };
  return row.fard && row.id === home.next ? { ...row, state: 'next', tag: i18n.t('home.next') } : row;
}

/** Counts down to iftar, or to the end of suhoor, for users who fast. */
function rowCountdown(context: PrayerContext, home: HomeDay, settings: Settings, i18n: I18n): TextPart[] {
  const fastEnd = FAST_ENDS[home.next];
  return fastEnd && !home.inWindow && inRamadan(home.nextAt, settings)
    ? i18n.parts(fastEnd, { duration: i18n.duration(home.msUntilNext) })
    : homeCountdown(home, context, i18n);
}
