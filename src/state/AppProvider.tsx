import { type PropsWithChildren, useEffect, useState } from 'react';
import type { I18n } from '@/core/text/i18n';
import { useOnAppReturn } from '@/src/platform/app-state';
import { ClockContext, makeClock, useNow } from '@/src/ui/clock';
import { DisplayContext } from '@/src/ui/display';
import { I18nContext } from '@/src/ui/i18n';
import { useStableValue } from '@/src/ui/use-stable-value';
import { useMinuteClock } from './minute-clock';
import { phoneZone, readPhoneHour12 } from './phone-clock';
import { settings } from './settings';
import { phoneTexts } from './texts';

/** Runs the app's clock, and provides texts and display settings to all screens. */
export function AppProvider({ children }: PropsWithChildren) {
  const [clock] = useState(() => makeClock(new Date()));
  useMinuteClock(clock);
  return (
    <ClockContext value={clock}>
      <Looks>{children}</Looks>
    </ClockContext>
  );
}

function Looks({ children }: PropsWithChildren) {
  useEffect(() => void settings.update((same) => same), []); // creates the first reading in settings of an earlier build
  return (
    <I18nContext value={usePhoneTexts()}>
      <DisplayContext value={settings.use(({ display }) => display)}>{children}</DisplayContext>
    </I18nContext>
  );
}

/** Texts with the phone's time format. Renews them when the phone changes its time format or its zone. */
function usePhoneTexts(): I18n {
  const [hour12, setHour12] = useState(readPhoneHour12);
  useOnAppReturn(() => setHour12(readPhoneHour12()));
  const zone = useNow((now) => phoneZone(now));
  return useStableValue(phoneTexts(), [hour12, zone]);
}
