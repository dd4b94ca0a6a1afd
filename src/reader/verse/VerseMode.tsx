import {
  type ComponentRef,
  type ReactNode,
  useCallback,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  StyleSheet,
  View,
} from 'react-native';
import type { Settings } from '@/core/document/document';
import { noteKey } from '@/core/document/reading';
import { followOffset, SCROLLER_MIN_AYAHS, type Span, TOP_AYAH_SHOWN } from '@/core/reader/verse-list';
import type { SurahView } from '@/core/reader/verse-view';
import type { I18n } from '@/core/text/i18n';
import { KeepPlace } from '@/src/platform/keep-place';
import { Block, type Meaning, type VerseActs } from './Block';
import { FastScroller } from './FastScroller';
import { SurahFoot, SurahHead } from './SurahEnds';

type Props = {
  view: SurahView;
  settings: Settings;
  i18n: I18n;
  /** The list opens anew at `ayah` whenever `n` changes. */
  anchor: { ayah: number; n: number };
  cursor: number;
  /** What is heard of this surah; `word` is its cue, or 0. */
  heard: { ayah: number; word: number; spoken: boolean };
  /** The list keeps what is heard in sight. */
  following: boolean;
  basmalaHeard: boolean;
  /** The texts that a tap on the Arabic opens, while no translation is shown. */
  peek: (ayah: number) => Meaning;
  meaningShown: boolean;
  still: boolean;
  /** Covered by the bars above and below. */
  top: number;
  bottom: number;
  pad: number;
  /** `tap` answers whether the ayah's meaning opens or closes. */
  acts: Omit<VerseActs, 'tap'> & { tap: (ayah: number, asksMeaning: boolean) => boolean };
  /** The user's own scrolling came to rest there. */
  onSettle: (ayah: number) => void;
  onNext: () => void;
};

const FIRST_ROWS = 6;
const STEP = 6;
const STEP_MS = 60;
const QUIET_MS = 220;
const FOLLOW_HAND_MS = 2500;
const FOLLOW_MOVE_MS = 450;
const SETTLE_MS = 160;
const SCROLLER_MS = 1300;

