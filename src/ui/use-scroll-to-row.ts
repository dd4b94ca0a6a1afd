import { type RefObject, useRef } from 'react';
import type { LayoutChangeEvent, ScrollView } from 'react-native';

/** The space between the row and the list's lower edge. */
const BELOW = 10;

type List = RefObject<Pick<ScrollView, 'scrollTo'> | null>;

/**
 * Scrolls a list to show a row. Pass `onList` the list's layout, and `onRow` the row's lower edge. Does it for each new
 * layout, or `onlyAtFirst`: a list with fields must stay where the user has it when the keyboard opens.
 */
export function useScrollToRow(list: List, onlyAtFirst = false) {
  const room = useRef({ height: 0, below: 0, wasShown: false });
  const show = (known: Partial<typeof room.current>) => {
    const { height, below, wasShown } = Object.assign(room.current, known);
    if (height === 0 || below === 0 || (wasShown && onlyAtFirst)) return;
    room.current.wasShown = true;
    if (below <= height) return;
    list.current?.scrollTo({ y: below - height + BELOW, animated: false });
    room.current.below = 0; // scrolls only once for each place of the row
  };
  return {
    onList: ({ nativeEvent: { layout } }: LayoutChangeEvent) => show({ height: layout.height }),
    onRow: (below: number) => show({ below }),
  };
}
