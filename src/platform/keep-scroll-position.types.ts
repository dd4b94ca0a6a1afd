import type { ReactNode } from 'react';

/** Keeps a row of a scroll view in its place on the screen when other rows change, appear or disappear. */
export type KeepScrollPositionProps = { row: number; children: ReactNode };
