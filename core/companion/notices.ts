import type { NoticePlanInput } from '@/core/adhan/plan';
import type { PersonRecords } from '@/core/document/records';
import { masjidTimeOn } from '@/core/masjid/day';
import { withEffectiveMasjid } from '@/core/masjid/in-force';
import { masjidTimeText } from '@/core/masjid/times-text';
import { ADHAN_DAYS_AHEAD, HORIZON_MS, noticeId, type PlannedNotice } from '@/core/notices/notices';
import { HOUR_MS, MINUTE_MS } from '@/core/numbers';
import { addDays, type CivilDate, todayAt } from '@/core/prayer/civil-date';
import { AFTER_IFTAR_CATEGORY, AFTER_IFTAR_MINUTES, afterIftarDay } from './after-iftar';
import { COMPANION } from './content';
import { eidName, eidPlaceLine } from './eid';
import { iftarCountdownOn } from './iftar';
import { lastTenNotice } from './nights';
import { dayAhead, iftarOn } from './ramadan';
import { eidOn, eidSessionsOn } from './season';

// Plans the companion's notices, and the countdown to iftar of the widgets.

const EID_REMINDER_MS = HOUR_MS;

export type SeasonPlanInput = NoticePlanInput & { records: PersonRecords };

/** One evening of the countdown to iftar that a widget shows by itself. */
export type IftarCountdownEntry = {
  kind: 'iftarCountdown';
  id: string;
  day: CivilDate;
  from: Date;
  /** Iftar. */
  at: Date;
  until: Date;
  title: string;
  body: string;
  /** What it says from iftar on. */
  doneTitle: string;
  doneBody: string;
  reference: string;
};

/** A silent notice after each iftar, which users who count their fasts can answer. */
export function planAfterIftarNotices(input: SeasonPlanInput): PlannedNotice[] {
  const { settings, i18n, records } = input;
  return daysAhead(input).flatMap((date) => {
    const day = afterIftarDay(date, settings, records);
    if (day === null) return [];
    const iftar = iftarOn(date, settings);
    if (!iftar) return [];
    return quietNotice(input, {
      kind: 'afterIftar',
      id: noticeId('afterIftar', date),
      at: new Date(Number(iftar) + AFTER_IFTAR_MINUTES * MINUTE_MS),
      title: i18n.t('fast.notice.title', { day: i18n.number(day) }),
      body: i18n.t('fast.notice.body'),
      category: AFTER_IFTAR_CATEGORY,
    });
  });
}

export function planLastTenNotices(input: SeasonPlanInput): PlannedNotice[] {
  const { settings, i18n } = input;
  return daysAhead(input).flatMap((date) => {
    const notice = lastTenNotice(date, settings);
    if (!notice) return [];
    const { night, odd, at } = notice;
    return quietNotice(input, {
      kind: 'lastTen',
      id: noticeId('lastTen', date),
      at,
      title: i18n.t('night.notice.title', { nth: `${i18n.number(night)}${i18n.ordinal(night)}` }),
      body: i18n.t(odd ? 'night.lead.odd' : 'night.lead.even'),
    });
  });
}

/** An hour before the Eid prayer that the user goes to. */
export function planEidPrayerNotices(input: NoticePlanInput): PlannedNotice[] {
  const { settings, now, i18n } = input;
  return daysAhead(input).flatMap((_, days) => {
    const { day, probe } = dayAhead(now, settings, days);
    const eid = eidOn(probe, settings);
    const going = eid && eidSessionsOn(eid, settings, probe).going;
    if (!going) return [];
    const inForce = withEffectiveMasjid(settings, probe);
    const prayer = masjidTimeOn(day, going.prayer, inForce);
    const name = eidName(eid, i18n);
    const where = going.venue ? eidPlaceLine(going.venue, i18n) : inForce.friday.masjid;
    return quietNotice(input, {
      kind: 'eid',
      id: noticeId('eid', day),
      at: new Date(Number(prayer) - EID_REMINDER_MS),
      title: i18n.t('eid.notice.title', { time: masjidTimeText(i18n, prayer, inForce) }),
      body: where ? i18n.t('eid.notice.body', { name, where }) : name,
    });
  });
}

export function planIftarCountdown(input: SeasonPlanInput): IftarCountdownEntry[] {
  const { settings, now, i18n, records } = input;
  return daysAhead(input).flatMap((date) => {
    const countdown = iftarCountdownOn(date, settings, records);
    if (!countdown || countdown.until <= now || Number(countdown.from) > Number(now) + HORIZON_MS) return [];
    const { ramadanDay, from, iftar, until } = countdown;
    return {
      kind: 'iftarCountdown',
      id: noticeId('iftarCountdown', date),
      day: date,
      from,
      at: iftar,
      until,
      title: i18n.t('iftar.countdown.title', { time: i18n.time(iftar) }),
      body: i18n.t('ramadan.day', { day: i18n.number(ramadanDay) }),
      doneTitle: i18n.t('iftar.name'),
      doneBody: i18n.t('iftar.line'),
      reference: COMPANION.bismillah.sources.map(({ ref }) => ref).join(' · '),
    };
  });
}

function daysAhead({ settings, now, notificationsOn }: NoticePlanInput): CivilDate[] {
  if (!settings.setupComplete || !notificationsOn) return [];
  const today = todayAt(now, settings);
  return Array.from({ length: ADHAN_DAYS_AHEAD + 1 }, (_, days) => addDays(today, days));
}

function quietNotice(
  { now }: NoticePlanInput,
  notice: Omit<PlannedNotice, 'sound' | 'silent'>,
): PlannedNotice[] {
  const ahead = Number(notice.at) - Number(now);
  return ahead > 0 && ahead <= HORIZON_MS ? [{ ...notice, sound: 'silent', silent: true }] : [];
}
