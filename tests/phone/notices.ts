import type { Device } from './device';
import { Native } from './native';
import type { Permissions } from './permissions';
import type { Channel, Shade } from './shade';

export type Notice = {
  identifier: string;
  content: {
    title?: string;
    body?: string;
    data?: Record<string, unknown>;
    sound?: string | boolean;
    vibrate?: number[];
    categoryIdentifier?: string;
  };
  trigger: { type?: string; timestamp?: number; channelId: string };
};
type Behavior = { shouldPlaySound: boolean };
type Button = { identifier: string; options: { opensAppToForeground: boolean } };

const PLAIN_TAP = 'expo.modules.notifications.actions.DEFAULT';
/** The library passes on each call by a broadcast (`NotificationsService.kt`: `doWork`). */
const BROADCAST_MS = 10;
const DAY_MS = 86_400_000;
/** How long the open app may think about a notice (`SingleNotificationHandlerTask.java`). */
const ANSWERS_WITHIN_MS = 3000;

/**
 * The notices of expo-notifications. When one falls due, the phone shows it by itself if the app is away or has ended.
 * While it is open the app is asked, and a late answer drops the notice (`ExpoHandlingDelegate.kt`: `handleNotification`).
 * Their alarm wakes a sleeping phone, but doesn't keep it awake until the notice is shown. `AwakeNotices` of
 * `modules/phone` does, and asks nobody.
 */
