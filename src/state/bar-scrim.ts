import { useFocusEffect } from 'expo-router';
import { useCallback, useRef } from 'react';
import type { LayoutChangeEvent, NativeScrollEvent, NativeSyntheticEvent } from 'react-native';
import { barSolid, contentUnderBar, type ScrollMetrics } from '@/core/shell/bar-scrim';
import { createSharedState } from './shared-state';

/** For each focused list: whether its content lies under the bars. */
const lists = new Map<object, boolean>();
const solid = createSharedState(false);
const settle = () => solid.set(barSolid(lists.values()));

/** Whether the bars are drawn solid, because content lies under them. */
export const useBarSolid = () => solid.use();

/** Props for a screen's list, so that the bars turn solid while its content lies under them. */
export function useBarScrim({ active = true } = {}) {
  const list = useRef({
    key: {},
    watched: false,
    metrics: { offsetY: 0, viewportHeight: 0, contentHeight: 0 },
  }).current;

  const measure = useCallback(
    (news: Partial<ScrollMetrics>) => {
      Object.assign(list.metrics, news);
      if (!list.watched) return;
      const under = contentUnderBar(list.metrics);
      if (lists.get(list.key) === under) return;
      lists.set(list.key, under);
      settle();
    },
    [list],
  );

  // Not `useIsFocused`, which would re-render a long list whenever another screen covers it.
  useFocusEffect(
    useCallback(() => {
      if (!active) return;
      list.watched = true;
      measure({});
      return () => {
        list.watched = false;
        lists.delete(list.key);
        settle();
      };
    }, [active, list, measure]),
  );

  const onScroll = useCallback(
    ({ nativeEvent: event }: NativeSyntheticEvent<NativeScrollEvent>) =>
      measure({
        offsetY: event.contentOffset.y,
        ...(event.layoutMeasurement && { viewportHeight: event.layoutMeasurement.height }),
        ...(event.contentSize && { contentHeight: event.contentSize.height }),
      }),
    [measure],
  );
  const onLayout = useCallback(
    (event: LayoutChangeEvent) => measure({ viewportHeight: event.nativeEvent.layout.height }),
    [measure],
  );
  const onContentSizeChange = useCallback(
    (_: number, height: number) => measure({ contentHeight: height }),
    [measure],
  );
  return { scrollEventThrottle: 16, onScroll, onLayout, onContentSizeChange };
}
