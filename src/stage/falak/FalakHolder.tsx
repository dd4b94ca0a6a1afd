import { createContext, type PropsWithChildren, useContext } from 'react';
import type { HourMarks } from '@/core/stage/falak/marks';
import type { AroundProps } from '../worlds';
import { type FalakHomeState, useFalakHome } from './use-falak-home';

const Shown = createContext<FalakHomeState | null>(null);
/** Apart, as it changes with each frame while the bead glides back. */
const Moving = createContext<HourMarks | null>(null);

/** What the falak shows, for its picture and its words. */
export function FalakHolder({ children, ...around }: PropsWithChildren<AroundProps>) {
  const { shown, moving } = useFalakHome(around);
  return (
    <Shown value={shown}>
      <Moving value={moving}>{children}</Moving>
    </Shown>
  );
}

export function useShown(): FalakHomeState {
  const shown = useContext(Shown);
  if (!shown) throw new Error('A part of the falak outside of its holder');
  return shown;
}

export const useMoving = () => useContext(Moving);
