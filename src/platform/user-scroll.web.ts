import type { KeyboardEvent } from 'react';
import type { ScrollViewProps } from 'react-native';
import type { UserScrollProps } from './user-scroll.types';

// Browsers have no event for dragging a list, only for touches, wheels and keys.
export const userScrollProps = ((notify) => {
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
}) satisfies UserScrollProps;

const SCROLLS = /^(Arrow|Page|Home|End|Tab)/;
