import {
  createContext,
  type PropsWithChildren,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useState,
} from 'react';
import type { Settings } from '@/core/document/document';
import { createI18n, type I18n } from '@/core/text/i18n';
import { useReturn } from '@/src/platform/app-state';
import { exactAlarmsAllowed } from '@/src/platform/exact-alarms';
import { useMinuteClock } from '@/src/state/minute-clock';
import { notificationsAllowed } from '@/src/state/permission';
import { phoneZone, readPhoneHour12 } from '@/src/state/phone-clock';
import { settings } from '@/src/state/settings';
import { registerSettingsWriter } from '@/src/state/settings-writer';
import { ClockContext, makeClock, useNow } from '@/src/ui/clock';
import { DisplayContext } from '@/src/ui/display';
import { I18nContext } from '@/src/ui/i18n';

/** What every screen knows of the app. The time is asked of the clock instead, by `useNow`. */
export type App = {
  settings: Settings;
  /** The only way to change the settings; false when the change could not be saved. */
  update: (change: (settings: Settings) => Settings) => boolean;
  i18n: I18n;
  /** Null until the phone has answered. */
  notificationsOn: boolean | null;
  exactAlarms: boolean;
  recheckNotifications: (ask?: boolean) => Promise<boolean>;
};

const AppContext = createContext<App | null>(null);

export function useApp(): App {
  const app = useContext(AppContext);
  if (!app) throw new Error('useApp outside AppProvider');
  return app;
}

/** Holds the settings for the life of the app, and moves its clock. */
export function AppProvider({ children }: PropsWithChildren) {
  const [clock] = useState(() => makeClock(new Date()));
  useMinuteClock(clock);
  return (
    <ClockContext value={clock}>
      <SettingsHolder>{children}</SettingsHolder>
    </ClockContext>
  );
}

function SettingsHolder({ children }: PropsWithChildren) {
  const chosen = settings.use();
  const i18n = usePhoneTexts();
  const permissions = usePermissions();

  useEffect(() => void settings.update((same) => same), []); // a document of an earlier build gets its first reading
  useEffect(() => registerSettingsWriter({ ...settings, i18n }), [i18n]);

  const app = useMemo(
    () => ({ settings: chosen, update: settings.update, i18n, ...permissions }),
    [chosen, i18n, permissions],
  );
  return (
    <AppContext value={app}>
      <I18nContext value={i18n}>
        <DisplayContext value={chosen.display}>{children}</DisplayContext>
      </I18nContext>
    </AppContext>
  );
}

/** The texts in the phone's own clock, made anew when it changes between 12 and 24 hours or travels to another zone. */
function usePhoneTexts(): I18n {
  const [hour12, setHour12] = useState(readPhoneHour12);
  useReturn(() => setHour12(readPhoneHour12()));
  const zone = useNow((now) => phoneZone(now));
  // biome-ignore lint/correctness/useExhaustiveDependencies: the formatter reads the zone by itself
  return useMemo(() => createI18n('en-US', undefined, { hour12 }), [hour12, zone]);
}

/** What the phone allows now; looked up again whenever the user may have been in its settings. */
function usePermissions(): Pick<App, 'notificationsOn' | 'exactAlarms' | 'recheckNotifications'> {
  const [notificationsOn, setNotificationsOn] = useState<boolean | null>(null);
  const [exactAlarms, setExactAlarms] = useState(exactAlarmsAllowed);
  const recheckNotifications = useCallback(async (ask = false) => {
    const on = await notificationsAllowed(ask).catch(() => false);
    setNotificationsOn(on);
    return on;
  }, []);
  useEffect(() => {
    void recheckNotifications();
  }, [recheckNotifications]);
  useReturn(() => {
    setExactAlarms(exactAlarmsAllowed());
    void recheckNotifications();
  });
  return useMemo(
    () => ({ notificationsOn, exactAlarms, recheckNotifications }),
    [notificationsOn, exactAlarms, recheckNotifications],
  );
}
