import { createContext, type PropsWithChildren, useContext } from 'react';
import type { HourMarks } from '@/core/stage/falak/marks';
import type { WorldProviderProps } from '../worlds';
import { type FalakHomeState, useFalakHome } from './use-falak-home';

const FalakContext = createContext<FalakHomeState | null>(null);
/** A context of its own, as the marks change with each frame while the bead glides back. */
const HourMarksContext = createContext<HourMarks | null>(null);

/** Gives the falak's picture and its words what they show. */
export function FalakProvider({ children, ...around }: PropsWithChildren<WorldProviderProps>) {
  const { shown, hourMarks } = useFalakHome(around);
  return (
    <FalakContext value={shown}>
      <HourMarksContext value={hourMarks}>{children}</HourMarksContext>
    </FalakContext>
  );
}

export function useFalak(): FalakHomeState {
  const shown = useContext(FalakContext);
  if (!shown) throw new Error('useFalak outside of FalakProvider');
  return shown;
}

export const useHourMarks = () => useContext(HourMarksContext);
