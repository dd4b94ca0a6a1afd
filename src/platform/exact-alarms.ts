import type { NotificationSettings } from 'react-native-notify-kit';

/** The adhan's schedule waits for the answer, so it must not take long. */
const ANSWERS_WITHIN_MS = 2000;
const REFUSED: NotificationSettings['android']['alarm'] = 0;

/** Whether notices can appear at their exact minute. True if unknown. */
export async function exactAlarmsAllowed(): Promise<boolean> {
  let late: ReturnType<typeof setTimeout> | undefined;
  const patience = new Promise<null>((resolve) => {
    late = setTimeout(resolve, ANSWERS_WITHIN_MS, null);
  });
  try {
    const settings = await Promise.race([kit().getNotificationSettings(), patience]);
    return settings?.android.alarm !== REFUSED;
  } catch {
    return true;
  } finally {
    clearTimeout(late);
  }
}

/** Opens the phone's settings page where the user allows exact alarms. */
export async function openExactAlarmSettings() {
  try {
    await kit().openAlarmPermissionSettings();
  } catch {} // some phones lack this page
}

/** Loaded on first use, so that a build without the library still starts. */
const kit = () => (require('react-native-notify-kit') as typeof import('react-native-notify-kit')).default;
