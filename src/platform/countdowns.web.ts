import type { Countdowns } from './countdowns.types';

/** Browsers have no notices that come by themselves. */
export const countdowns = {
  held: async () => [],
  arm: async () => {},
  cancel: async () => {},
  whenShown: () => {},
  onTap: () => () => {},
} satisfies Countdowns;
