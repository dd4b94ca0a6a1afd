import { useCallback, useEffect, useState } from 'react';
import { type AdhanStatusCard, adhanStatusCard } from '@/core/adhan/exact-alarms';
import { openExactAlarmSettings } from '@/src/platform/exact-alarms';
import { openPhoneSettings } from '@/src/platform/links';
import { notices } from '@/src/platform/notices';
import { useApp } from '@/src/state/AppProvider';

/** What keeps the adhan from ringing, and the one step that mends it. */
export function useAdhanStatus(): { card: AdhanStatusCard | null; allow: () => void } {
  const { settings, i18n, notificationsOn, exactAlarms, recheckNotifications } = useApp();
  const [canAskAgain, setCanAskAgain] = useState(true);
  useEffect(() => {
    if (notificationsOn !== false) return;
    notices.permission().then(
      (permission) => setCanAskAgain(permission.canAskAgain),
      () => setCanAskAgain(false),
    );
  }, [notificationsOn]);

  const { setupComplete } = settings;
  const card = adhanStatusCard({ setupComplete, notificationsOn, exactOn: exactAlarms, canAskAgain }, i18n);
  const action = card?.action;
  const allow = useCallback(async () => {
    if (action === 'exact') openExactAlarmSettings();
    if (action === 'settings') await openPhoneSettings().catch(() => undefined);
    if (action === 'ask' && !(await recheckNotifications(true))) setCanAskAgain(false);
  }, [action, recheckNotifications]);
  return { card, allow };
}
