import type { TextKey } from '@/core/text/en';

/** How a route is shown: with its title in a header, or without one. */
export type StackRoute = {
  route: string;
  title?: TextKey;
  /** For a screen whose address names what it shows. */
  titleOf?: (params: Record<string, unknown>) => string;
  headerless?: true;
  over?: 'fullScreenModal' | 'transparentModal';
  noBackSwipe?: true;
};
