import { Children, type ReactNode } from 'react';
import { tied } from '@/core/text/tied';

/** What a text component was given, tied; null where other components stand between the words. */
export function plainWords(children: ReactNode): string | null {
  const parts = Children.toArray(children);
  return parts.every((part) => typeof part === 'string' || typeof part === 'number')
    ? tied(parts.join(''))
    : null;
}
