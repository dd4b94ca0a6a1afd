import type { KeyboardEvent } from 'react';
import type { ScrollViewProps } from 'react-native';
import type { ByHand } from './by-hand.types';

// Browsers tell of no drag of a list, only of what fingers, wheels and keys do to it.
export const byHand = ((notify) => {
  const release = () => notify(false);
  const push = () => {
    notify(true);
    notify(false);
  };
  return {
    onTouchMove: () => notify(true),
    onTouchEnd: release,
    onTouchCancel: release,
    onWheel: push,
    onKeyDown: ({ key }: KeyboardEvent) => SCROLLS.test(key) && push(),
  } as ScrollViewProps;
}) satisfies ByHand;

const SCROLLS = /^(Arrow|Page|Home|End|Tab)/;
