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
import { followOffset, type Span, TOP_AYAH_SHOWN } from '@/core/reader/verse-list';
import { byHand } from '@/src/platform/by-hand';
import { placeOf, type Rows } from './use-rows';

type Sight = {
  /** Covered by the bars above and below. */
  top: number;
  bottom: number;
  cursor: number;
  heard: { ayah: number; word: number };
  /** The eye goes along with what is heard. */
  following: boolean;
  reducedMotion: boolean;
  /** Another value when the text is drawn in another way. */
  text: unknown;
  /** The person's own scrolling came to rest there. */
  onRest: (ayah: number) => void;
};

const FOLLOW_HAND_MS = 2500;
const FOLLOW_MOVE_MS = 450;
const REST_MS = 160;
/** A list that was let go glides on; while the app is busy it tells of it late. */
const GLIDE_MS = 1000;

/** Where the eye is in a list of ayahs, and what moves it: the hand, and what is heard. */
export function useEye(rows: Rows, sight: Sight) {
  const { top, bottom, cursor, heard, following, reducedMotion, text, onRest } = sight;
  const { drawn, beginAt, moved } = rows;
  const frame = useRef<ComponentRef<typeof View>>(null);
  const list = useRef<ScrollView & { getInnerViewRef: () => View | null }>(null);
  const scroll = useRef({ epoch: -1, y: 0, held: false, handAt: 0, ownUntil: 0 }).current;
  const resting = useRef<{ timer: ReturnType<typeof setTimeout>; ayah: number }>(undefined);
  /** `first` stands at the top; `read` is what is followed or chosen, as long as that is in sight. */
  const [eye, setEye] = useState({ first: rows.from, read: rows.from });

  const band = useCallback((): Span => {
    const box = placeOf(frame.current);
    return box ? { top: box.top + top, bottom: box.bottom - bottom } : { top: 0, bottom: 0 };
  }, [top, bottom]);

  /** How far the list is scrolled now: it moves with what comes above, and tells of that late. */
  const offset = useCallback(() => {
    const box = placeOf(frame.current);
    const content = placeOf(list.current?.getInnerViewRef());
    return box && content ? box.top - content.top : scroll.y;
  }, [scroll]);

  const scrollTo = useCallback(
    (y: number, animated: boolean) => {
      Object.assign(scroll, { handAt: 0, ownUntil: Date.now() + FOLLOW_MOVE_MS });
      moved(); // what comes above meanwhile would lead it astray
      list.current?.scrollTo({ y: Math.max(0, y), animated });
    },
    [scroll, moved],
  );

  /** Where the upper edge runs through an ayah that is longer than what is in sight. */
  const inside = useRef<Spot | null>(null);

  const look = () => {
    const open = band();
    const first = firstBelow(open.top, rows, eye.first);
    const isSeen = (ayah: number) => {
      const row = placeOf(drawn.get(ayah));
      return row !== null && row.top > open.top - TOP_AYAH_SHOWN && row.top < open.bottom;
    };
    const read = [following ? heard.ayah : 0, cursor].find(isSeen) ?? first;
    inside.current = read === first ? spotAt(open.top, drawn.get(first)) : null;
    if (first !== eye.first || read !== eye.read) setEye({ first, read });
    return read;
  };
  const lookAgain = useEffectEvent(look);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what changes what is read
  useLayoutEffect(() => void lookAgain(), [rows.epoch, rows.from, cursor, heard.ayah]);

  // The row itself stays where it is when the text changes; within a long one the words move away.
  const backInside = useEffectEvent(() => {
    const content = placeOf(list.current?.getInnerViewRef());
    if (!inside.current || !content) return;
    const { row, part, share } = inside.current;
    const { top: edge, height } = part.getBoundingClientRect();
    const line = height ? edge + share * height : row.getBoundingClientRect().top; // a part that is gone has no height
    scrollTo(line - content.top - top, false);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: all that the look of the text depends on
  useLayoutEffect(() => backInside(), [text]);

  const tellRest = useEffectEvent(onRest);
  /** Ends a scrolling that is under way. */
  const rest = useCallback(() => {
    const ended = resting.current;
    resting.current = undefined;
    clearTimeout(ended?.timer);
    if (ended) tellRest(ended.ayah);
  }, []);
  // Whoever leaves while the list still glides has read on all the same.
  useLayoutEffect(() => rest, [rest]);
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
    const now = Date.now();
    scroll.y = contentOffset.y;
    rows.moved();
    const read = look();
    if (!scroll.held && now - scroll.handAt > GLIDE_MS) return;
    scroll.handAt = now;
    // The last ayahs can't come to the top: whoever is at the end has read them.
    const ended = rows.to === rows.count && scroll.y + layoutMeasurement.height > contentSize.height - 2;
    clearTimeout(resting.current?.timer);
    resting.current = { timer: setTimeout(rest, REST_MS), ayah: ended ? rows.count : read };
  };

  const isInHand = useCallback(() => scroll.held || Date.now() - scroll.handAt < FOLLOW_HAND_MS, [scroll]);
  const onLit = useCallback(
    (lit: Span) => {
      if (Date.now() < scroll.ownUntil || isInHand()) return;
      const to = followOffset(lit, band(), offset());
      if (to !== null) scrollTo(to, !reducedMotion);
    },
    [scroll, band, offset, isInHand, scrollTo, reducedMotion],
  );
  const followAyah = useEffectEvent((ayah: number) => {
    if (isInHand()) return;
    const row = placeOf(drawn.get(ayah));
    if (!row) beginAt(ayah);
    else if (!heard.word) onLit(row);
  });
  useEffect(() => {
    if (following && heard.ayah > 0) followAyah(heard.ayah);
  }, [following, heard.ayah]);

  return {
    ...eye,
    rest,
    /** Told where on the screen that stands what is heard. */
    onLit,
    goTo: (ayah: number) => {
      const row = placeOf(drawn.get(ayah));
      if (row) scrollTo(offset() + row.top - band().top, false);
      else beginAt(ayah);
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

type Spot = { row: Element; part: Element; share: number };

function spotAt(line: number, row: Element | undefined): Spot | null {
  if (!row) return null;
  for (const part of Array.from(row.firstElementChild?.children ?? [])) {
    const { top, bottom, height } = part.getBoundingClientRect();
    if (top < line && bottom > line) return { row, part, share: (line - top) / height };
  }
  return null;
}

/** The first ayah of which enough stands below a line, looked for around the last one. */
function firstBelow(line: number, { drawn, from, to }: Rows, last: number): number {
  const isBelow = (ayah: number) =>
    (placeOf(drawn.get(ayah))?.bottom ?? line + TOP_AYAH_SHOWN + 1) > line + TOP_AYAH_SHOWN;
  let ayah = clamp(last, from, to);
  while (ayah > from && isBelow(ayah - 1)) ayah -= 1;
  while (ayah < to && !isBelow(ayah)) ayah += 1;
  return ayah;
}
