import { updateNative } from './update-native';

/** Whether a notice may come at its exact minute. Where nobody can tell, it may. */
export function exactAlarmsAllowed(): boolean {
  try {
    return updateNative?.canScheduleExactAlarms?.() ?? true;
  } catch {
    return true;
  }
}

/** Opens the phone's page where the user allows it. */
export function openExactAlarmSettings() {
  try {
    updateNative?.openExactAlarmSettings?.();
  } catch {} // some phones lack the page
}
