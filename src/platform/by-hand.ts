import type { ByHand } from './by-hand.types';

export const byHand = ((tell) => ({
  onScrollBeginDrag: () => tell(true),
  onScrollEndDrag: () => tell(false),
})) satisfies ByHand;
