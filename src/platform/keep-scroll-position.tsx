import type { KeepScrollPositionProps } from './keep-scroll-position.types';

/** On the phone the list's `maintainVisibleContentPosition` does this. */
export const KeepScrollPosition = ({ children }: KeepScrollPositionProps) => children;
