import { Children, type ReactNode } from 'react';
import { tied } from '@/core/text/tied';

/** The text of a text component, with `tied` spaces. Null if it has other components inside. */
export function plainWords(children: ReactNode): string | null {
  const parts = Children.toArray(children);
  return parts.every((part) => typeof part === 'string' || typeof part === 'number')
    ? tied(parts.join(''))
    : null;
}
