import { memo, useDeferredValue, useEffect, useLayoutEffect, useMemo } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { Settings } from '@/core/document/document';
import { noteKey } from '@/core/document/reading';
import { type MushafPageView, pageView } from '@/core/quran/page-view';
import { clampPage, pageLabel, spreadPages } from '@/core/quran/pages';
import { ayahMarkRows } from '@/core/quran/signs';
import { PAGE_COUNT, pageOf } from '@/core/quran/units';
import { READER_BAR, VISIT_BANNER } from '@/core/reader/bar';
import { lineSpan } from '@/core/reader/page-line';
import {
  type BarRoom,
  pageBox,
  pageFit,
  pageFrame,
  pageScrolls,
  SPREAD_MIN_HEIGHT,
  scrollingPaper,
} from '@/core/reader/page-room';
import { DOUBLE_TAP_MS, NOT_ZOOMED } from '@/core/reader/page-touch';
import type { Reader } from '@/core/reader/reader';
import type { ReaderState } from '@/core/reader/state';
import type { I18n } from '@/core/text/i18n';
import { adjustableProps } from '@/src/platform/adjustable';
import { DOCK_BOTTOM, DOCK_SLIM_HEIGHT, useDockSpace } from '@/src/player/dock/Panel';
import { quran } from '@/src/player/quran';
import { READING_INK } from '@/src/quran/inks';
import { quranText } from '@/src/quran/text';
import { settings } from '@/src/state/settings';
import { toast } from '@/src/state/toast';
import { useReducedMotion } from '@/src/ui/display';
import { useI18n } from '@/src/ui/i18n';
import { useLayout } from '@/src/ui/layout';
import { MushafPage } from './MushafPage';
import type { PageHandlers } from './marks';
import { Pager } from './Pager';
import { PageScroll } from './PageScroll';
import { usePageMarks } from './use-page-marks';
import { usePageTable } from './use-page-table';

type Props = {
  reader: Reader;
  state: ReaderState;
  tajweed: boolean;
  inPane: boolean;
};

const HEAD_MARGIN = 14;
/** Free space above the head, whose letters fill their line to the top. */
const HEAD_PADDING = 8;
let zoomHinted = false;

/** The Quran page by page, as the mushaf is printed; two pages beside each other where there is room. */
export const PageMode = memo(({ reader, state, tajweed, inPane }: Props) => {
  const i18n = useI18n();
  const { t } = i18n;
  const { width: window, height, kind, wide } = useLayout();
  const insets = useSafeAreaInsets();
  const reducedMotion = useReducedMotion();
  const left = inPane ? 0 : insets.left;
  const width = Math.max(0, window - left - insets.right);
  const fullDock = settings.use(({ quran: { player } }) => player.dock === 'full');
  const fits = wide && height >= SPREAD_MIN_HEIGHT;
  const two = fits && !fullDock;
  const scrolls = !two && pageScrolls({ width, height });
  useLayoutEffect(() => reader.showPages(two, fits, scrolls), [reader, two, fits, scrolls]);
  useEffect(() => () => reader.zoom(false), [reader]);

  const table = usePageTable();
  const shown = useMemo(() => pageViews(tajweed, i18n), [tajweed, i18n]);
  // Redraws the pages beside the shown ones later, when there is time.
  const beside = useDeferredValue(shown);
  const { page, cursor, zoomed } = state;
  const [first] = spreadPages(page, two);
  const span = two ? 2 : 1;
  const tablet = kind === 'tablet';
  const { top, bottom } = insets;
  const dock = useDockSpace();
  const band = { top: top + READER_BAR + (state.visit ? VISIT_BANNER : 0), bottom: height - bottom - dock };
  const covered = { top: band.top + HEAD_PADDING, bottom: height - band.bottom };
  const high = scrolls ? scrollingPaper(width, covered) : null;
  const frame = high ?? { height, ...pageFrame(width, height, two) };
  const free = high ? covered : { top: top + HEAD_MARGIN, bottom };
  const boxOf = useMemo(() => {
    const paper = { width: frame.width, height: frame.height, top: free.top, bottom: free.bottom, tablet };
    const boxes = [false, true].map((opening) => ({
      right: pageBox({ ...paper, opening, half: two ? 'right' : null }),
      left: pageBox({ ...paper, opening, half: two ? 'left' : null }),
    }));
    return (at: number) => boxes[Number(at <= 2)][at % 2 ? 'right' : 'left'];
  }, [frame.width, frame.height, free.top, free.bottom, tablet, two]);

  const { headTop, frameBottom } = boxOf(first);
  const bars = useBarRoom(state, top, height - bottom);
  const fit =
    bars && !high ? pageFit({ top: headTop - HEAD_PADDING, bottom: frameBottom }, bars) : NOT_ZOOMED;
  const rest = useMemo(() => ({ k: fit.k, x: (width * (1 - fit.k)) / 2, y: fit.y }), [fit.k, fit.y, width]);

  const marksOn = usePageMarks(state);
  const plays = quran.use(({ player }) => player.status === 'playing');
  /** The line that a scrolling page keeps in sight. */
  const followed = (at: number) => {
    const printed = table !== 'coming' && table?.pages[at - 1];
    const view = shown(at);
    const { heard, word } = marksOn(at);
    const recited = heard === noteKey(cursor.surah, cursor.ayah);
    const line = printed && view ? lineSpan(printed, view, cursor, recited ? word : 0, boxOf(at)) : null;
    return { line, recited: recited && plays };
  };
  const savedPages = settings.use(({ quran: { bookmarks } }) => bookmarks.flatMap((mark) => mark.page ?? []));
  const ribbons = settings.use(ribbonsOf);
  const handlers = useMemo(() => pageHandlers(reader, i18n), [reader, i18n]);
  const onPinched = () => {
    if (!zoomHinted) toast(t('reader.hint.zoom'));
    zoomHinted = true;
  };

  return (
    <Pressable
      testID="reader.page.paper"
      tabIndex={-1}
      accessible={false} // or Android's screen reader would take the surahs' names for the paper's own
      onPress={() => handlers.tap(null, false)}
      style={[styles.paper, { left }]}
    >
      <Pager
        {...{ first, span, width, height, rest, zoomed, reducedMotion, onPinched }}
        covered={state.sheet !== null}
        onTurn={reader.turnToPage}
        onZoom={reader.zoom}
      >
        {(from, pan) => {
          const leaves = spreadPages(from, two).map((each, at) => {
            const inView = from === first;
            const view = (inView ? shown : beside)(each);
            if (!view || table === 'coming') return null;
            const left = two && at === 0 ? frame.width : frame.left;
            return (
              <View key={each} collapsable={!two} style={[styles.slot, { left, width: frame.width }]}>
                <MushafPage
                  view={view}
                  box={boxOf(each)}
                  table={table}
                  tajweed={tajweed}
                  tablet={tablet}
                  half={two}
                  inView={inView}
                  zoomed={zoomed}
                  saved={savedPages.includes(each)}
                  ribbons={ribbons[each] ?? NONE}
                  marks={marksOn(each)}
                  handlers={handlers}
                />
              </View>
            );
          });
          if (two)
            return (
              // Else Android's screen reader would read line by line across both pages, the left one first.
              <View collapsable={false} style={styles.spread}>
                {leaves}
              </View>
            );
          if (!high) return leaves;
          return (
            <PageScroll
              {...{ height: high.height, pan, band, reducedMotion, ...followed(from) }}
              enabled={!zoomed}
            >
              {leaves}
            </PageScroll>
          );
        }}
      </Pager>
      <View
        testID="reader.page.turner"
        {...adjustableProps({
          label: t('qtab.page.label'),
          text: pageLabel(first, i18n),
          now: first,
          min: 1,
          max: PAGE_COUNT,
          step: span,
          onChange: reader.turnToPage,
        })}
        style={[styles.turner, { left: width / 2 - 30, top: rest.y + rest.k * headTop }]}
      />
    </Pressable>
  );
});

