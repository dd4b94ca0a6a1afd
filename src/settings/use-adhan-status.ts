import { useCallback } from 'react';
import { type AdhanStatusCard, adhanStatusCard } from '@/core/adhan/exact-alarms';
import { openExactAlarmSettings } from '@/src/platform/exact-alarms';
import { openPermissions, permissions, recheckNotifications, useCanAskAgain } from '@/src/state/permissions';
import { settings } from '@/src/state/settings';
import { useI18n } from '@/src/ui/i18n';

/** Why the adhan can't ring, and a function that lets the user fix it. */
export function useAdhanStatus(): { card: AdhanStatusCard | null; allow: () => void } {
  const i18n = useI18n();
  const { notifications: notificationsOn, exactAlarms } = permissions.use();
  const [canAskAgain, setCanAskAgain] = useCanAskAgain();

  const setupComplete = settings.use((chosen) => chosen.setupComplete);
  const card = adhanStatusCard({ setupComplete, notificationsOn, exactOn: exactAlarms, canAskAgain }, i18n);
  const action = card?.action;
  const allow = useCallback(async () => {
    if (action === 'exact') await openExactAlarmSettings();
    if (action === 'settings') await openPermissions();
    if (action === 'ask' && !(await recheckNotifications({ ask: true }))) setCanAskAgain(false);
  }, [action, setCanAskAgain]);
  return { card, allow };
}
