import { createContext, useContext } from 'react';
import { paramsFor, type ReaderOrigin, type ReaderPlace } from '@/core/reader/params';
import { openReader } from './openers';

/** The reader that stands beside the surah list on a wide tablet. */
export type ReaderPaneOpener = {
  open: (place: ReaderPlace, play?: boolean, from?: ReaderOrigin) => void;
  /** The surah that it shows, 0 until it has told. */
  surah: number;
};

export const ReaderPaneContext = createContext<ReaderPaneOpener | null>(null);

/** Null where places open in the full reader instead. */
export const useReaderPane = (): ReaderPaneOpener | null => useContext(ReaderPaneContext);

/** Opens a place in the reader beside the caller, or else in the full one. */
export const useOpenPlace = (): ReaderPaneOpener['open'] => useReaderPane()?.open ?? openFull;

const openFull: ReaderPaneOpener['open'] = (...place) => openReader(paramsFor(...place));
