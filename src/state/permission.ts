import { notices } from '@/src/platform/notices';

/** Whether notices may be shown; with `ask`, the user is asked where the phone still allows that. */
export async function notificationsAllowed(ask: boolean): Promise<boolean> {
  const { granted, canAskAgain } = await notices.permission();
  if (granted || !ask || !canAskAgain) return granted;
  return (await notices.askPermission()).granted;
}
