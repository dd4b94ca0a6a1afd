import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import { useSharedValue } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { scheduleOnRN } from 'react-native-worklets';
import { settingsField, subfield } from '@/core/document/settings-fields';
import type { PlayerDock } from '@/core/document/terms';
import { settings } from '@/src/state/settings';
import { useLayout, useSides } from '@/src/ui/layout';
import { color } from '@/src/ui/theme';
import { useDrag } from '@/src/ui/use-drag';
import { useSecondTapGuard } from '@/src/ui/use-second-tap-guard';

export const DOCK_SLIM_HEIGHT = 76;
const DOCK_FULL_HEIGHT = 216;
/** In a low window, all buttons are in one row. */
const DOCK_LOW_HEIGHT = 160;
export const DOCK_BOTTOM = 12;
const SIDE = 10;
const TOP = 6;
/** The height of the scrub bar on top of the full form, which handles its own drags. */
export const SCRUB_HEIGHT = 22;
const MAX_WIDTH = 720;
/** How far a swipe has to go, counted from where it was recognised. */
const SWIPE = 14;

export const useDockForm = (): PlayerDock => settings.use(({ quran: { player } }) => player.dock);

function useDockHeight() {
  const { compact } = useLayout();
  const full = compact ? DOCK_LOW_HEIGHT : DOCK_FULL_HEIGHT;
  return useDockForm() === 'full' ? full : DOCK_SLIM_HEIGHT;
}

/** The room that the dock takes above the bottom safe edge. */
export const useDockSpace = () => useDockHeight() + DOCK_BOTTOM;

export const setDockForm = (dock: PlayerDock) =>
  settings.update((now) => subfield(subfield(settingsField('quran'), 'player'), 'dock').set(now, dock));

/** Floats over the bottom of the reader. A swipe up or down changes the dock's form. */
export function DockPanel({ full, children }: { full: boolean; children: ReactNode }) {
  const { kind, width } = useLayout();
  const { column } = useSides();
  const { bottom } = useSafeAreaInsets();
  const minHeight = useDockHeight();
  const side = kind === 'tablet' ? Math.max(SIDE, Math.floor((width - MAX_WIDTH) / 2)) : SIDE;
  const travelled = useSharedValue(0);
  const guard = useSecondTapGuard([full], true);
  const swipe = useDrag(
    {
      testID: 'dock.swipe',
      owns: ({ x, y }, down) => {
        'worklet';
        if (full && down.y < TOP + SCRUB_HEIGHT) return false;
        if (Math.abs(x) < 10 && Math.abs(y) < 10) return null;
        return Math.abs(y) > 1.5 * Math.abs(x);
      },
      onTake: () => {
        'worklet';
      },
      onMove: ({ y }) => {
        'worklet';
        travelled.value = y;
      },
      onRelease: (_, finished) => {
        'worklet';
        if (finished && full && travelled.value > SWIPE) scheduleOnRN(setDockForm, 'slim');
        if (finished && !full && travelled.value < -SWIPE) scheduleOnRN(setDockForm, 'full');
        travelled.value = 0;
      },
    },
    [full],
  );
  return (
    <View
      testID="dock.wrap"
      {...guard}
      style={[
        styles.wrap,
        { left: side + column.left, right: side + column.right, bottom: bottom + DOCK_BOTTOM },
      ]}
    >
      <GestureDetector gesture={swipe}>
        <View style={[styles.panel, { minHeight }]}>{children}</View>
      </GestureDetector>
    </View>
  );
}

const styles = StyleSheet.create({
  wrap: { position: 'absolute', pointerEvents: 'box-none' },
  panel: {
    paddingTop: TOP,
    paddingHorizontal: 12,
    overflow: 'hidden',
    borderRadius: 28,
    borderWidth: 1,
    borderColor: color.glassEdge,
    backgroundColor: color.glassQuran,
    boxShadow: '0 10px 30px rgba(0, 0, 0, 0.35)',
  },
});
