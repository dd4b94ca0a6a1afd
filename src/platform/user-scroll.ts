import type { UserScrollProps } from './user-scroll.types';

export const userScrollProps = ((notify) => ({
  onScrollBeginDrag: () => notify(true),
  onScrollEndDrag: () => notify(false),
})) satisfies UserScrollProps;
