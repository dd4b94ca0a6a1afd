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
import { userScrollProps } from '@/src/platform/user-scroll';
import { type Rows, screenRect } from './use-rows';

type ListState = {
  /** Covered by the bars above and below. */
  top: number;
  bottom: number;
  cursor: number;
  heard: { ayah: number; word: number };
  /** The list follows the recitation. */
  following: boolean;
  reducedMotion: boolean;
  /** Changes whenever the text is drawn differently. */
  text: unknown;
  /** The width of the window. Turning the phone breaks the lines differently. */
  width: number;
  /** Called when a scroll by the user ends. */
  onRest: (ayah: number) => void;
};

const FOLLOW_MOVE_MS = 450;
const REST_MS = 160;
/** After the finger is lifted, the list glides on for up to this long. A busy app gets those scroll events late. */
const GLIDE_MS = 1000;

/** Knows which ayah the user is reading in the list, and scrolls it: to follow the recitation, or to any ayah. */
export function useReadingPosition(rows: Rows, state: ListState) {
  const { top, bottom, cursor, heard, following, reducedMotion, text, width, onRest } = state;
  const { elements, restartAt, noteScroll } = rows;
  const frame = useRef<ComponentRef<typeof View>>(null);
  const list = useRef<ScrollView & { getInnerViewRef: () => View | null }>(null);
  const scroll = useRef({ epoch: -1, y: 0, width: 0, held: false, handAt: 0, ownUntil: 0 }).current;
  const resting = useRef<{ timer: ReturnType<typeof setTimeout>; ayah: number }>(undefined);
  /** `first` is the ayah at the top. `read` is the playing or the chosen ayah if it is on the screen, else `first`. */
  const [position, setPosition] = useState({ first: rows.from, read: rows.from });

  const band = useCallback((): VerticalSpan => {
    const box = screenRect(frame.current);
    return box ? { top: box.top + top, bottom: box.bottom - bottom } : { top: 0, bottom: 0 };
  }, [top, bottom]);

  /** The current scroll offset. It is measured, since scroll events come late after rows were added above. */
  const offset = useCallback(() => {
    const box = screenRect(frame.current);
    const content = screenRect(list.current?.getInnerViewRef());
    return box && content ? box.top - content.top : scroll.y;
  }, [scroll]);

  const scrollTo = useCallback(
    (y: number, animated: boolean) => {
      Object.assign(scroll, { handAt: 0, ownUntil: Date.now() + FOLLOW_MOVE_MS });
      noteScroll(); // rows added above meanwhile would shift the target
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
  const refit = () => {
    scroll.width = screenRect(frame.current)?.width ?? 0;
    backToSpot();
  };
  /**
   * Returns true if the phone was turned since the spot was measured. A scroll by the browser or ayahs added above can
   * come before the window reports its new width; measuring the spot again would lose it.
   */
  const refitIfTurned = () => {
    const turned = Math.abs((screenRect(frame.current)?.width ?? 0) - scroll.width) > 2;
    if (turned) refit();
    return turned;
  };
  const textMoved = useEffectEvent(refit);
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when the lines break differently
  useLayoutEffect(() => textMoved(), [text, width]);
  const lookAgain = useEffectEvent(() => refitIfTurned() || updatePosition());
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when another ayah may be the one that is read
  useLayoutEffect(() => void lookAgain(), [rows.epoch, rows.from, cursor, heard.ayah, band]);

  const tellRest = useEffectEvent(onRest);
  /** Ends a running scroll. False if there was none. */
  const endScroll = useCallback(() => {
    const ended = resting.current;
    resting.current = undefined;
    clearTimeout(ended?.timer);
    if (ended) tellRest(ended.ayah);
    return ended !== undefined;
  }, []);
  // Counts a scroll that still glides when the user leaves the reader.
  useLayoutEffect(() => () => void endScroll(), [endScroll]);
  /** Reports where the user scrolled to while the list followed the recitation. Called once that has stopped. */
  const tellScrolled = useEffectEvent(() => {
    if (following && scroll.handAt && frame.current) onRest(updatePosition());
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs when the list starts again
  useLayoutEffect(() => {
    Object.assign(scroll, { epoch: rows.epoch, y: 0, held: false, handAt: 0 });
    return () => {
      scroll.epoch = -1;
      clearTimeout(resting.current?.timer);
      resting.current = undefined;
    };
  }, [rows.epoch]);

  const onScroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    if (rows.epoch !== scroll.epoch) return; // a late event of the list before
    const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
    if (refitIfTurned()) return; // the browser has scrolled, not the user
    const now = Date.now();
    scroll.y = contentOffset.y;
    rows.noteScroll();
    const read = updatePosition();
    if (!scroll.held && now - scroll.handAt > GLIDE_MS) return;
    scroll.handAt = now;
    // The last ayahs can't reach the top: at the end of the list they count as read.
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
    /** Reports the reading position, even while the list still glides. */
    reportPosition: useCallback(() => {
      if (!endScroll()) tellScrolled();
    }, [endScroll]),
    /** Scrolls to the line or translation that is playing, given by its screen position. */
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
      ...userScrollProps((holds) => {
        if (holds || scroll.held) scroll.handAt = Date.now();
        scroll.held = holds;
      }),
    },
  };
}

/**
 * Where a line is in an ayah: at a `share` of the height of one of its parts, or `above` it, as a share of the visible
 * height.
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

/** Where that line is now. A part that is gone has no height: the start of the ayah is used then. */
function lineOf({ part, share, above }: Spot, band: VerticalSpan, row: Element | undefined): number | null {
  const { top, height } = part.getBoundingClientRect();
  const edge = height ? top + share * height : screenRect(row)?.top;
  return edge === undefined ? null : edge - above * Math.max(1, band.bottom - band.top);
}

/** The first ayah that is visible below a line. Searches from the last one found. */
function firstBelow(line: number, { elements, from, to }: Rows, last: number): number {
  const isBelow = (ayah: number) =>
    (screenRect(elements.get(ayah))?.bottom ?? line + TOP_AYAH_SHOWN + 1) > line + TOP_AYAH_SHOWN;
  let ayah = clamp(last, from, to);
  while (ayah > from && isBelow(ayah - 1)) ayah -= 1;
  while (ayah < to && !isBelow(ayah)) ayah += 1;
  return ayah;
}
