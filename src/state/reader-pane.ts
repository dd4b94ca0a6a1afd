import { createContext, useContext } from 'react';
import { paramsFor, type ReaderOrigin, type ReaderPlace } from '@/core/reader/params';
import { openReader } from './openers';

/** The reader beside the surah list on a wide tablet. */
export type ReaderPaneOpener = {
  open: (place: ReaderPlace, play?: boolean, from?: ReaderOrigin) => void;
  /** The surah that it shows, 0 until it is known. */
  surah: number;
};

export const ReaderPaneContext = createContext<ReaderPaneOpener | null>(null);

/** Null if the reader opens as a screen of its own. */
export const useReaderPane = (): ReaderPaneOpener | null => useContext(ReaderPaneContext);

/** Opens an ayah in the reader beside the list, else in the full-screen reader. */
export const useOpenAyah = (): ReaderPaneOpener['open'] => useReaderPane()?.open ?? openFull;

const openFull: ReaderPaneOpener['open'] = (...place) => openReader(paramsFor(...place));