/** A surah verse by verse. It begins at the opened ayah and grows both ways, without moving what is read. */
export function VerseMode(props: Props) {
  const { view, settings, i18n, anchor, cursor, heard, following, still, top, bottom, pad, acts } = props;
  const { surah, ayahs } = view;
  const count = ayahs.length;
  const [{ from, to, epoch }, setRange] = useState(() => rangeAt(anchor.ayah, count, 0));
  const list = useRef<ScrollView>(null);
  const rows = useRef(new Map<number, Element>()).current;
  const scroll = useRef({ y: 0, at: 0, byHand: 0, ownUntil: 0, topAyah: anchor.ayah }).current;
  const [topAyah, setTopAyah] = useState(anchor.ayah);
  const [scrollerOn, setScrollerOn] = useState(true);
  const [peeked, setPeeked] = useState<ReadonlySet<number>>(NONE);

  const openAt = useCallback(
    (ayah: number) => {
      scroll.y = 0;
      scroll.topAyah = ayah;
      setTopAyah(ayah);
      setRange((now) => rangeAt(ayah, count, now.epoch + 1));
    },
    [count, scroll],
  );
  const opened = useRef(anchor.n);
  useLayoutEffect(() => {
    if (opened.current === anchor.n) return;
    opened.current = anchor.n;
    setPeeked(NONE);
    openAt(Math.min(anchor.ayah, count));
  }, [anchor, count, openAt]);

  // Grows in small steps: first below, where one reads on, then above.
  useEffect(() => {
    if (from === 1 && to === count) return;
    const timer = setInterval(() => {
      const below = to < count;
      if (Date.now() - scroll.at < QUIET_MS && !nearEnd(rows.get(below ? to : from), below)) return;
      setRange((now) =>
        below
          ? { ...now, to: Math.min(count, now.to + STEP) }
          : { ...now, from: Math.max(1, now.from - STEP) },
      );
    }, STEP_MS);
    return () => clearInterval(timer);
  }, [from, to, count, rows, scroll]);

  const scrollTo = useCallback(
    (y: number, animated: boolean) => {
      scroll.ownUntil = Date.now() + FOLLOW_MOVE_MS;
      list.current?.scrollTo({ y: Math.max(0, y), animated });
    },
    [scroll],
  );

  const frame = useRef<ComponentRef<typeof View>>(null);
  const band = useCallback((): Span => {
    const box = placeOf(frame.current);
    return box ? { top: box.top + top, bottom: box.bottom - bottom } : { top: 0, bottom: 0 };
  }, [top, bottom]);

  const onLit = useCallback(
    (lit: Span) => {
      const now = Date.now();
      if (now < scroll.ownUntil || now - scroll.byHand < FOLLOW_HAND_MS) return;
      const to = followOffset(lit, band(), scroll.y);
      if (to !== null) scrollTo(to, !still);
    },
    [scroll, band, scrollTo, still],
  );
  const followAyah = useEffectEvent((ayah: number) => {
    if (Date.now() - scroll.byHand < FOLLOW_HAND_MS) return;
    const row = rows.get(ayah)?.getBoundingClientRect();
    if (!row) openAt(ayah);
    else if (!heard.word) onLit(row);
  });
  useEffect(() => {
    if (following && heard.ayah > 0) followAyah(heard.ayah);
  }, [following, heard.ayah]);

  const settle = useRef<ReturnType<typeof setTimeout>>(undefined);
  const hide = useRef<ReturnType<typeof setTimeout>>(undefined);
  const showScroller = useCallback((ms = SCROLLER_MS) => {
    setScrollerOn(true);
    clearTimeout(hide.current);
    hide.current = setTimeout(() => setScrollerOn(false), ms);
  }, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each surah shows that it has one
  useEffect(() => showScroller(), [surah, showScroller]);
  useEffect(
    () => () => {
      clearTimeout(settle.current);
      clearTimeout(hide.current);
    },
    [],
  );
  const settled = useEffectEvent(() => props.onSettle(scroll.topAyah));
  const onScroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    const now = Date.now();
    const moved = Math.abs(nativeEvent.contentOffset.y - scroll.y) > 1;
    scroll.y = nativeEvent.contentOffset.y;
    scroll.at = now;
    const line = band().top;
    const first = topAyahAt(rows, scroll.topAyah, line, from, to);
    if (first !== scroll.topAyah) {
      scroll.topAyah = first;
      setTopAyah(first);
    }
    if (!moved || now < scroll.ownUntil) return;
    scroll.byHand = now;
    showScroller();
    clearTimeout(settle.current);
    settle.current = setTimeout(() => settled(), SETTLE_MS);
  };

  const { meaningShown, peek } = props;
  const tap = useRef(acts.tap);
  tap.current = acts.tap;
  const blockActs = useMemo<VerseActs>(
    () => ({
      ...acts,
      tap: (ayah, asksMeaning) => {
        if (!tap.current(ayah, asksMeaning && !meaningShown)) return;
        setPeeked((now) => {
          const next = new Set(now);
          if (!next.delete(ayah)) next.add(ayah);
          return next;
        });
      },
    }),
    [acts, meaningShown],
  );
  const saved = useMemo(
    () =>
      new Set(
        settings.quran.bookmarks.filter(({ page }) => !page).map((mark) => noteKey(mark.surah, mark.ayah)),
      ),
    [settings.quran.bookmarks],
  );

  return (
    <View ref={frame} style={styles.frame} testID="reader.verses">
      <ScrollView
        key={epoch}
        ref={list}
        testID="reader.verses.list"
        onScroll={onScroll}
        scrollEventThrottle={32}
        showsVerticalScrollIndicator={false}
        maintainVisibleContentPosition={{ minIndexForVisible: 0 }}
        contentContainerStyle={{ paddingTop: top, paddingBottom: bottom, paddingHorizontal: pad }}
      >
        <KeepPlace>
          {from === 1 && <SurahHead key="header" view={view} heard={props.basmalaHeard} />}
          {ayahs.slice(from - 1, to).map((verse) => {
            const { ayah } = verse;
            const isHeard = ayah === heard.ayah;
            return (
              <Row key={ayah} ayah={ayah} rows={rows}>
                <Block
                  view={view}
                  verse={verse}
                  meaning={meaningShown ? verse : peeked.has(ayah) ? peek(ayah) : null}
                  settings={settings}
                  i18n={i18n}
                  acts={blockActs}
                  cursor={ayah === cursor}
                  heard={isHeard}
                  word={isHeard ? heard.word : 0}
                  spoken={isHeard && heard.spoken}
                  saved={saved.has(noteKey(surah, ayah))}
                  noted={Boolean(settings.quran.notes[noteKey(surah, ayah)])}
                  onLit={isHeard && following ? onLit : undefined}
                />
              </Row>
            );
          })}
          {to === count && <SurahFoot key="footer" view={view} i18n={i18n} onNext={props.onNext} />}
        </KeepPlace>
      </ScrollView>
      {count > SCROLLER_MIN_AYAHS && (
        <FastScroller
          surah={surah}
          count={count}
          ayah={topAyah}
          shown={scrollerOn}
          top={top + 12}
          bottom={bottom}
          onAyah={(ayah) => {
            showScroller(60_000);
            const row = rows.get(ayah)?.getBoundingClientRect();
            if (row) scrollTo(scroll.y + row.top - band().top, false);
            else openAt(ayah);
          }}
          onEnd={() => {
            showScroller(900);
            props.onSettle(scroll.topAyah);
          }}
        />
      )}
    </View>
  );
}

