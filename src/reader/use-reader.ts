import { router, useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useState, useSyncExternalStore } from 'react';
import { Linking } from 'react-native';
import type { ReaderParams } from '@/core/reader/params';
import { Reader, type ReaderState } from '@/core/reader/reader';
import { onForeground } from '@/src/platform/app-state';
import { feel } from '@/src/platform/haptics';
import { steadyTimers } from '@/src/platform/steady-timers';
import { quran } from '@/src/player/quran';
import { settings } from '@/src/state/settings';

/** A reader on the Quran tab, beside the list: `seq` counts how often it was asked for another place. */
export type ReaderPane = {
  seq: number;
  onSurah: (surah: number) => void;
  /** Gives the reader the whole window. */
  onWhole: (params: ReaderParams) => void;
  /** Set by the reader: how another one would open just here. */
  here: { current: (() => ReaderParams) | null };
};

const player = {
  read: () => quran.read().player,
  subscribe: quran.subscribe,
  play: quran.play,
  seekAyah: quran.seekAyah,
};

/** The reader of this screen, kept in step with the screen's life and its route. */
export function useReader(params: ReaderParams, pane?: ReaderPane): [Reader, ReaderState] {
  const [reader] = useState(
    () =>
      new Reader(
        {
          settings,
          player,
          timers: steadyTimers,
          now: Date.now,
          feel: () => void (settings.read().hifz.haptics && feel('tick')),
        },
        params,
        pane !== undefined,
      ),
  );
  const state = useSyncExternalStore(reader.subscribe, reader.read);

  useEffect(() => reader.attach(), [reader]);
  useFocusEffect(
    useCallback(() => {
      reader.focus(true);
      return () => reader.focus(false);
    }, [reader]),
  );
  useEffect(() => onForeground((active) => active || reader.flush()), [reader]);

  const { n, ayah, play, from, mode, visit, keep } = params;
  useEffect(() => {
    if (!pane) reader.routeMoved({ n, ayah, play, from });
  }, [reader, pane, n, ayah, play, from]);
  useEffect(() => {
    if (pane) return;
    const links = Linking.addEventListener('url', ({ url }) =>
      reader.linkOpened(url, { n, ayah, play, from }),
    );
    return () => links.remove();
  }, [reader, pane, n, ayah, play, from]);

  const seq = pane?.seq ?? 0;
  const [seen, setSeen] = useState(seq);
  useEffect(() => {
    if (seen === seq) return;
    setSeen(seq);
    reader.paneMoved({ n, ayah, play, from, mode, visit, keep });
  }, [reader, seq, seen, n, ayah, play, from, mode, visit, keep]);

  const { surah } = state.place;
  const onSurah = pane?.onSurah;
  useEffect(() => {
    if (onSurah) onSurah(surah);
    else {
      const route = reader.routeSurah();
      if (route) router.setParams({ n: route });
    }
  }, [reader, onSurah, surah]);
  if (pane) pane.here.current = reader.handOver;
  return [reader, state];
}
