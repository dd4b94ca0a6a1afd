import { useEffect, useState } from 'react';
import { adhanScheduleKey } from '@/core/adhan/plan';
import { soundOverridesKey } from '@/core/adhan/sound';
import { todayAt } from '@/core/prayer/civil-date';
import { FARD } from '@/core/prayer/terms';
import { scheduleAdhans } from '@/src/notices/schedule';
import { useSync } from '@/src/notices/use-sync';
import { useOnAppReturn } from '@/src/platform/app-state';
import { permissions } from '@/src/state/permissions';
import { device } from '@/src/state/records';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { useI18n } from '@/src/ui/i18n';
import { askForExactAlarmsOnce } from './exact-alarms';

/** Plans the phone's adhans again whenever something changes that they depend on. */
export function AdhanSync() {
  const { notifications, exactAlarms } = permissions.use();
  const i18n = useI18n();
  const today = useView(todayAt);
  const sounds = device.use(soundOverridesKey);
  // Plans again when the user returns, who may have changed the phone's clock.
  const [returns, setReturns] = useState(0);
  useOnAppReturn(() => setReturns((count) => count + 1));

  const phone = { exact: exactAlarms, notificationsOn: notifications === true };
  const adhans = settings.use((now) => adhanScheduleKey(now, today, phone));
  // Settings that couldn't be read look like those of a new user, and mustn't cancel the planned adhans. So they are
  // cancelled only if the app was set up before in this run.
  const setUp = settings.use(({ setupComplete }) => setupComplete);
  const [wasSetUp, setWasSetUp] = useState(setUp);
  if (setUp && !wasSetUp) setWasSetUp(true);
  const key = wasSetUp && notifications !== null ? JSON.stringify([adhans, sounds, returns]) : null;
  useSync('adhan-notices', key, i18n, () => scheduleAdhans(settings.read(), i18n));

  const mayAsk = settings.use(
    ({ schoolAsked, adhan }) => schoolAsked && FARD.some((name) => adhan.enabled[name]),
  );
  useEffect(() => {
    if (mayAsk && !exactAlarms && notifications) {
      void askForExactAlarmsOnce(settings.read(), notifications, i18n);
    }
  }, [mayAsk, exactAlarms, notifications, i18n]);
  return null;
}
