import {
  type ComponentRef,
  useCallback,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import type { NativeScrollEvent, NativeSyntheticEvent, ScrollView, View } from 'react-native';
import { clamp } from '@/core/numbers';
import { FOLLOW_HAND_MS, followOffset, TOP_AYAH_SHOWN, type VerticalSpan } from '@/core/reader/verse-list';
import { byHand } from '@/src/platform/by-hand';
import { type Rows, screenRect } from './use-rows';

type ListState = {
  /** Covered by the bars above and below. */
  top: number;
  bottom: number;
  cursor: number;
  heard: { ayah: number; word: number };
  /** The eye goes along with what is heard. */
  following: boolean;
  reducedMotion: boolean;
  /** Changes whenever the text is drawn differently. */
  text: unknown;
  /** Of the window: a phone that is turned breaks the lines anew. */
  width: number;
  /** The person's own scrolling came to rest there. */
  onRest: (ayah: number) => void;
};

const FOLLOW_MOVE_MS = 450;
const REST_MS = 160;
/** A list that was let go glides on; while the app is busy it tells of it late. */
const GLIDE_MS = 1000;

/** Where the eye is in a list of ayahs, and what moves it: the hand, and what is heard. */
export function useReadingPosition(rows: Rows, state: ListState) {
  const { top, bottom, cursor, heard, following, reducedMotion, text, width, onRest } = state;
  const { elements, restartAt, noteScroll } = rows;
  const frame = useRef<ComponentRef<typeof View>>(null);
  const list = useRef<ScrollView & { getInnerViewRef: () => View | null }>(null);
  const scroll = useRef({ epoch: -1, y: 0, width: 0, held: false, handAt: 0, ownUntil: 0 }).current;
  const resting = useRef<{ timer: ReturnType<typeof setTimeout>; ayah: number }>(undefined);
  /** `first` is the ayah at the top. `read` is the heard or the chosen ayah while it is on the screen, else `first`. */
  const [position, setPosition] = useState({ first: rows.from, read: rows.from });

  const band = useCallback((): VerticalSpan => {
    const box = screenRect(frame.current);
    return box ? { top: box.top + top, bottom: box.bottom - bottom } : { top: 0, bottom: 0 };
  }, [top, bottom]);

  /** How far the list is scrolled now: it moves with what comes above, and tells of that late. */
  const offset = useCallback(() => {
    const box = screenRect(frame.current);
    const content = screenRect(list.current?.getInnerViewRef());
    return box && content ? box.top - content.top : scroll.y;
  }, [scroll]);

  const scrollTo = useCallback(
    (y: number, animated: boolean) => {
      Object.assign(scroll, { handAt: 0, ownUntil: Date.now() + FOLLOW_MOVE_MS });
      noteScroll(); // what comes above meanwhile would lead it astray
      list.current?.scrollTo({ y: Math.max(0, y), animated });
    },
    [scroll, noteScroll],
  );

  /** Where in the ayah `read` the top of the visible part lies. */
  const spot = useRef<Spot | null>(null);

  const updatePosition = () => {
    const open = band();
    const first = firstBelow(open.top, rows, position.first);
    const isSeen = (ayah: number) => {
      const row = screenRect(elements.get(ayah));
      return row !== null && row.top > open.top - TOP_AYAH_SHOWN && row.top < open.bottom;
    };
    const read = [following ? heard.ayah : 0, cursor].find(isSeen) ?? first;
    spot.current = spotAt(open, read, elements.get(read));
    if (first !== position.first || read !== position.read) setPosition({ first, read });
    return read;
  };

  const backToSpot = () => {
    const content = screenRect(list.current?.getInnerViewRef());
    const line = spot.current && lineOf(spot.current, band(), elements.get(spot.current.ayah));
    if (line === null || !content) return;
    const y = line - content.top - top;
    if (Math.abs(y - offset()) > 1) scrollTo(y, false);
  };
  const refit = (to = screenRect(frame.current)?.width ?? 0) => {
    scroll.width = to;
    backToSpot();
  };
  const textMoved = useEffectEvent(() => refit());
  // biome-ignore lint/correctness/useExhaustiveDependencies: all that moves the words within what is read
  useLayoutEffect(() => textMoved(), [text, width]);
  const lookAgain = useEffectEvent(updatePosition);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what changes what is read
  useLayoutEffect(() => void lookAgain(), [rows.epoch, rows.from, cursor, heard.ayah, band]);

  const tellRest = useEffectEvent(onRest);
  /** Ends a scrolling that is under way. */
  const endScroll = useCallback(() => {
    const ended = resting.current;
    resting.current = undefined;
    clearTimeout(ended?.timer);
    if (ended) tellRest(ended.ayah);
    return ended !== undefined;
  }, []);
  // Leaving the reader while the list still glides keeps what was scrolled.
  useLayoutEffect(() => () => void endScroll(), [endScroll]);
  /** Where the user has scrolled while the list followed the recitation. It counts once that has stopped. */
  const tellScrolled = useEffectEvent(() => {
    if (following && scroll.handAt && frame.current) onRest(updatePosition());
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: each beginning is a new list, where nothing of the old one counts
  useLayoutEffect(() => {
    Object.assign(scroll, { epoch: rows.epoch, y: 0, held: false, handAt: 0 });
    return () => {
      scroll.epoch = -1;
      clearTimeout(resting.current?.timer);
      resting.current = undefined;
    };
  }, [rows.epoch]);

  const onScroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    if (rows.epoch !== scroll.epoch) return; // the browser tells late of a list that is gone
    const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
    // The browser moves a list whose lines break anew. Nobody has scrolled it.
    if (Math.abs(layoutMeasurement.width - scroll.width) > 2) return refit(layoutMeasurement.width);
    const now = Date.now();
    scroll.y = contentOffset.y;
    rows.noteScroll();
    const read = updatePosition();
    if (!scroll.held && now - scroll.handAt > GLIDE_MS) return;
    scroll.handAt = now;
    // The last ayahs can't come to the top: whoever is at the end has read them.
    const ended = rows.to === rows.count && scroll.y + layoutMeasurement.height > contentSize.height - 2;
    clearTimeout(resting.current?.timer);
    resting.current = { timer: setTimeout(endScroll, REST_MS), ayah: ended ? rows.count : read };
  };

  const isInHand = useCallback(() => scroll.held || Date.now() - scroll.handAt < FOLLOW_HAND_MS, [scroll]);
  const onLit = useCallback(
    (lit: VerticalSpan) => {
      if (Date.now() < scroll.ownUntil || isInHand()) return;
      const to = followOffset(lit, band(), offset());
      if (to !== null) scrollTo(to, !reducedMotion);
    },
    [scroll, band, offset, isInHand, scrollTo, reducedMotion],
  );
  const followAyah = useEffectEvent((ayah: number) => {
    if (isInHand()) return;
    const row = screenRect(elements.get(ayah));
    if (!row) restartAt(ayah);
    else if (!heard.word) onLit(row);
  });
  useEffect(() => {
    if (following && heard.ayah > 0) followAyah(heard.ayah);
  }, [following, heard.ayah]);

  return {
    ...position,
    /** Tells where the list stands, also while it still glides. */
    reportPosition: useCallback(() => {
      if (!endScroll()) tellScrolled();
    }, [endScroll]),
    /** Told where on the screen that stands what is heard. */
    onLit,
    goTo: (ayah: number) => {
      const row = screenRect(elements.get(ayah));
      if (row) scrollTo(offset() + row.top - band().top, false);
      else restartAt(ayah);
    },
    frame,
    list: {
      ref: list,
      onScroll,
      ...byHand((holds) => {
        if (holds || scroll.held) scroll.handAt = Date.now();
        scroll.held = holds;
      }),
    },
  };
}

/**
 * Where a line lies in an ayah: at a `share` of one of its parts, or above it, by a share of the band that is read in.
 */
type Spot = { ayah: number; part: Element; share: number; above: number };

function spotAt({ top: line, bottom }: VerticalSpan, ayah: number, row: Element | undefined): Spot | null {
  const parts = Array.from(row?.firstElementChild?.children ?? []);
  const crossed = parts.find((each) => each.getBoundingClientRect().bottom > line) ?? parts.at(-1);
  if (!row || !crossed) return null;
  const part = crossed === parts[0] && crossed.getBoundingClientRect().top > line ? row : crossed;
  const { top, height } = part.getBoundingClientRect();
  const share = Math.max(0, (line - top) / height);
  return { ayah, part, share, above: Math.max(0, top - line) / Math.max(1, bottom - line) };
}

/** Where that line lies now. A part that is gone has no height: the ayah's beginning then stands for it. */
function lineOf({ part, share, above }: Spot, band: VerticalSpan, row: Element | undefined): number | null {
  const { top, height } = part.getBoundingClientRect();
  const edge = height ? top + share * height : screenRect(row)?.top;
  return edge === undefined ? null : edge - above * Math.max(1, band.bottom - band.top);
}

/** The first ayah of which enough stands below a line, looked for around the last one. */
function firstBelow(line: number, { elements, from, to }: Rows, last: number): number {
  const isBelow = (ayah: number) =>
    (screenRect(elements.get(ayah))?.bottom ?? line + TOP_AYAH_SHOWN + 1) > line + TOP_AYAH_SHOWN;
  let ayah = clamp(last, from, to);
  while (ayah > from && isBelow(ayah - 1)) ayah -= 1;
  while (ayah < to && !isBelow(ayah)) ayah += 1;
  return ayah;
}
