import { useFocusEffect } from 'expo-router';
import { useCallback, useDeferredValue, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { ScrollView, StyleSheet, type TextInput, View } from 'react-native';
import type { GestureType } from 'react-native-gesture-handler';
import { withQuran } from '@/core/document/document';
import type { QuranSeg } from '@/core/document/terms';
import { startPage } from '@/core/quran-tab/page-side';
import { columnsFor, lineOf, lineTop, numberAt, readLines } from '@/core/quran-tab/read-lines';
import { continueCardView } from '@/core/quran-tab/readings';
import { savedRemoval } from '@/core/quran-tab/removals';
import { surahTabRows } from '@/core/quran-tab/surah-rows';
import { PlanCard } from '@/src/plans/PlanCard';
import { dragClosesKeyboardProps } from '@/src/platform/drag-closes-keyboard';
import { EDGE_FADE } from '@/src/platform/fade-length';
import { fadingEdgeProps } from '@/src/platform/fading-edges';
import { useFontScale } from '@/src/platform/font-scale';
import { PanAwareScroll } from '@/src/platform/pan-aware-scroll';
import { useBarScrim } from '@/src/state/bar-scrim';
import { useOpenAyah, useReaderPane } from '@/src/state/reader-pane';
import { settings } from '@/src/state/settings';
import { toastUndo } from '@/src/state/toast';
import { useView } from '@/src/state/use-view';
import { useI18n } from '@/src/ui/i18n';
import { useLayout } from '@/src/ui/layout';
import { withShade } from '@/src/ui/StatusShade';
import { useOnChange } from '@/src/ui/use-on-change';
import { useSecondTapGuard } from '@/src/ui/use-second-tap-guard';
import { useStableCallbacks } from '@/src/ui/use-stable-callbacks';
import { useTimer } from '@/src/ui/use-timer';
import { ContinueReadingCard } from './ContinueReadingCard';
import { ListToolbar } from './ListToolbar';
import { PageSide } from './PageSide';
import { ReadingsSheet } from './ReadingsSheet';
import { type LineHandlers, ReadLines } from './ReadLines';

type Props = {
  /** Whether this side of the tab shows. */
  active: boolean;
  pan: GestureType;
  pad: { paddingLeft: number; paddingRight: number };
  bottom: number;
};

const NO_JUMP = { to: 0, nearest: Number.NEGATIVE_INFINITY };
/** A tapped chip stays highlighted until the user scrolls this far away from its place. */
const SCROLLED_AWAY = 200;
/** The toolbar gets its ground this early, so that no row of a fast list shows through it. */
const COVERS_BEFORE = 120;
/** Pressing a surah blurs the search. The card above returns only after the press, so that the list doesn't move. */
const PRESS_MS = 250;

/** The side for reading: continues a reading, and finds any surah, juz, page or saved ayah. */
export function ReadSide({ active, pan, pad, bottom }: Props) {
  const i18n = useI18n();
  const layout = useLayout();
  const open = useOpenAyah();
  const pane = useReaderPane();
  const scale = Math.max(1, useFontScale());
  const columns = useMemo(() => columnsFor(layout), [layout]);
  const { rows, cells, juz } = columns;

  const [query, setQuery] = useState('');
  const [focused, setFocused] = useState(false);
  const [page, setPage] = useState(0);
  const [readings, setReadings] = useState(false);
  const deferredQuery = useDeferredValue(query);
  const surahs = useMemo(() => surahTabRows(i18n), [i18n]);
  const { seg, grid, firstPage, saved } = settings.use((now) => ({
    seg: now.quran.seg,
    grid: now.quran.listGrid,
    firstPage: startPage(now),
    saved: now.quran.bookmarks.length,
  }));
  const lines = useView(
    (_, settings, i18n) =>
      readLines(deferredQuery, { settings, i18n, surahs, columns: { rows, cells, juz } }),
    [deferredQuery, surahs, rows, cells, juz],
  );
  const searching = focused || query.trim() !== '';

  const field = useRef<TextInput>(null);
  const blurTimer = useTimer();
  const blurSearch = useCallback(() => field.current?.blur(), []);
  useFocusEffect(useCallback(() => blurSearch, [blurSearch]));
  // Turning to another side, or turning the phone, ends typing.
  useOnChange([active, layout.width], blurSearch);

  const list = useRef<ScrollView>(null);
  const offset = useRef(0);
  const [headHeight, setHeadHeight] = useState(0);
  const [toolbarHeight, setToolbarHeight] = useState(0);
  const [listHeight, setListHeight] = useState(0);
  const [covers, setCovers] = useState(false);
  const listTop = searching ? 0 : headHeight;
  const scrollTo = (y: number, animated = true) => list.current?.scrollTo({ y, animated });

  const [activeNumber, setActiveNumber] = useState(1);
  const topNumber = useRef(0);
  /** Where the tapped chip scrolls to, and how near the list has come: the last surahs can't reach the top. */
  const lastJump = useRef(NO_JUMP);
  const [jumps, setJumps] = useState(0);
  const { follow } = useStableCallbacks({
    follow: () => {
      setCovers(offset.current > headHeight - COVERS_BEFORE);
      topNumber.current = numberAt(lines, (offset.current - listTop) / scale);
      const { to, nearest } = lastJump.current;
      const apart = Math.abs(offset.current - to);
      const stays = apart < nearest + SCROLLED_AWAY;
      lastJump.current = stays ? { to, nearest: Math.min(nearest, apart) } : NO_JUMP;
      if (!stays && topNumber.current > 0) setActiveNumber(topNumber.current);
    },
  });
  const jump = (number: number, animated = true) => {
    const at = lineOf(lines, number);
    if (at < 0) return;
    setActiveNumber(number);
    setJumps((count) => count + 1);
    const to = listTop + lineTop(lines, at) * scale;
    lastJump.current = { to, nearest: Number.POSITIVE_INFINITY };
    scrollTo(to, animated);
  };

  // The surah or juz at the top stays there when a turned tablet has other columns.
  const columnsKey = `${rows} ${cells} ${juz}`;
  const columnsSeen = useRef(columnsKey);
  useLayoutEffect(() => {
    if (columnsSeen.current === columnsKey) return;
    columnsSeen.current = columnsKey;
    if (topNumber.current > 0 && offset.current > listTop && !searching) jump(topNumber.current, false);
  });

  const [segmentTaps, setSegmentTaps] = useState(0);
  const chooseSegment = (next: QuranSeg) => {
    setQuery('');
    setActiveNumber(1);
    setSegmentTaps((taps) => taps + 1);
    settings.update((now) => (now.quran.seg === next ? now : withQuran(now, { seg: next })));
  };
  // Each tap scrolls the toolbar to the top.
  useOnChange([segmentTaps], () => {
    if (segmentTaps > 0) scrollTo(listTop);
  });

  const guard = useSecondTapGuard([searching, segmentTaps, jumps, saved], true);

  const handlers: LineHandlers = useStableCallbacks({
    openSurah: ({ number }) => {
      const reading = continueCardView(settings.read(), i18n);
      open({ surah: number, ayah: reading.started && reading.surah === number ? reading.ayah : 1 });
    },
    open: (place) => open(place),
    openSaved: (place) => open(place, false, 'saved'),
    remove: (row) => {
      const removal = savedRemoval(settings.read(), row);
      if (!removal || !settings.update(removal.apply)) return;
      toastUndo(i18n.t('qtab.saved.removed'), () => settings.update(removal.undo));
    },
  } satisfies LineHandlers);

  const scrim = withShade(useBarScrim({ active }), ({ nativeEvent }) => {
    offset.current = nativeEvent.contentOffset.y;
    follow();
  });
  return (
    <>
      <PanAwareScroll pans={[pan]}>
        <ScrollView
          ref={list}
          testID="quran.read.list"
          {...scrim}
          onLayout={(event) => {
            scrim.onLayout(event);
            setListHeight(event.nativeEvent.layout.height);
          }}
          stickyHeaderIndices={[1]}
          keyboardShouldPersistTaps="handled"
          {...dragClosesKeyboardProps}
          showsVerticalScrollIndicator={false}
          {...fadingEdgeProps('top')}
          contentContainerStyle={{ paddingBottom: bottom }}
        >
          <View
            testID="quran.read.header"
            onLayout={({ nativeEvent }) => searching || setHeadHeight(nativeEvent.layout.height)}
            style={[styles.head, pad, searching && styles.away]}
          >
            <ContinueReadingCard large={layout.kind === 'tablet'} onReadings={() => setReadings(true)} />
            <PlanCard />
          </View>
          <View onLayout={({ nativeEvent }) => setToolbarHeight(nativeEvent.layout.height)}>
            <ListToolbar
              field={field}
              query={query}
              onQuery={setQuery}
              onFocus={() => {
                setFocused(true);
                scrollTo(0, false);
              }}
              onBlur={() => blurTimer.start(PRESS_MS, () => setFocused(false))}
              onSegment={chooseSegment}
              activeNumber={activeNumber}
              onJump={jump}
              pad={pad}
              covers={covers || searching}
            />
          </View>
          <View {...guard} style={[pad, { minHeight: listHeight - toolbarHeight - bottom }]}>
            <ReadLines
              key={`${seg} ${grid}`}
              lines={lines}
              current={pane?.surah ?? 0}
              large={layout.kind === 'tablet'}
              scale={scale}
              columns={columns}
              handlers={handlers}
              page={
                seg === 'page' && (
                  <PageSide page={page || firstPage} onPage={setPage} onOpen={handlers.open} />
                )
              }
            />
          </View>
        </ScrollView>
      </PanAwareScroll>
      <ReadingsSheet open={readings} onClose={() => setReadings(false)} />
    </>
  );
}

const styles = StyleSheet.create({
  head: { gap: 14, paddingTop: EDGE_FADE },
  away: { display: 'none' },
});
