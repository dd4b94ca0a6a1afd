import type { ReactNode } from 'react';

/** Rows of a scroller, of which one stays where it is on the screen when others change, come or go. */
export type KeepPlaceProps = { row: number; children: ReactNode };
