import * as SplashScreen from 'expo-splash-screen';
import { StatusBar } from 'expo-status-bar';
import { useEffect, useState } from 'react';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { files } from '@/src/platform/files';
import { useFontFamilies } from '@/src/platform/fonts';
import { preloadScreens } from '@/src/platform/preload-screens';
import { StackMiniGate } from '@/src/player/mini-room';
import { AppProvider } from '@/src/state/AppProvider';
import { usePermissionsSync } from '@/src/state/permissions';
import { DialogHost } from '@/src/ui/DialogHost';
import { OverSheet } from '@/src/ui/Sheet';
import { touchWatcher } from '@/src/ui/use-second-tap-guard';
import { AskPermissionsAgain } from './AskPermissionsAgain';
import { AreaBackground, AreaProviders } from './areas';
import { FirstRunGate } from './first-run-gate';
import { FIRST_FONTS, LATER_FONTS } from './fonts';
import { StackMiniPlayer } from './MiniPlayer';
import { NoticeTaps } from './NoticeTaps';
import { Screens } from './Screens';
import { ToastHost } from './ToastHost';

/** Puts the tabs under whichever screen opens first, so that going back leads there. */
export const unstable_settings = { initialRouteName: '(tabs)' };

const SHEET_TOASTS = <ToastHost inSheet />;

const ignore = () => undefined;
SplashScreen.preventAutoHideAsync().catch(ignore);

export function RootLayout() {
  const ready = useReady();
  usePermissionsSync(); // answered while the fonts load, else the home would move when it comes
  useEffect(() => {
    if (!ready) return;
    SplashScreen.hideAsync().catch(ignore);
    return preloadScreens();
  }, [ready]);
  if (!ready) return null;
  return (
    <GestureHandlerRootView {...touchWatcher} style={{ flex: 1 }}>
      <AppProvider>
        <OverSheet value={SHEET_TOASTS}>
          <StatusBar style="light" />
          <StackMiniGate>
            <AreaProviders>
              <Screens />
            </AreaProviders>
            <StackMiniPlayer />
            <FirstRunGate />
          </StackMiniGate>
          <AreaBackground />
          <AskPermissionsAgain />
          <NoticeTaps />
          <ToastHost />
          <DialogHost />
        </OverSheet>
      </AppProvider>
    </GestureHandlerRootView>
  );
}

/** Waits for the fonts and the files. The app starts without them if they fail. */
function useReady(): boolean {
  const fontsReady = useFontFamilies(FIRST_FONTS, LATER_FONTS);
  const [filesOpen, setFilesOpen] = useState(false);
  useEffect(() => {
    files
      .open()
      .catch(ignore)
      .then(() => setFilesOpen(true));
  }, []);
  return filesOpen && fontsReady;
}
