import { router, useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useState, useSyncExternalStore } from 'react';
import { Linking } from 'react-native';
import { ReaderNavigator } from '@/core/reader/navigator';
import type { ReaderParams } from '@/core/reader/params';
import type { ReaderPorts } from '@/core/reader/reader';
import type { ReaderState } from '@/core/reader/state';
import { onForeground } from '@/src/platform/app-state';
import { backgroundTimers } from '@/src/platform/background-timers';
import { playHaptic } from '@/src/platform/haptics';
import { hasScreenReader } from '@/src/platform/screen-reader';
import { quran } from '@/src/player/quran';
import { settings } from '@/src/state/settings';
import { useOnChange } from '@/src/ui/use-on-change';

/**
 * Connects a reader to the Quran tab, where it is beside the list. `seq` rises whenever the tab opens another place.
 */
export type ReaderPane = {
  seq: number;
  onSurah: (surah: number) => void;
  /** Gives the reader the whole window. */
  onWhole: (params: ReaderParams) => void;
  /** Set by the reader: returns the params that open another reader at the same place. */
  here: { current: (() => ReaderParams) | null };
};

const player = {
  read: () => quran.read().player,
  subscribe: quran.subscribe,
  play: quran.play,
  seekAyah: quran.seekAyah,
};

const lastJump: ReaderPorts['lastJump'] = { from: null };

/** Creates the reader of this screen and connects it to the route, to links and to the focus of the screen. */
export function useReader(params: ReaderParams, pane?: ReaderPane): [ReaderNavigator, ReaderState] {
  const [navigator] = useState(
    () =>
      new ReaderNavigator(
        {
          settings,
          player,
          timers: backgroundTimers,
          now: Date.now,
          hapticTick: () => void (settings.read().hifz.haptics && playHaptic('tick')),
          keepsBars: hasScreenReader,
          lastJump,
        },
        params,
        pane !== undefined,
      ),
  );
  const { reader } = navigator;
  const state = useSyncExternalStore(reader.subscribe, reader.read);

  useEffect(() => reader.attach(), [reader]);
  useFocusEffect(
    useCallback(() => {
      reader.focus(true);
      return () => reader.focus(false);
    }, [reader]),
  );
  useEffect(() => onForeground(reader.show), [reader]);

  const { n, ayah, play, from, mode, visit, keep } = params;
  useEffect(() => {
    if (!pane) navigator.onRouteChange({ n, ayah, play, from });
  }, [navigator, pane, n, ayah, play, from]);
  useEffect(() => {
    if (pane) return;
    const links = Linking.addEventListener('url', ({ url }) =>
      navigator.onLinkOpen(url, { n, ayah, play, from }),
    );
    return () => links.remove();
  }, [navigator, pane, n, ayah, play, from]);

  const seq = pane?.seq ?? 0;
  const [seen, setSeen] = useState(seq);
  useEffect(() => {
    if (seen === seq) return;
    setSeen(seq);
    navigator.onPaneChange({ n, ayah, play, from, mode, visit, keep });
  }, [navigator, seq, seen, n, ayah, play, from, mode, visit, keep]);

  const { place, visit: isVisit } = state;
  const onSurah = pane?.onSurah;
  useEffect(() => onSurah?.(place.surah), [onSurah, place.surah]);
  useOnChange([navigator, pane, place, isVisit], () => {
    const change = pane ? null : navigator.routeUpdate();
    if (change) router.setParams(change);
  });
  if (pane) pane.here.current = navigator.wholeAsk;
  return [navigator, state];
}
