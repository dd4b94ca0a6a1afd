import { type RefObject, useRef } from 'react';
import type { LayoutChangeEvent, ScrollView } from 'react-native';

/** The space between the row and the list's lower edge. */
const BELOW = 10;

type List = RefObject<Pick<ScrollView, 'scrollTo'> | null>;

/** Scrolls a list once to show a row. Pass `onList` the list's layout, and `onRow` the row's lower edge. */
export function useScrollToRow(list: List) {
  const room = useRef({ height: 0, below: 0 });
  const show = (known: Partial<typeof room.current>) => {
    const { height, below } = Object.assign(room.current, known);
    if (height === 0 || below <= height) return;
    list.current?.scrollTo({ y: below - height + BELOW, animated: false });
    room.current.below = 0; // scrolls only once
  };
  return {
    onList: ({ nativeEvent: { layout } }: LayoutChangeEvent) => show({ height: layout.height }),
    onRow: (below: number) => show({ below }),
  };
}