const NONE: ReadonlySet<number> = new Set();

const rangeAt = (ayah: number, count: number, epoch: number) => {
  const from = Math.min(Math.max(ayah, 1), count);
  return { from, to: Math.min(count, from + FIRST_ROWS - 1), epoch };
};

type Place = { top: number; bottom: number; height: number };

/** Where something stands on the screen; null before it is drawn. */
const placeOf = (node: unknown): Place | null =>
  (node as Partial<Element> | null)?.getBoundingClientRect?.() ?? null;

/**
 * Whether the next rows are wanted at once: below, when the last one comes near the screen; above only when the first
 * one is in sight, since they would stop a scrolling that is under way.
 */
function nearEnd(row: Element | undefined, below: boolean): boolean {
  const place = placeOf(row);
  if (!place) return true;
  return below ? place.top < 2400 : place.top > 0;
}

/** The first ayah of which enough stands below a line, looked for around the last one. */
function topAyahAt(
  rows: ReadonlyMap<number, Element>,
  last: number,
  line: number,
  from: number,
  to: number,
): number {
  const below = (ayah: number) =>
    (placeOf(rows.get(ayah))?.bottom ?? line + TOP_AYAH_SHOWN + 1) > line + TOP_AYAH_SHOWN;
  let ayah = Math.min(Math.max(last, from), to);
  while (ayah > from && below(ayah - 1)) ayah -= 1;
  while (ayah < to && !below(ayah)) ayah += 1;
  return ayah;
}

type RowProps = { ayah: number; rows: Map<number, Element>; children: ReactNode };

/** Rows out of sight are laid out by their last size alone. */
function Row({ ayah, rows, children }: RowProps) {
  const box = useRef<ComponentRef<typeof View>>(null);
  useLayoutEffect(() => {
    rows.set(ayah, box.current as unknown as Element);
    return () => void rows.delete(ayah);
  }, [ayah, rows]);
  return (
    <View ref={box} collapsable={false} style={styles.row}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { flex: 1 },
  row: { contentVisibility: 'auto', containIntrinsicSize: 'auto 240px' } as object,
});
