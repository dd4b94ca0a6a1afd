import * as Phone from 'expo-notifications';
import type { Notice, Notices } from './notices.types';

/** How the phone gives back a notice's trigger. The library's types lack its `value`, when the notice is due. */
type PhoneTrigger = Phone.ChannelAwareTriggerInput & { value: number };

const IMPORTANCE = {
  max: Phone.AndroidImportance.MAX,
  high: Phone.AndroidImportance.HIGH,
  low: Phone.AndroidImportance.LOW,
};

/** The notices that the app has removed, and not scheduled again since. */
const dismissed = new Set<string>();

export const notices = {
  permission: () => Phone.getPermissionsAsync(),
  askPermission: () => Phone.requestPermissionsAsync(),

  setChannel: async ({ id, name, importance, sound, vibration }) => {
    await Phone.setNotificationChannelAsync(id, {
      name,
      importance: IMPORTANCE[importance],
      sound,
      enableVibrate: vibration !== null,
      vibrationPattern: vibration,
      lockscreenVisibility: Phone.AndroidNotificationVisibility.PUBLIC,
    });
  },
  deleteChannel: Phone.deleteNotificationChannelAsync,
  setCategory: async (id, buttons) => {
    const actions = buttons.map((button) => ({
      identifier: button.id,
      buttonTitle: button.label,
      options: { opensAppToForeground: button.opensApp },
    }));
    await Phone.setNotificationCategoryAsync(id, actions);
  },

  schedule: async ({ id, title, body, channel, sound, vibration, data, category, at }) => {
    dismissed.delete(id);
    await Phone.scheduleNotificationAsync({
      identifier: id,
      content: {
        title,
        body,
        data,
        sound: sound ?? false,
        categoryIdentifier: category,
        ...(vibration && { vibrate: vibration }),
      },
      trigger:
        at === undefined
          ? { channelId: channel }
          : { type: Phone.SchedulableTriggerInputTypes.DATE, date: at, channelId: channel },
    });
  },
  cancel: Phone.cancelScheduledNotificationAsync,
  dismiss: (id) => {
    dismissed.add(id);
    return Phone.dismissNotificationAsync(id);
  },
  pending: async () => {
    const planned = await Phone.getAllScheduledNotificationsAsync();
    return new Map(planned.map(({ identifier, trigger }) => [identifier, (trigger as PhoneTrigger).value]));
  },
  shown: async () => {
    const tapped = Phone.getLastNotificationResponse()?.notification;
    const standing = await Phone.getPresentedNotificationsAsync();
    const seen = [...standing, ...(tapped ? [tapped] : [])].map(({ request }) => request.identifier);
    return [...seen, ...dismissed];
  },

  whileOpen: (heard, dropped) =>
    Phone.setNotificationHandler({
      handleNotification: async ({ request }) => ({
        shouldShowBanner: true,
        shouldShowList: true,
        shouldSetBadge: false,
        shouldPlaySound: heard(request.content.data ?? {}),
      }),
      handleError: (_, error) => {
        if (error instanceof Phone.NotificationTimeoutError) dropped(noticeOf(error.info.notification));
      },
    }),
  onResponse: (notify) => {
    const last = Phone.getLastNotificationResponse();
    if (last) notify(last);
    const taps = Phone.addNotificationResponseReceivedListener(notify);
    return () => taps.remove();
  },
} satisfies Notices;

function noticeOf({ date, request }: Phone.Notification): Notice {
  const content = request.content as Phone.NotificationContent & Phone.NotificationContentAndroid;
  return {
    id: request.identifier,
    title: content.title ?? '',
    body: content.body ?? '',
    channel: (request.trigger as PhoneTrigger).channelId,
    sound: content.sound,
    vibration: content.vibrationPattern ?? null,
    data: content.data ?? {},
    category: content.categoryIdentifier ?? undefined,
    at: date,
  };
}
