import { createContext, type ReactNode, useContext, useEffect, useMemo, useRef } from 'react';
import { Keyboard, StyleSheet } from 'react-native';
import type { GestureType } from 'react-native-gesture-handler';
import Animated, { type SharedValue, useAnimatedScrollHandler } from 'react-native-reanimated';
import { EDGE_FADE } from '@/src/platform/fade-length';
import { fadingEdgeProps } from '@/src/platform/fading-edges';
import { PanAwareScroll } from '@/src/platform/pan-aware-scroll';
import { SWITCH_REACH } from './controls/Switch';
import { useOnChange } from './use-on-change';

type Hold = {
  /** Keeps the end of the body in view, while the user types into a field there. */
  holdEnd: (on: boolean) => void;
};

const HoldContext = createContext<Hold | null>(null);

/** The sheet's scrolling body, or null outside of one. */
export const useSheetBody = () => useContext(HoldContext);

type Props = {
  pan: GestureType;
  /** Set to the scroll position. */
  offset: SharedValue<number>;
  page?: string;
  /** Padding at the end, or null if the sheet has a footer. */
  below: number | null;
  children: ReactNode;
};

/** The scrolling content of a sheet. Dragging down at its top moves the sheet instead. */
export function SheetBody({ pan, offset, page, below, children }: Props) {
  const list = useRef<Animated.ScrollView>(null);
  const held = useRef(false);
  const { holdEnd, keepEnd } = useMemo(() => {
    const keepEnd = () => {
      if (held.current) list.current?.scrollToEnd({ animated: true });
    };
    const holdEnd = (on: boolean) => {
      held.current = on;
      keepEnd();
    };
    return { holdEnd: { holdEnd }, keepEnd };
  }, []);
  useOnChange([page], () => {
    offset.value = 0;
    list.current?.scrollTo({ y: 0, animated: false });
  });
  useEffect(() => {
    const shown = Keyboard.addListener('keyboardDidShow', keepEnd);
    return () => shown.remove();
  }, [keepEnd]);
  const onScroll = useAnimatedScrollHandler(({ contentOffset }) => {
    offset.value = contentOffset.y;
  });
  return (
    <PanAwareScroll pans={[pan]} dragsPastEnd="top">
      <Animated.ScrollView
        ref={list}
        testID="sheet.scroll"
        onScroll={onScroll}
        onLayout={keepEnd}
        onContentSizeChange={keepEnd}
        bounces={false}
        overScrollMode="never"
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        {...fadingEdgeProps(below === null ? 'both' : 'top', styles.body)}
        contentContainerStyle={{
          paddingTop: EDGE_FADE,
          paddingBottom: below ?? EDGE_FADE,
          paddingHorizontal: SWITCH_REACH,
        }}
      >
        <HoldContext value={holdEnd}>{children}</HoldContext>
      </Animated.ScrollView>
    </PanAwareScroll>
  );
}

const styles = StyleSheet.create({
  // Holds switches at the edge with their reach, or focus would push the whole body aside.
  body: { flexShrink: 1, flexGrow: 0, marginHorizontal: -SWITCH_REACH },
});
