import { createContext, type ReactNode, useContext, useEffect, useMemo, useRef } from 'react';
import { Keyboard, StyleSheet } from 'react-native';
import type { GestureType } from 'react-native-gesture-handler';
import Animated, { type SharedValue, useAnimatedScrollHandler } from 'react-native-reanimated';
import { FADE } from '@/src/platform/fade-length';
import { fadingEdges } from '@/src/platform/fading-edges';
import { UnderPans } from '@/src/platform/under-pans';

type Hold = {
  /** While on, the end of the body stays in view: for a field there that is being typed into. */
  holdEnd: (on: boolean) => void;
};

const HoldContext = createContext<Hold | null>(null);

/** The scrolling body of the sheet around the caller, or null where there is none. */
export const useSheetBody = () => useContext(HoldContext);

type Props = {
  pan: GestureType;
  /** Told how far the body is scrolled. */
  offset: SharedValue<number>;
  page?: string;
  /** Kept free at the end, where nothing stands under the body; null where something does. */
  below: number | null;
  children: ReactNode;
};

/** Scrolls, but for a pull at its top, which is the sheet's. */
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
  // biome-ignore lint/correctness/useExhaustiveDependencies: another body may have left its own
  useEffect(() => {
    offset.value = 0;
    list.current?.scrollTo({ y: 0, animated: false });
  }, [offset, page]);
  useEffect(() => {
    const shown = Keyboard.addListener('keyboardDidShow', keepEnd);
    return () => shown.remove();
  }, [keepEnd]);
  const onScroll = useAnimatedScrollHandler(({ contentOffset }) => {
    offset.value = contentOffset.y;
  });
  return (
    <UnderPans pans={[pan]} gives="top">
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
        {...fadingEdges(below === null ? 'both' : 'top', styles.body)}
        contentContainerStyle={{ paddingTop: FADE, paddingBottom: below ?? FADE }}
      >
        <HoldContext value={holdEnd}>{children}</HoldContext>
      </Animated.ScrollView>
    </UnderPans>
  );
}

const styles = StyleSheet.create({ body: { flexShrink: 1, flexGrow: 0 } });
