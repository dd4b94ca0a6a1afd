import type { AdhanPlanSettings, NoticePlanInput } from '@/core/adhan/plan';
import { adhanSoundAt, adhanTapTarget } from '@/core/adhan/sound';
import { type IftarCountdownEntry, planIftarCountdown, type SeasonPlanInput } from '@/core/companion/notices';
import type { Settings } from '@/core/document/document';
import { type DeviceRecords, quietAt } from '@/core/document/records';
import { toCalcSettings } from '@/core/document/updaters';
import { ADHAN_DAYS_AHEAD, noticeId } from '@/core/notices/notices';
import { HOUR_MS, MINUTE_MS } from '@/core/numbers';
import { addDays, todayAt } from '@/core/prayer/civil-date';
import { type AdhanEvent, adhanEvents, type PrayerEventKey } from '@/core/prayer/context';
import { dayEvents, tryCalculate } from '@/core/prayer/day';
import { FARD } from '@/core/prayer/terms';
import { NOW_MINUTES } from './prayer';

// The countdowns on the lock screen: half an hour to each prayer, and an hour to iftar.

/** A quiet notice that the phone shows by itself from `at` to `until`. */
type TimedNotice = {
  id: string;
  at: number;
  until: number;
  title: string;
  body: string;
  /** Whether a clock runs down in it until it leaves. */
  counts: boolean;
  /** The prayer that it belongs to; none for iftar. */
  prayer?: PrayerEventKey;
};

export const PRAYER_WINDOW_MINUTES = 30;

/** All countdowns of the coming week, also those that are running. */
export const planCountdowns = (input: SeasonPlanInput): TimedNotice[] =>
  [...prayerCountdowns(input), ...planIftarCountdown(input).flatMap(iftarNotices)].filter(
    ({ until }) => until > Number(input.now),
  );

function prayerCountdowns({
  settings,
  now,
  i18n,
  notificationsOn,
}: NoticePlanInput<AdhanPlanSettings>): TimedNotice[] {
  if (!settings.setupComplete || !notificationsOn || !settings.adhan.windowNotice) return [];
  const { t } = i18n;
  const today = todayAt(now, settings);
  const calc = toCalcSettings(settings);
  // Yesterday's isha may still be to come.
  return Array.from({ length: ADHAN_DAYS_AHEAD + 2 }, (_, days) => addDays(today, days - 1)).flatMap(
    (date) => {
      const day = tryCalculate(() => dayEvents(date, calc));
      if (!day) return [];
      return FARD.flatMap((name) => {
        const start = Number(day[name]);
        const prayer = i18n.prayer(name);
        const time = i18n.time(day[name]);
        return beforeAndAfter(`window:${date}:${name}`, {
          from: start - PRAYER_WINDOW_MINUTES * MINUTE_MS,
          at: start,
          until: start + NOW_MINUTES * MINUTE_MS,
          before: [t('widget.notice.text', { prayer, time }), ''],
          after: [t('widget.notice.now', { prayer, now: t('card.now') }), t('widget.notice.began', { time })],
          prayer: `${date}:${name}`,
        });
      });
    },
  );
}

const iftarNotices = ({ day, from, at, until, ...texts }: IftarCountdownEntry): TimedNotice[] =>
  beforeAndAfter(noticeId('iftarCountdown', day), {
    from: Number(from),
    at: Number(at),
    until: Number(until),
    before: [texts.title, texts.body],
    after: [texts.doneTitle, [texts.doneBody, texts.reference].filter(Boolean).join(' · ')],
  });

type Texts = [title: string, body: string];
type Moment = {
  from: number;
  at: number;
  until: number;
  before: Texts;
  after: Texts;
  prayer?: PrayerEventKey;
};

function beforeAndAfter(name: string, { from, at, until, before, after, prayer }: Moment): TimedNotice[] {
  // Has the time in its id, so that a countdown whose time has changed is a new one.
  const id = `${name}:${at}`;
  const ofPrayer = prayer ? { prayer } : {};
  return [
    { id, at: from, until: at, title: before[0], body: before[1], counts: true, ...ofPrayer },
    { id: `${id}:now`, at, until, title: after[0], body: after[1], counts: false, ...ofPrayer },
  ];
}

/** The adhan to open for a tapped countdown, while it would still be heard; else null, for the home. */
export function adhanOfTappedCountdown(
  prayer: unknown,
  tappedAt: Date,
  settings: Settings,
  device: DeviceRecords,
): AdhanEvent | null {
  if (!settings.setupComplete) return null;
  const early = new Date(Number(tappedAt) - 6 * HOUR_MS);
  const event = adhanEvents(early, tappedAt, toCalcSettings(settings), settings.adhan).find(
    ({ key }) => key === prayer,
  );
  if (!event) return null;
  const sound = adhanSoundAt(settings, device, event);
  const now = Number(tappedAt);
  const target = adhanTapTarget({
    prayer: event.prayer,
    firedAt: Number(event.at),
    now,
    sound,
    silent: sound !== 'adhan',
    quietNow: quietAt(device, now),
  });
  return target === 'adhan' ? event : null;
}
