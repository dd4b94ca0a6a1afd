import { type PropsWithChildren, useEffect, useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { fadingEdgeProps } from '@/src/platform/fading-edges';
import { useOnChange } from '@/src/ui/use-on-change';
import { UnderStageTurn, useWorldScroll } from '../world-frame';

/** How far the month is scrolled when its buttons reach the Moon. */
const MOON_REACHED_AT = 12;

type ScrollingMonthProps = PropsWithChildren<{
  top: number;
  bottom: number;
  sides: { paddingLeft: number; paddingRight: number };
  /** How far to scroll to show the week of today. */
  weekOffset: number;
  /** Tells whether the days are scrolled to where the Moon is. */
  onReachMoon: (isThere: boolean) => void;
  /** Names the month and the size of the stage. When it changes, the week of today is scrolled to again. */
  contentKey: string;
}>;

/** Lets the month scroll on a stage that is too low for it. */
export function ScrollingMonth({
  top,
  bottom,
  sides,
  weekOffset,
  onReachMoon,
  contentKey,
  children,
}: ScrollingMonthProps) {
  const list = useRef<ScrollView>(null);
  const shown = useRef('');
  const { onContentSizeChange, onScroll, ...scroll } = useWorldScroll('calendar', weekOffset);
  const show = () => {
    const now = `${weekOffset} ${contentKey}`;
    if (shown.current !== now) list.current?.scrollTo({ y: weekOffset, animated: false });
    shown.current = now;
  };
  // Once heights are measured, the week of today can move although the whole month keeps its size.
  useOnChange([weekOffset], show);
  useEffect(() => () => onReachMoon(false), [onReachMoon]);
  return (
    <View style={[styles.scroll, { top, bottom }]}>
      <UnderStageTurn>
        <ScrollView
          ref={list}
          testID="home.calendar.scroll"
          bounces={false}
          overScrollMode="never"
          contentOffset={{ x: 0, y: weekOffset }}
          contentContainerStyle={[sides, { paddingTop: 24, paddingBottom: 6 }]}
          {...fadingEdgeProps('top')}
          {...scroll}
          onScroll={(event) => {
            onScroll(event);
            onReachMoon(event.nativeEvent.contentOffset.y > MOON_REACHED_AT);
          }}
          onContentSizeChange={(width, height) => {
            onContentSizeChange(width, height);
            show();
          }}
        >
          {children}
        </ScrollView>
      </UnderStageTurn>
    </View>
  );
}

const styles = StyleSheet.create({ scroll: { position: 'absolute', left: 0, right: 0 } });
