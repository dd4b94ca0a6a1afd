import { createContext, type PropsWithChildren, useCallback, useContext } from 'react';
import { I18nManager } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { gettingReady, miniPlayerShows, stackMiniRoom } from '@/core/shell/mini-player';
import { type BAR_MARGIN, barsBeside, bottomRoom, miniOverTabs, rowEdges } from '@/core/shell/tabs';
import { paneList } from '@/src/state/pane-list';
import { useLayout } from '@/src/ui/layout';
import { quran } from './quran';

/** Whether the mini player shows, on a bare tab or elsewhere. */
export function useMiniPlayerVisible(bare = false): boolean {
  return quran.use(({ player, nextWait, waiting }) =>
    miniPlayerShows(player.status, bare, nextWait !== null || gettingReady(player.status, waiting) !== null),
  );
}

const OverStack = createContext(false);

/** Finds out once for all stack screens whether the mini player shows over them. */
export function StackMiniGate({ children }: PropsWithChildren) {
  return <OverStack value={useMiniPlayerVisible()}>{children}</OverStack>;
}

/** Returns how much room a stack route keeps for the mini player at the bottom. */
export function useStackMiniRoom() {
  const shows = useContext(OverStack);
  const { bottom } = useSafeAreaInsets();
  return useCallback((route: string) => stackMiniRoom(shows, route, bottom), [shows, bottom]);
}

export function useRowEdges() {
  const { left, right } = useSafeAreaInsets();
  return rowEdges({ left, right }, I18nManager.isRTL);
}

export function useBarsBeside(): boolean {
  const { compact, width } = useLayout();
  return barsBeside(compact, width, useRowEdges());
}

/** The room that a screen keeps free below its scrolled content, above the bottom inset. */
export function useBottomSpace(
  bare = false,
  kind: keyof typeof BAR_MARGIN = 'list',
  list?: number | null,
): number {
  const shown = paneList.use();
  const beside = useBarsBeside();
  return bottomRoom(
    miniOverTabs(useMiniPlayerVisible(bare), list === undefined ? shown : list),
    kind,
    beside,
  );
}
