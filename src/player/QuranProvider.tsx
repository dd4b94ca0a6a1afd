import { createContext, type PropsWithChildren, useContext } from 'react';
import { type NextWait, type PendingPlay, type PlayerState, SILENT } from '@/core/player/state';

/** The recitation as every screen sees it. */
export type QuranContextValue = {
  player: PlayerState;
  nextWait: NextWait | null;
  waiting: PendingPlay | null;
};

const QuranContext = createContext<QuranContextValue | null>(null);
const SILENCE: QuranContextValue = { player: SILENT, nextWait: null, waiting: null };

export function QuranProvider({ children }: PropsWithChildren) {
  return <QuranContext value={SILENCE}>{children}</QuranContext>;
}

export function useQuran(): QuranContextValue {
  const quran = useContext(QuranContext);
  if (!quran) throw new Error('useQuran outside QuranProvider');
  return quran;
}
