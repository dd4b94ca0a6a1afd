import type { TextKey } from '@/core/text/en';
import { PLACES } from './tabs';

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

/** Whether a screen of this route is what an address opens, maybe with other parameters. */
export function showsAddress(route: string, address: string): boolean {
  const path = address.replace(/[?#].*/, '');
  if (route === '(tabs)') return PLACES.some(({ href }) => href === path);
  const asked = path.split('/').slice(1);
  const parts = route.replace(/\/index$/, '').split('/');
  return parts.length === asked.length && parts.every((part, at) => part === asked[at] || part[0] === '[');
}
