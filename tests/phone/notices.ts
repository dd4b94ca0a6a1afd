import type { Device } from './device';
import { Native } from './native';
import type { Permissions } from './permissions';

export type Notice = {
  identifier: string;
  content: Record<string, unknown>;
  trigger: { type?: string; timestamp?: number; channelId: string };
};

export function makeNotices({ clock }: Device, permissions: Permissions) {
  const notices = new Map<string, Notice>();
  const channels = new Map<string, Record<string, unknown>>();
  /** The ids of the notices that stand on the phone. */
  const standing = new Set<string>();
  /** The ids of the notices that the app has removed. */
  const dismissed: string[] = [];
  let handler = new Native();
  let taps = new Native();

  const expo = () => {
    handler = new Native();
    taps = new Native();
    return {
      ExpoNotificationsHandlerModule: handler,
      ExpoNotificationsEmitter: Object.assign(taps, { getLastNotificationResponse: () => null }),
      ExpoNotificationPermissionsModule: {
        getPermissionsAsync: () => permissions.read('notices'),
        requestPermissionsAsync: () => permissions.ask('notices'),
      },
      ExpoNotificationPresenter: {
        getPresentedNotificationsAsync: async () =>
          [...standing].map((identifier) => ({ request: { identifier, content: {} } })),
        dismissNotificationAsync: async (id: string) => {
          standing.delete(id);
          dismissed.push(id);
        },
      },
      ExpoNotificationChannelManager: {
        setNotificationChannelAsync: async (id: string, channel: Record<string, unknown>) =>
          void channels.set(id, channel),
      },
      ExpoNotificationScheduler: {
        getAllScheduledNotificationsAsync: async () =>
          [...notices.values()].map(({ trigger: { timestamp, ...trigger }, ...notice }) => ({
            ...notice,
            trigger: { ...trigger, value: timestamp },
          })),
        cancelScheduledNotificationAsync: async (id: string) => void notices.delete(id),
        scheduleNotificationAsync: async (
          identifier: string,
          content: Notice['content'],
          trigger: Notice['trigger'],
        ) => {
          notices.set(identifier, { identifier, content, trigger });
          return identifier;
        },
      },
    };
  };

  /** Drops a notice that falls due, because the open app hasn't answered for it in time. */
  const drop = ({ identifier: id, trigger, content: { vibrate, sound, ...words } }: Notice) => {
    const content = { ...words, vibrationPattern: vibrate, sound: sound ? 'custom' : null };
    const request = { identifier: id, trigger, content };
    handler.emit('onHandleNotificationTimeout', { id, notification: { date: trigger.timestamp, request } });
  };
  /** Taps a notice, or one of its buttons. */
  const tapNotice = (identifier: string, button = 'expo.modules.notifications.actions.DEFAULT') => {
    const content = { data: notices.get(identifier)?.content.data };
    taps.emit('onDidReceiveNotificationResponse', {
      actionIdentifier: button,
      notification: { date: clock.now(), request: { identifier, content, trigger: {} } },
    });
  };
  return { expo, controls: { notices, channels, standing, dismissed, drop, tapNotice } };
}
