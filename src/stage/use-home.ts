import type { HomeHero } from '@/core/home/hero';
import type { HomeView } from '@/core/home/view';
import { useAt, useNow } from '@/src/ui/clock';
import type { StageModel } from './use-stage';

/** A part of what the home says at this minute. Only who reads what has changed is drawn anew. */
export const useHome = <Part>({ at }: StageModel, read: (view: HomeView) => Part): Part =>
  useNow((now) => read(at(now).view));

/** The hero but for its countdown, which alone changes with each minute. */
export type LastingHero = Omit<HomeHero, 'line'>;

export function useHero({ at }: StageModel): LastingHero {
  return useNow(
    useAt(
      (now) => {
        const { line: _, ...hero } = at(now).view.hero;
        return hero;
      },
      [at],
    ),
  );
}
