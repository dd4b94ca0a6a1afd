import type { Notification } from 'react-native-notify-kit';
import { log } from '@/core/document/log';
import type { Countdowns, CountdownTap } from './countdowns.types';

const handledTaps = new Set<string>();
let waiting: CountdownTap | null = null;
let listener: ((tap: CountdownTap) => void) | null = null;

/** Reports each tap once: the phone may report the tap that opens the app twice. */
function tapped(notification: Notification | undefined) {
  const { id, data } = notification ?? {};
  if (!id || !data?.countdown || handledTaps.has(id)) return;
  handledTaps.add(id);
  const tap = { prayer: data.prayer, at: new Date() };
  if (listener) listener(tap);
  else waiting = tap;
}

export const countdowns = {
  held: async () => {
    const { default: phone } = kit();
    const shown = await phone.getDisplayedNotifications();
    const ours = shown.filter(({ notification }) => notification.data?.countdown);
    return [...(await phone.getTriggerNotificationIds()), ...ours.flatMap(({ id }) => id ?? [])];
  },
  arm: async ({ id, at, until, title, body, counts, prayer = '' }, channel) => {
    const { default: phone, AlarmType, AndroidImportance, AndroidVisibility, TriggerType } = kit();
    const channelId = await phone.createChannel({ ...channel, importance: AndroidImportance.LOW });
    const clock = { showChronometer: true, chronometerDirection: 'down', timestamp: until } as const;
    await phone.createTriggerNotification(
      {
        id,
        title,
        body,
        data: { countdown: '1', prayer },
        android: {
          channelId,
          smallIcon: 'notification_icon',
          visibility: AndroidVisibility.PUBLIC,
          onlyAlertOnce: true,
          timeoutAfter: until - at,
          pressAction: { id: 'default' },
          ...(counts && clock),
        },
      },
      // An alarm that doesn't wake a sleeping phone: otherwise Android would delay the adhan, which has to wake it.
      { type: TriggerType.TIMESTAMP, timestamp: at, alarmManager: { type: AlarmType.SET_EXACT } },
    );
  },
  cancel: (id) => kit().default.cancelNotification(id),
  whenShown: (run) => {
    try {
      const { default: phone, EventType } = kit();
      phone.onBackgroundEvent(async ({ type, detail }) => {
        if (type === EventType.PRESS) tapped(detail.notification);
        if (type === EventType.DELIVERED) await run();
      });
    } catch (error) {
      log('countdowns-missing', error);
    }
  },
  onTap: (notify) => {
    listener = notify;
    if (waiting) notify(waiting);
    waiting = null;
    try {
      const { default: phone, EventType } = kit();
      phone.getInitialNotification().then(
        (first) => tapped(first?.notification),
        () => {},
      );
      const stop = phone.onForegroundEvent(({ type, detail }) => {
        if (type === EventType.PRESS) tapped(detail.notification);
      });
      return () => {
        listener = null;
        stop();
      };
    } catch {
      return () => {};
    }
  },
} satisfies Countdowns;

/** Loaded on first use, so that a build without the library still starts. */
const kit = () => require('react-native-notify-kit') as typeof import('react-native-notify-kit');
