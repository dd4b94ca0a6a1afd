import type { Device } from './device';
import type { Shade } from './shade';

type Countdown = {
  id: string;
  title: string;
  body: string;
  data: Record<string, unknown>;
  android: { channelId: string; timeoutAfter: number };
};
type Planned = { countdown: Countdown; at: number; cancel: () => void };

const [PRESSED, SHOWN, PLANNED] = [1, 3, 7];
const DAY_MS = 86_400_000;
const SILENT = { sound: null, enableVibrate: false, importance: 0 };

/**
 * The notices with a running clock, of react-native-notify-kit. Whatever becomes of one, a background task tells the app
 * of it unless that is open (`NotifeeEventSubscriber.kt`). One that fell due while the phone was off is shown after all
 * (`NotifeeAlarmManager.java`: `handleStaleNonRepeatingTrigger`).
 */
export function makeCountdowns(device: Device, shade: Shade) {
  const { clock, whenAwake } = device;
  /** The planned ones. */
  const countdowns = new Map<string, Planned>();

  const tell = (type: number, notification: Countdown) => {
    const [name, news] = ['app.notifee.notification-event', { type, detail: { notification } }];
    if (device.isAway) device.app.runTask(name, news);
    else device.emit(name, news);
  };
  const show = (countdown: Countdown) => {
    const { id, title, body, data, android } = countdown;
    countdowns.delete(id);
    shade.show(id, { title, body, data, isCountdown: true }, android.channelId, true);
    const { at } = shade.standing.get(id) ?? {};
    clock.after(android.timeoutAfter, () => shade.standing.get(id)?.at === at && shade.standing.delete(id));
    tell(SHOWN, countdown);
  };
  const plan = (countdown: Countdown, at: number) => {
    countdowns.get(countdown.id)?.cancel();
    const ring = () => whenAwake(() => countdowns.has(countdown.id) && show(countdown));
    countdowns.set(countdown.id, { countdown, at, cancel: clock.after(at - clock.now(), ring) });
  };

  const turbo = () => ({
    NotifeeApiModule: {
      getConstants: () => ({ ANDROID_API_LEVEL: 34 }),
      getNotificationSettings: async () => ({ authorizationStatus: 1, android: { alarm: 1 } }),
      createChannel: async ({ id }: { id: string }) => shade.addChannel(id, SILENT),
      getTriggerNotificationIds: async () => [...countdowns.keys()],
      getDisplayedNotifications: async () =>
        [...shade.standing].map(([id, { data, isCountdown }]) => ({
          id: isCountdown ? id : '0',
          notification: { data: isCountdown ? data : {} },
        })),
      getInitialNotification: async () => null,
      createTriggerNotification: async (countdown: Countdown, { timestamp }: { timestamp: number }) => {
        plan(countdown, timestamp);
        tell(PLANNED, countdown);
      },
      cancelAllNotificationsWithIds: async (ids: string[]) => {
        for (const id of ids) {
          countdowns.get(id)?.cancel();
          countdowns.delete(id);
          if (shade.standing.get(id)?.isCountdown) shade.standing.delete(id);
        }
      },
    },
  });
  const turnOff = () => {
    for (const { cancel } of countdowns.values()) cancel();
  };
  const unlock = () => {
    const now = clock.now();
    for (const [id, { countdown, at }] of [...countdowns])
      if (at >= now) plan(countdown, at);
      else if (at >= now - DAY_MS) show(countdown);
      else countdowns.delete(id);
  };
  /** Taps a countdown that stands on the phone. */
  const tapCountdown = (title: string) => {
    for (const [id, { data, isCountdown, ...words }] of shade.standing) {
      if (!isCountdown || words.title !== title) continue;
      tell(PRESSED, { id, title, body: words.body, data, android: { channelId: '', timeoutAfter: 0 } });
      device.app.open();
    }
  };
  return { turbo, turnOff, unlock, controls: { countdowns, tapCountdown } };
}
