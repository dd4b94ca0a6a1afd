import type { ByHand } from './by-hand.types';

export const byHand = ((notify) => ({
  onScrollBeginDrag: () => notify(true),
  onScrollEndDrag: () => notify(false),
})) satisfies ByHand;