export function makeNotices(device: Device, permissions: Permissions, shade: Shade, withOwn: boolean) {
  const { clock } = device;
  /** The planned ones. */
  const notices = new Map<string, Notice>();
  const alarms = new Map<string, () => void>();
  const categories = new Map<string, Button[]>();
  /** The ids of the notices that the app has removed. */
  const dismissed: string[] = [];
  /** The notices that the app is asked about, and how to stop waiting for its answer. */
  const asked = new Map<string, { notice: Notice; forget: () => void }>();
  let handler: Native | null = null;
  let taps: Native | null = null;
  /** The last tap. The app may ask for it once its code has loaded. */
  let lastTap: object | null = null;
  let isBusyUntil = 0;

  const tell = (event: string, notice: Notice) => {
    const news = { id: notice.identifier, notification: toEvent(notice, clock.now()) };
    clock.after(Math.max(0, isBusyUntil - clock.now()), () => handler?.emit(event, news));
  };
  const show = ({ identifier, content, trigger }: Notice, { shouldPlaySound }: Behavior) => {
    const { title = '', body = '', data = {}, sound, vibrate, categoryIdentifier: category } = content;
    const isSilent = !shouldPlaySound || (sound === false && !vibrate);
    shade.show(identifier, { title, body, data, category }, trigger.channelId, isSilent);
  };
  const receive = (notice: Notice) => {
    const { identifier: id } = notice;
    if (withOwn || device.isAway) return show(notice, { shouldPlaySound: true });
    if (!handler) return; // lost: nobody listens yet
    const forget = clock.after(ANSWERS_WITHIN_MS, () => {
      asked.delete(id);
      tell('onHandleNotificationTimeout', notice);
    });
    asked.set(id, { notice, forget });
    tell('onHandleNotification', notice);
  };

  /** As `AwakeNotices` does with each alarm. */
  const removeOld = () => {
    for (const [id, { at }] of shade.standing)
      if (/\d{4}-\d{2}-\d{2}/.test(id) && !id.startsWith('runs-out:') && at < clock.now() - DAY_MS)
        shade.standing.delete(id);
  };

  const cancelAlarm = (id: string) => {
    alarms.get(id)?.();
    alarms.delete(id);
  };
  const cancel = (id: string) => {
    cancelAlarm(id);
    notices.delete(id);
  };
  /** Plans a notice. One whose time has passed is forgotten without a word. */
  const schedule = (notice: Notice) => {
    const { identifier: id, trigger } = notice;
    if (trigger.timestamp === undefined) return receive(notice);
    if (trigger.timestamp < clock.now()) return cancel(id);
    cancelAlarm(id);
    notices.set(id, notice);
    const ring = () => {
      if (notices.get(id) !== notice) return;
      cancel(id);
      receive(notice);
    };
    const wake = () => {
      if (!withOwn) return device.whenAwake(ring);
      removeOld();
      ring();
    };
    alarms.set(id, clock.after(trigger.timestamp - clock.now(), wake));
  };

  const answer = <Result>(work: () => Result) => clock.answer(BROADCAST_MS, work);
  const expo = () => {
    handler = Object.assign(new Native(), {
      handleNotificationAsync: (id: string, behavior: Behavior) => {
        const found = asked.get(id);
        if (!found) return Promise.reject(new Error(`Failed to handle notification ${id}, already handled.`));
        found.forget();
        asked.delete(id);
        return answer(() => show(found.notice, behavior));
      },
    });
    taps = Object.assign(new Native(), { getLastNotificationResponse: () => lastTap });
    return {
      ExpoNotificationsHandlerModule: handler,
      ExpoNotificationsEmitter: taps,
      ExpoNotificationPermissionsModule: {
        getPermissionsAsync: () => permissions.read('notices'),
        requestPermissionsAsync: () => permissions.ask('notices'),
      },
      ExpoNotificationPresenter: {
        getPresentedNotificationsAsync: () =>
          answer(() =>
            [...shade.standing].map(([id, { isCountdown }]) => {
              const identifier = isCountdown ? `expo-notifications://foreign_notifications?id=${id}` : id;
              return { request: { identifier, content: {} } };
            }),
          ),
        dismissNotificationAsync: (id: string) =>
          answer(() => {
            shade.standing.delete(id);
            dismissed.push(id);
          }),
      },
      ExpoNotificationChannelManager: {
        setNotificationChannelAsync: async (id: string, channel: Channel) => shade.addChannel(id, channel),
      },
      ExpoNotificationCategoriesModule: {
        setNotificationCategoryAsync: (id: string, buttons: Button[]) =>
          answer(() => void categories.set(id, buttons)),
      },
      ExpoNotificationScheduler: {
        getAllScheduledNotificationsAsync: () =>
          answer(() => [...notices.values()].map((notice) => toEvent(notice, 0).request)),
        cancelScheduledNotificationAsync: (id: string) => answer(() => cancel(id)),
        scheduleNotificationAsync: (
          identifier: string,
          content: Notice['content'],
          trigger: Notice['trigger'],
        ) =>
          answer(() => {
            schedule({ identifier, content, trigger });
            return identifier;
          }),
      },
    };
  };

  const end = () => {
    handler = null;
    taps = null;
    lastTap = null;
    for (const { forget } of asked.values()) forget();
    asked.clear();
  };
  const turnOff = () => {
    for (const id of [...alarms.keys()]) cancelAlarm(id);
    shade.standing.clear();
  };
  /** Plans all anew after a restart (`ExpoSchedulingDelegate.kt`: `setupScheduledNotifications`). */
  const unlock = () => [...notices.values()].forEach(schedule);

  /** Taps a notice, or one of its buttons, which leaves it standing. */
  const tapNotice = (id: string, button = PLAIN_TAP) => {
    const shown = shade.standing.get(id);
    const data = shown?.data ?? notices.get(id)?.content.data; // a test may tap one that hasn't come yet
    const buttons = categories.get(shown?.category ?? '') ?? [];
    if (button === PLAIN_TAP) shade.standing.delete(id);
    if (
      button === PLAIN_TAP ||
      buttons.find(({ identifier }) => identifier === button)?.options.opensAppToForeground
    )
      device.app.open();
    const request = { identifier: id, content: { data }, trigger: {} };
    lastTap = { actionIdentifier: button, notification: { date: shown?.at ?? clock.now(), request } };
    taps?.emit('onDidReceiveNotificationResponse', lastTap);
  };
  return {
    expo,
    end,
    turnOff,
    unlock,
    controls: {
      notices,
      dismissed,
      tapNotice,
      /** Keeps the app's code from hearing anything for a while. */
      keepBusy: (ms: number) => {
        isBusyUntil = clock.now() + ms;
      },
    },
  };
}

/** A notice as the app gets it back (`NotificationSerializer.java`). */
const toEvent = ({ identifier, trigger, content }: Notice, date: number) => {
  const { data, vibrate, sound, ...words } = content;
  return {
    date,
    request: {
      identifier,
      trigger: {
        channelId: trigger.channelId,
        ...(trigger.timestamp && { type: 'date', value: trigger.timestamp }),
      },
      content: {
        ...words,
        dataString: JSON.stringify(data),
        sound: sound === false ? null : 'custom',
        ...(vibrate && { vibrationPattern: vibrate }),
      },
    },
  };
};
