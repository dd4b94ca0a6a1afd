import { createContext, useContext } from 'react';
import { paramsFor, type ReaderOrigin, type ReaderPlace } from '@/core/reader/params';
import { openReader } from './openers';

/** The reader that stands beside the surah list on a wide tablet. */
export type ReaderPaneLink = {
  open: (place: ReaderPlace, play?: boolean, from?: ReaderOrigin) => void;
  /** The surah that it shows, 0 until it has told. */
  surah: number;
};

export const ReaderPaneContext = createContext<ReaderPaneLink | null>(null);

/** Null where places open in the full reader instead. */
export const useReaderPane = (): ReaderPaneLink | null => useContext(ReaderPaneContext);

/** Opens a place in the reader beside the caller, or else in the full one. */
export const useOpenPlace = (): ReaderPaneLink['open'] => useReaderPane()?.open ?? openFull;

const openFull: ReaderPaneLink['open'] = (...place) => openReader(paramsFor(...place));
