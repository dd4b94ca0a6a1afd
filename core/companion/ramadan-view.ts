import type { Settings } from '@/core/document/document';
import { toCalcSettings } from '@/core/document/updaters';
import { withEffectiveMasjid } from '@/core/masjid/in-force';
import { reckoningOf } from '@/core/masjid/reckoning';
import { masjidTimeText } from '@/core/masjid/times-text';
import { addDays, todayAt } from '@/core/prayer/civil-date';
import type { PrayerContext } from '@/core/prayer/context';
import { dayEvents, tryCalculate } from '@/core/prayer/day';
import type { I18n, TextPart } from '@/core/text/i18n';
import { lastTenNightAt, ramadanNightAt } from './nights';
import { inRamadan, ramadanDayOf, taraweehOn } from './ramadan';

// Texts of the page and the card for Ramadan.

export type RamadanHero = { label: string; time: string; line: TextPart[] };
export type RamadanTile = { icon: 'fajr' | 'isha' | 'taraweeh'; label: string; time: string };
export type RamadanView = {
  label: string;
  day: string;
  /** The next end or beginning of the fast, or the next prayer. */
  hero: RamadanHero | null;
  tiles: RamadanTile[];
  goal: string;
  nights: string;
};

/** A day of Ramadan, and the evening on which it begins. While the fast is paused it counts to the next prayer. */
export function ramadanView(
  context: PrayerContext,
  settings: Settings,
  i18n: I18n,
  fastPaused = false,
): RamadanView {
  const reckoning = reckoningOf(settings);
  const { t, number } = i18n;
  const day = ramadanDayOf(todayAt(context.at, settings), reckoning);
  const isFirstNight = !day && ramadanNightAt(context, reckoning, settings.location.zone ?? '') === 1;
  const juz = Math.min(30, Math.max(1, day ?? 0));
  return {
    label: t('ramadan.label'),
    day: isFirstNight ? t('ramadan.firstNight') : t('ramadan.day', { day: number(day ?? 0) }),
    hero: fastPaused ? prayerHero(context, i18n) : fastHero(context, settings, i18n),
    tiles: laterTimes(context, settings, i18n, fastPaused),
    goal: settings.ramadan.quranGoal && !isFirstNight ? t('ramadan.goal', { juz: number(juz) }) : '',
    nights: lastTenNightLine(context, settings, i18n),
  };
}

export function lastTenNightLine(context: PrayerContext, settings: Settings, { t, number }: I18n): string {
  const last = lastTenNightAt(context, settings);
  return last ? t(last.odd ? 'ramadan.oddNight' : 'ramadan.lastTen', { night: number(last.night) }) : '';
}

const isFasting = ({ at, today }: PrayerContext) => at >= today.fajr && at < today.maghrib;

function prayerHero({ at, next }: PrayerContext, i18n: I18n): RamadanHero {
  const prayer = i18n.prayer(next.prayer);
  const duration = i18n.duration(Number(next.start) - Number(at));
  return {
    label: prayer,
    time: i18n.time(next.start),
    line: i18n.parts('card.beginsIn', { prayer, duration }),
  };
}

function fastHero(context: PrayerContext, settings: Settings, i18n: I18n): RamadanHero | null {
  const { at, today, night } = context;
  const until = (moment: Date) => ({ duration: i18n.duration(Number(moment) - Number(at)) });
  if (isFasting(context)) {
    const { maghrib } = today;
    return {
      label: i18n.t('ramadan.iftar'),
      time: i18n.time(maghrib),
      line: i18n.parts('ramadan.iftarIn', until(maghrib)),
    };
  }
  const fajr = at < today.fajr ? today.fajr : night.end;
  if (!inRamadan(fajr, settings)) return null;
  return {
    label: i18n.t('ramadan.suhoorEnds'),
    time: i18n.time(fajr),
    line: i18n.parts('ramadan.suhoorIn', until(fajr)),
  };
}

function laterTimes(
  context: PrayerContext,
  settings: Settings,
  i18n: I18n,
  fastPaused: boolean,
): RamadanTile[] {
  const { at, today, next } = context;
  if (at < today.fajr) return [];
  const date = todayAt(at, settings);
  const tiles: RamadanTile[] = [];

  const tomorrow = addDays(date, 1);
  if (!fastPaused && isFasting(context) && ramadanDayOf(tomorrow, reckoningOf(settings))) {
    const fajr = tryCalculate(() => dayEvents(tomorrow, toCalcSettings(settings)).fajr);
    if (fajr) tiles.push({ icon: 'fajr', label: i18n.t('ramadan.suhoorTomorrow'), time: i18n.time(fajr) });
  }
  if (at < today.isha && !(fastPaused && next.prayer === 'isha')) {
    tiles.push({ icon: 'isha', label: i18n.prayer('isha'), time: i18n.time(today.isha) });
  }
  const inForce = withEffectiveMasjid(settings, at);
  const taraweeh = taraweehOn(today, inForce);
  if (taraweeh && at < taraweeh) {
    tiles.push({
      icon: 'taraweeh',
      label: i18n.t('ramadan.taraweeh'),
      time: masjidTimeText(i18n, taraweeh, inForce),
    });
  }
  return tiles;
}
