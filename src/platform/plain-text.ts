import { Children, type ReactNode } from 'react';
import { keepWordsTogether } from '@/core/text/keep-words-together';

/** The text of a text component, with `keepWordsTogether` spaces. Null if it has other components inside. */
export function plainTextOf(children: ReactNode): string | null {
  const parts = Children.toArray(children);
  return parts.every((part) => typeof part === 'string' || typeof part === 'number')
    ? keepWordsTogether(parts.join(''))
    : null;
}
