import type { Countdowns } from './countdowns.types';

/** Browsers can't plan notices. */
export const countdowns = {
  held: async () => [],
  arm: async () => {},
  cancel: async () => {},
  whenShown: () => {},
  onTap: () => () => {},
} satisfies Countdowns;
