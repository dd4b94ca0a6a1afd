import type { NotificationSettings } from 'react-native-notify-kit';

/** The adhan's schedule waits for the answer, and must never wait for long. */
const ANSWERS_WITHIN_MS = 2000;
const REFUSED: NotificationSettings['android']['alarm'] = 0;

/** Whether a notice may come at its exact minute. Where nobody can tell, it may. */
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

/** Opens the phone's page where the user allows it. */
export async function openExactAlarmSettings() {
  try {
    await kit().openAlarmPermissionSettings();
  } catch {} // some phones lack the page
}

/** Loaded when it is first asked, so that a build without it still starts. */
const kit = () => (require('react-native-notify-kit') as typeof import('react-native-notify-kit')).default;
