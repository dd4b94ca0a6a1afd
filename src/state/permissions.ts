import { useEffect, useState } from 'react';
import { useOnAppReturn } from '@/src/platform/app-state';
import { exactAlarmsAllowed } from '@/src/platform/exact-alarms';
import { openPhoneSettings } from '@/src/platform/links';
import { notices } from '@/src/platform/notices';
import { createSharedState } from './shared-state';
import { t } from './texts';
import { toast } from './toast';

type Permissions = {
  /** Null until the phone has answered. */
  notifications: boolean | null;
  exactAlarms: boolean;
};

/** The phone's permissions, as last checked. */
export const permissions = createSharedState<Permissions>({ notifications: null, exactAlarms: true });

/** Whether notices may be shown. With `ask` it first asks the user, if the phone still allows that. */
export async function recheckNotifications({ ask = false } = {}): Promise<boolean> {
  const notifications = await notificationsAllowed(ask).catch(() => false);
  permissions.set({ notifications, exactAlarms: await exactAlarmsAllowed() });
  return notifications;
}

/** Whether the phone would still ask the user to allow notices, and a function to set that after a refusal. */
export function useCanAskAgain() {
  const refused = permissions.use(({ notifications }) => notifications === false);
  const [canAskAgain, setCanAskAgain] = useState(true);
  useEffect(() => {
    if (!refused) return;
    notices.permission().then(
      (permission) => setCanAskAgain(permission.canAskAgain),
      () => setCanAskAgain(false),
    );
  }, [refused]);
  return [canAskAgain, setCanAskAgain] as const;
}

/** Checks again when the app comes back to the front, since the user may have changed the phone's settings. */
export function usePermissionsSync() {
  useEffect(() => void recheckNotifications(), []);
  useOnAppReturn(() => void recheckNotifications());
}

/** Opens the phone's page where the user allows what they have refused. In a browser, tells how to. */
export async function openPermissions() {
  if (!(await openPhoneSettings())) toast(t('kit.browserSettings'));
}

async function notificationsAllowed(ask: boolean) {
  const { granted, canAskAgain } = await notices.permission();
  if (granted || !ask || !canAskAgain) return granted;
  return (await notices.askPermission()).granted;
}
