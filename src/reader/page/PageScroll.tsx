import { type ReactNode, useEffect, useRef } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import type { GestureType } from 'react-native-gesture-handler';
import { FOLLOW_HAND_MS, followOffset, type VerticalSpan } from '@/core/reader/verse-list';
import { PanAwareScroll } from '@/src/platform/pan-aware-scroll';
import { userScrollProps } from '@/src/platform/user-scroll';

type Props = {
  /** The height of the paper. */
  height: number;
  /** The gesture that turns the pages. */
  pan: GestureType;
  /** The part of the window between the bars. */
  band: VerticalSpan;
  /** The playing or chosen line, from the top of the page. */
  line: VerticalSpan | null;
  /** The line follows the recitation. The page then stays where it is right after the user has scrolled it. */
  recited: boolean;
  /** False while the page is zoomed: the pager then moves it. */
  enabled: boolean;
  reducedMotion: boolean;
  children: ReactNode;
};

/** A page that is higher than the window. Keeps the playing or chosen line in sight. */
export function PageScroll(props: Props) {
  const { height, pan, band, line, recited, enabled, reducedMotion, children } = props;
  const list = useRef<ScrollView>(null);
  const scroll = useRef({ y: 0, held: false, handAt: 0, placed: false }).current;
  const { top: from, bottom: to } = band;
  const { top = 0, bottom = 0 } = line ?? {};
  useEffect(() => {
    const animated = scroll.placed && !reducedMotion;
    scroll.placed = true;
    if (recited && (scroll.held || Date.now() - scroll.handAt < FOLLOW_HAND_MS)) return;
    const seen = { top: top - scroll.y, bottom: bottom - scroll.y };
    if (seen.top >= from && seen.bottom <= to) return;
    const y = followOffset(seen, { top: from, bottom: to }, scroll.y);
    if (y !== null) list.current?.scrollTo({ y, animated });
  }, [scroll, top, bottom, from, to, recited, reducedMotion]);
  return (
    <PanAwareScroll pans={[pan]}>
      <ScrollView
        ref={list}
        testID="reader.page.scroll"
        scrollEnabled={enabled}
        scrollEventThrottle={32}
        showsVerticalScrollIndicator={false}
        onScroll={({ nativeEvent }) => {
          scroll.y = nativeEvent.contentOffset.y;
        }}
        {...userScrollProps((holds) => {
          scroll.held = holds;
          scroll.handAt = Date.now();
        })}
        style={StyleSheet.absoluteFill}
        contentContainerStyle={{ height }}
      >
        {children}
      </ScrollView>
    </PanAwareScroll>
  );
}
