import { createContext, type ReactNode, useContext, useMemo } from 'react';
import { Platform, useWindowDimensions, type ViewStyle } from 'react-native';
import { type EdgeInsets, SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';
import {
  columnRoom,
  type Extent,
  type IslandSide,
  islandRoom,
  islandSide,
  type LayoutInfo,
  layoutOf,
  type SideRoom,
  sideRoom,
} from '@/core/shell/layout';
import { GUTTER, PAGE_WIDTH, page } from './page';

const FrameContext = createContext<LayoutInfo | null>(null);

/** Components inside use this size instead of the window's. */
export function LayoutFrame(props: { width: number; height: number; children: ReactNode }) {
  const { width, height, children } = props;
  const frame = useMemo(() => layoutOf(width, height), [width, height]);
  return <FrameContext value={frame}>{children}</FrameContext>;
}

/** The layout for the `LayoutFrame` around the component, else for the window. */
export function useLayout(): LayoutInfo {
  const frame = useContext(FrameContext);
  const { width, height } = useWindowDimensions();
  const window = useMemo(() => layoutOf(width, height), [width, height]);
  return frame ?? window;
}

/** The space to keep free at the left and right edges of the window. */
type Sides = {
  island: IslandSide;
  insets: SideRoom;
  /** For a row of full width with its top at `y`. */
  at: (y: number) => SideRoom;
  /** For a column of full height. */
  column: SideRoom;
  /** For a view at `y` that may not reach the edge. `box` is null until it is measured. */
  across: (y: number, box: Extent | null) => SideRoom;
};

export function useSides(): Sides {
  const { left, right } = useSafeAreaInsets();
  const { width, height } = useWindowDimensions();
  const island = islandSide(Platform.OS, { height }, { left, right });
  return useMemo(() => {
    const insets = { left, right };
    return {
      island,
      insets,
      at: (y) => sideRoom(island, insets, y),
      column: columnRoom(island, insets),
      across: (y, box) => islandRoom(island, insets, y, box, width),
    };
  }, [island, left, right, width]);
}

const WindowInsetsContext = createContext<EdgeInsets | null>(null);

/** Increases the bottom inset for everything inside, to stay clear of a bar at the window's bottom. */
export function BottomInset({ by, children }: { by: number; children: ReactNode }) {
  const insets = useSafeAreaInsets();
  const raised = useMemo(() => ({ ...insets, bottom: insets.bottom + by }), [insets, by]);
  return (
    <WindowInsetsContext value={insets}>
      <SafeAreaInsetsContext value={raised}>{children}</SafeAreaInsetsContext>
    </WindowInsetsContext>
  );
}

/** The window's own insets, for sheets and dialogs that lie over such a bar. */
export function useWindowInsets(): EdgeInsets {
  const insets = useSafeAreaInsets();
  return useContext(WindowInsetsContext) ?? insets;
}

/** The style of a page's column: centred in a wide window, and clear of its insets. */
export function usePageStyle(): ViewStyle {
  const { width } = useLayout();
  const { column } = useSides();
  return useMemo(() => {
    const beside = Math.max(0, (width - PAGE_WIDTH) / 2 - GUTTER);
    const room = (edge: number) => GUTTER + Math.max(0, edge - beside);
    return { ...page, paddingLeft: room(column.left), paddingRight: room(column.right) };
  }, [width, column]);
}
