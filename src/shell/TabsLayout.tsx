import { Tabs } from 'expo-router';
import type { ComponentProps } from 'react';
import { isBarePlace, PLACES } from '@/core/shell/tabs';
import { paneList } from '@/src/state/pane-list';
import { useI18n } from '@/src/ui/i18n';
import { color } from '@/src/ui/theme';
import { BarVeil } from './BarVeil';
import { Capsule } from './Capsule';
import { useFirstRunPending } from './first-run-gate';
import { MiniPlayer } from './MiniPlayer';
import { ScreenFrame } from './ScreenFrame';

export type TabBarProps = Parameters<NonNullable<ComponentProps<typeof Tabs>['tabBar']>>[0];

/** The five main screens over the floating bar. */
export function TabsLayout() {
  const i18n = useI18n();
  const awaitsFirstRun = useFirstRunPending();
  return (
    <Tabs
      screenLayout={({ children, options }) => (
        <ScreenFrame title={awaitsFirstRun ? null : (options.title ?? '')}>
          {!awaitsFirstRun && children}
        </ScreenFrame>
      )}
      screenOptions={{ headerShown: false, sceneStyle: { backgroundColor: color.night } }}
      tabBar={(bar) => !awaitsFirstRun && <Bars {...bar} />}
    >
      {PLACES.map(({ route, title }) => (
        <Tabs.Screen key={route} name={route} options={{ title: i18n.t(title) }} />
      ))}
    </Tabs>
  );
}

function Bars(bar: TabBarProps) {
  const bare = isBarePlace(bar.state.routes[bar.state.index].name);
  const list = paneList.use();
  return (
    <>
      <BarVeil bare={bare} />
      {list === null && <MiniPlayer placement="tabs" bare={bare} />}
      <Capsule {...bar} />
    </>
  );
}
