import { COMPANION } from '@/core/companion/content';
import { iftarLineAt, iftarLineWindow } from '@/core/companion/iftar';
import { hadithReference } from '@/core/companion/lines';
import type { Settings } from '@/core/document/document';
import { pendingAdhanAt } from '@/core/home/adhan';
import { fridayLine, joinParts } from '@/core/home/hero';
import { iqamahOf } from '@/core/masjid/iqamah';
import { reckoningOf } from '@/core/masjid/reckoning';
import { FRIDAY, placeDateAt, weekdayOf } from '@/core/prayer/civil-date';
import type { PrayerContext, PrayerStart } from '@/core/prayer/context';
import { placeDay, ramadanDay } from '@/core/prayer/hijri';
import type { I18n, TextPart } from '@/core/text/i18n';
import { formatTimeWithCity } from '@/core/text/zone-times';

/** The current prayer on one card, for a display that rotates such cards. */
export type PrayerCard = {
  /** Whether it is the time of this prayer. */
  now: boolean;
  label: string;
  name: string;
  time: string;
  line: TextPart[];
  extra: string;
  /** The coming prayer is one of the season's: iftar, the end of suhoor, jumuah. */
  seasonal?: boolean;
  iftar?: PrayerCardIftar;
};
export type PrayerCardIftar = { arabic: string; line: string; source: string };

export function prayerCardView(context: PrayerContext, settings: Settings, i18n: I18n): PrayerCard {
  const { state, current, next, today } = context;
  const nextName = i18n.prayer(next.prayer);
  if (state === 'SUNRISE_GAP') {
    const line = i18n.parts('card.nextAt', { prayer: nextName, time: i18n.time(next.start) });
    return { ...nothingMore, name: i18n.prayer('sunrise'), time: i18n.time(today.sunrise), line };
  }
  const shown = state === 'CURRENT_FARD_PRAYER' && current ? current : next;
  const card =
    shown === next ? comingCard(context, settings, i18n) : currentCard(shown, context, settings, i18n);
  const atIftar = [shown, next].some((each) => isIftar(each, context));
  const iftar = atIftar ? prayerCardIftar(context, settings, i18n) : null;
  return iftar ? { ...card, iftar } : card;
}

/** Fajr, which can be prayed until sunrise though its shown time is over. */
export function fajrValidCardView(context: PrayerContext, settings: Settings, i18n: I18n): PrayerCard {
  const name = i18n.prayer('fajr');
  return {
    now: true,
    label: i18n.t('card.now'),
    name,
    time: i18n.time(context.previous.start),
    line: i18n.parts('card.validUntilSunrise', { prayer: name, time: i18n.time(context.today.sunrise) }),
    extra: adhanText(context, settings, i18n),
  };
}

export function lastThirdCardView(context: PrayerContext, i18n: I18n): PrayerCard {
  const still = i18n.t('card.stillCurrent', { prayer: i18n.prayer(context.previous.prayer) });
  return {
    now: false,
    label: i18n.t('card.lastThirdLabel'),
    name: i18n.t('card.qiyamName'),
    time: i18n.time(context.night.lastThird),
    line: countdown(context, i18n),
    extra: joinParts([i18n.t('card.preferredNow'), still], i18n),
  };
}

export function ambientStatusView({ current, next }: PrayerContext, i18n: I18n): string {
  const coming = { next: i18n.prayer(next.prayer), time: i18n.time(next.start) };
  return current
    ? i18n.t('ambient.current', { current: i18n.prayer(current.prayer), ...coming })
    : i18n.t('ambient.next', coming);
}

export function prayerCardIftar(
  context: PrayerContext,
  settings: Settings,
  i18n: I18n,
): PrayerCardIftar | null {
  if (!iftarLineAt(context, settings)) return null;
  const { arabic, sources } = COMPANION.bismillah;
  return { arabic, line: i18n.t('card.iftarLine'), source: sources.map(hadithReference).join(' · ') };
}

/** Whether it is about the time of iftar, on any day. */
export function inIftarLineWindow(at: Date, maghrib: Date): boolean {
  const { from, to } = iftarLineWindow({ maghrib });
  return at >= from && at < to;
}

const nothingMore = { now: false, label: '', extra: '' };

function comingCard(context: PrayerContext, settings: Settings, i18n: I18n): PrayerCard {
  const { next } = context;
  const label = comingLabel(next, settings, i18n);
  return {
    now: false,
    label,
    name: i18n.prayer(next.prayer),
    time: i18n.time(next.start),
    line: countdown(context, i18n),
    extra: joinParts([iqamahText(next, context, settings, i18n), jumuahText(context, settings, i18n)], i18n),
    seasonal: label !== '',
  };
}

function comingLabel({ prayer, start }: PrayerStart, settings: Settings, { t }: I18n): string {
  const zone = settings.location.zone ?? '';
  if (prayer === 'dhuhr' && weekdayOf(placeDateAt(start, zone)) === FRIDAY) return t('card.jumuah');
  if (ramadanDay(placeDay(start, zone), reckoningOf(settings)) === null) return '';
  if (prayer === 'maghrib') return t('ramadan.iftar');
  return prayer === 'fajr' ? t('ramadan.suhoorEnds') : '';
}

function currentCard(shown: PrayerStart, context: PrayerContext, settings: Settings, i18n: I18n): PrayerCard {
  const { qiyamEligible, inLastThird, night } = context;
  const qiyam = inLastThird
    ? i18n.t('card.lastThirdNow')
    : i18n.t('card.qiyamAt', { time: i18n.time(night.lastThird) });
  const extras = [
    iqamahText(shown, context, settings, i18n),
    jumuahText(context, settings, i18n),
    adhanText(context, settings, i18n),
    qiyamEligible ? qiyam : '',
  ];
  return {
    now: true,
    label: i18n.t('card.now'),
    name: i18n.prayer(shown.prayer),
    time: i18n.time(shown.start),
    line: countdown(context, i18n),
    extra: joinParts(extras, i18n),
  };
}

const countdown = ({ next, msUntilNext }: PrayerContext, i18n: I18n) =>
  i18n.parts('card.beginsIn', { prayer: i18n.prayer(next.prayer), duration: i18n.duration(msUntilNext) });

const isIftar = ({ prayer, start }: PrayerStart, { today }: PrayerContext) =>
  prayer === 'maghrib' && Number(start) === Number(today.maghrib);

const jumuahText = (context: PrayerContext, settings: Settings, i18n: I18n) =>
  (context.current ?? context.next).prayer === 'dhuhr' ? fridayLine({ context, settings, i18n }) : '';

function adhanText(context: PrayerContext, settings: Settings, { t, time }: I18n): string {
  const at = pendingAdhanAt(context, settings);
  return at ? t('card.adhanAt', { time: time(at) }) : '';
}

function iqamahText({ prayer, start }: PrayerStart, { at }: PrayerContext, settings: Settings, i18n: I18n) {
  const iqamah = iqamahOf(prayer, start, settings);
  if (!iqamah || iqamah.jumuah || iqamah.at <= at) return '';
  const time = formatTimeWithCity(i18n, iqamah.at, iqamah.zone);
  if (at < start) return i18n.t('card.iqamahAt', { time });
  return i18n.t('card.iqamahIn', { time, duration: i18n.duration(Number(iqamah.at) - Number(at)) });
}
