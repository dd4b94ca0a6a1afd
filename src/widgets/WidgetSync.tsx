import { useRootNavigationState } from 'expo-router';
import { useEffect } from 'react';
import { adhanPlanKey } from '@/core/adhan/plan';
import { planIftarCountdown } from '@/core/companion/notices';
import { todayAt } from '@/core/prayer/civil-date';
import { adhanOfTappedCountdown } from '@/core/widgets/countdowns';
import { useSync } from '@/src/notices/use-sync';
import { onForeground } from '@/src/platform/app-state';
import { countdowns } from '@/src/platform/countdowns';
import type { CountdownTap } from '@/src/platform/countdowns.types';
import { isSilenced } from '@/src/platform/phone-audio';
import { openOnce } from '@/src/state/open-once';
import { permissions } from '@/src/state/permissions';
import { device, person } from '@/src/state/records';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { useI18n } from '@/src/ui/i18n';
import { redrawWidgets, syncCountdowns } from './refresh';

/** Keeps the widgets and the countdowns of the lock screen up to date, and opens what a tap on a countdown leads to. */
export function WidgetSync() {
  const i18n = useI18n();
  const notifications = permissions.use((phone) => phone.notifications);
  const records = person.use();
  const iftars = useView(
    (now, chosen, texts) =>
      planIftarCountdown({
        settings: chosen,
        now,
        i18n: texts,
        notificationsOn: notifications === true,
        records,
      }),
    [notifications, records],
  );
  const state = [notifications, useView(todayAt), settings.use(adhanPlanKey), iftars];
  useSync('countdowns', notifications === null ? null : JSON.stringify(state), i18n, syncCountdowns);

  // Redraws the widgets when the user leaves the app: nobody sees them before.
  useEffect(() => onForeground((active) => void (active || redrawWidgets())), []);

  const ready = useRootNavigationState()?.key !== undefined;
  useEffect(() => (ready ? countdowns.onTap(follow) : undefined), [ready]);
  return null;
}

function follow({ prayer, at }: CountdownTap) {
  const adhan = isSilenced() ? null : adhanOfTappedCountdown(prayer, at, settings.read(), device.read());
  if (!adhan) return openOnce({ pathname: '/', params: { mode: 'prayer' } });
  const params = { prayer: adhan.prayer, at: adhan.at.toISOString(), id: adhan.key };
  openOnce({ pathname: '/adhan', params });
}