/** The space between the bars, or null while they are hidden. */
function useBarRoom({ barsShown, zoomed, visit }: ReaderState, top: number, bottom: number): BarRoom | null {
  const dock = useDockSpace();
  if (!barsShown || zoomed) return null;
  const barFoot = top + READER_BAR;
  return {
    barFoot,
    visitFoot: visit ? barFoot + VISIT_BANNER : undefined,
    dockTop: bottom - dock,
    slimTop: bottom - DOCK_SLIM_HEIGHT - DOCK_BOTTOM,
  };
}

const NONE: readonly string[] = [];

/** The colours of the user's other readings, by page. */
function ribbonsOf({ quran: { readings, reading } }: Settings): Record<number, string[]> {
  const pages: Record<number, string[]> = {};
  for (const { id, surah, ayah, color } of readings) {
    const page = pageOf(surah, ayah);
    if (id !== reading) pages[page] = [...(pages[page] ?? []), READING_INK[color]];
  }
  return pages;
}

/** Ignores the second tap of a double tap, which zooms the page. */
function pageHandlers(reader: Reader, i18n: I18n): PageHandlers {
  let last = 0;
  return {
    tap: (ayah, onSign) => {
      const now = Date.now();
      const again = now - last < DOUBLE_TAP_MS;
      last = again ? 0 : now;
      if (again || reader.read().zoomed) return;
      const { more } = reader.tap(ayah, onSign);
      if (more && ayah)
        toast(
          ayahMarkRows(ayah.surah, ayah.ayah, i18n)
            .map(({ say }) => say)
            .join(' · '),
        );
    },
    hold: reader.hold,
    say: toast,
  };
}

const KEPT_VIEWS = 24;

/** Builds the views of pages and keeps the latest ones. */
function pageViews(tajweed: boolean, i18n: I18n): (page: number) => MushafPageView | null {
  const made = new Map<number, MushafPageView>();
  return (page) => {
    const known = made.get(page);
    if (known) return known;
    const view = pageView(quranText, clampPage(page), { quran: { tajweed } }, i18n);
    if (view) made.set(page, view);
    const [oldest] = made.keys();
    if (made.size > KEPT_VIEWS) made.delete(oldest);
    return view;
  };
}

const styles = StyleSheet.create({
  // Over the page number. Lets screen readers and keyboards turn the page.
  turner: { position: 'absolute', width: 60, height: 27, pointerEvents: 'none' },
  paper: { position: 'absolute', top: 0, bottom: 0, cursor: 'auto' },
  spread: { ...StyleSheet.absoluteFill, direction: 'rtl' },
  slot: { position: 'absolute', top: 0, bottom: 0, direction: 'ltr' },
});
