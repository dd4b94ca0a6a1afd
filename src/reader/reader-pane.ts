import { createContext, useContext } from 'react';
import type { ReaderOrigin } from '@/core/reader/params';

/** The reader that stands beside the surah list on a wide tablet. */
export type ReaderPaneLink = {
  open: (
    place: { surah: number; ayah: number; mode?: 'page' | 'verse' },
    play?: boolean,
    from?: ReaderOrigin,
  ) => void;
  /** The surah that it shows, 0 until it has told. */
  surah: number;
};

export const ReaderPaneContext = createContext<ReaderPaneLink | null>(null);

/** Null where places open in the full reader instead. */
export const useReaderPane = (): ReaderPaneLink | null => useContext(ReaderPaneContext);
