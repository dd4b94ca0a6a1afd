import { useEffect, useState } from 'react';
import { adhanPlanKey } from '@/core/adhan/plan';
import { soundOverridesKey } from '@/core/adhan/sound';
import { todayAt } from '@/core/companion/ramadan';
import { askForExactAlarmsOnce } from '@/src/adhan/exact-alarms';
import { scheduleAdhans } from '@/src/adhan/schedule';
import { useSync } from '@/src/adhan/use-sync';
import { useReturn } from '@/src/platform/app-state';
import { useApp } from '@/src/state/AppProvider';
import { usePerson } from '@/src/state/RecordsSync';
import { useNow } from '@/src/ui/clock';
import { useI18n } from '@/src/ui/i18n';

/** Keeps the phone's adhans in step with all that they depend on. */
export function AdhanSync() {
  const { settings, notificationsOn, exactAlarms } = useApp();
  const { device } = usePerson();
  const i18n = useI18n();
  const today = useNow((now) => todayAt(now, settings));
  // Away from the app, the user may have turned the phone's clock.
  const [returns, setReturns] = useState(0);
  useReturn(() => setReturns((count) => count + 1));

  const state = [adhanPlanKey(settings), soundOverridesKey(device), today, exactAlarms, returns];
  // Settings that couldn't be read look like those of a new user: what was planned with the real ones stays.
  const known = settings.setupComplete && notificationsOn !== null;
  const key = known ? JSON.stringify([notificationsOn, ...state]) : null;
  useSync('adhan-notices', key, i18n, () => scheduleAdhans(settings, i18n));

  useEffect(() => {
    if (settings.schoolAsked && !exactAlarms && notificationsOn) {
      void askForExactAlarmsOnce(settings, notificationsOn, i18n);
    }
  }, [settings, exactAlarms, notificationsOn, i18n]);
  return null;
}
