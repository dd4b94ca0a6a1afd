import type { Settings } from '@/core/document/document';
import type { DeviceRecords } from '@/core/document/records';
import { toCalcSettings } from '@/core/document/updaters';
import { HORIZON_MS, noticeId, type PlannedNotice } from '@/core/notices/notices';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '@/core/numbers';
import { type CivilDate, civilDateAt } from '@/core/prayer/civil-date';
import { type AdhanEvent, adhanEvents } from '@/core/prayer/context';
import type { I18n } from '@/core/text/i18n';
import { adhanSoundAt } from './sound';

const ADHAN_FIELDS = [
  'setupComplete',
  'location',
  'method',
  'school',
  'fajrDisplayEnd',
  'adjustments',
  'adhan',
  'hijriAdjustDays',
  'hijriAtMaghrib',
] as const satisfies (keyof Settings)[];

/**
 * What the adhans are planned from. They are planned again when one of these fields changes, so what plans them can
 * read no others.
 */
export type AdhanPlanSettings = Pick<Settings, (typeof ADHAN_FIELDS)[number]>;

export type NoticePlanInput<From = Settings> = {
  settings: From;
  now: Date;
  i18n: I18n;
  notificationsOn: boolean;
};

export type AdhanPlanInput = NoticePlanInput<AdhanPlanSettings> & {
  device: Pick<DeviceRecords, 'quiet'> | null;
  /** Whether the adhan has sounded already. */
  played: (event: AdhanEvent) => boolean;
};

/** The adhans of the coming week. */
export function planAdhanNotices(input: AdhanPlanInput): PlannedNotice[] {
  const { settings, now, i18n, notificationsOn, device, played } = input;
  if (!settings.setupComplete || !notificationsOn) return [];
  return eventsBetween(settings, now, msAfter(now, HORIZON_MS))
    .filter((event) => event.at > now && !played(event))
    .map((event): PlannedNotice => {
      const prayer = i18n.prayer(event.prayer);
      const sound = adhanSoundAt(settings, device, event);
      return {
        kind: 'adhan',
        id: event.key,
        at: event.at,
        // A delayed adhan still tells when the prayer began.
        title: i18n.t('notify.title', { prayer, time: i18n.time(event.start) }),
        body: i18n.t('notify.body', { prayer }),
        sound,
        silent: sound !== 'adhan',
        prayer: event.prayer,
      };
    });
}

/** Asks to open the app before the first adhan that isn't planned yet. */
export function planRunsOutNotice(
  { settings, now, i18n }: NoticePlanInput<AdhanPlanSettings>,
  adhans: readonly PlannedNotice[],
): PlannedNotice[] {
  if (!adhans.length) return [];
  const last = new Date(Math.max(...adhans.map(({ at }) => Number(at))));
  const horizon = new Date(Math.max(Number(last), Number(now) + HORIZON_MS));
  const [next] = eventsBetween(settings, msAfter(last, 1), msAfter(horizon, 3 * DAY_MS));
  if (!next) return [];
  const at = new Date(Math.max(Number(last) + MINUTE_MS, Number(next.at) - HOUR_MS));
  return [
    {
      kind: 'runsOut',
      id: noticeId('runsOut', civilDateAt(at)),
      at,
      title: i18n.t('notice.runsOut.title'),
      body: i18n.t('notice.runsOut.body'),
      sound: 'silent',
      silent: true,
    },
  ];
}

/** The adhans that sound in the car. */
export function carAdhanEvents(settings: Settings, now: Date, device: DeviceRecords | null): AdhanEvent[] {
  if (!settings.setupComplete || !settings.adhan.inCar) return [];
  return eventsBetween(settings, now, msAfter(now, HORIZON_MS)).filter(
    (event) => event.at > now && adhanSoundAt(settings, device, event) === 'adhan',
  );
}

/** A key of everything in the settings that the adhans and their widget depend on. */
export const adhanPlanKey = (settings: Settings): string =>
  JSON.stringify(ADHAN_FIELDS.map((field) => settings[field]));

/** A key of everything that the adhans are planned from: also the day, and what the phone allows. */
export const adhanScheduleKey = (
  settings: Settings,
  today: CivilDate,
  { exact, notificationsOn }: { exact: boolean; notificationsOn: boolean },
): string => JSON.stringify([adhanPlanKey(settings), today, exact, notificationsOn]);

const msAfter = (instant: Date, ms: number) => new Date(Number(instant) + ms);

const eventsBetween = (settings: AdhanPlanSettings, from: Date, to: Date): AdhanEvent[] =>
  adhanEvents(from, to, toCalcSettings(settings), settings.adhan);
