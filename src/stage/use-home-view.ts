import type { HomeHero } from '@/core/home/hero';
import type { HomeView } from '@/core/home/view';
import { useView } from '@/src/state/use-view';
import type { StageModel } from './use-stage';

/** A part of what the home says at this minute. Only who reads what has changed is drawn anew. */
export const useHomeView = <Part>({ viewAt }: StageModel, read: (view: HomeView) => Part): Part =>
  // biome-ignore lint/correctness/useExhaustiveDependencies: `read` depends on the view alone
  useView((now) => read(viewAt(now).view), [viewAt]);

/** The hero but for its countdown, which alone changes with each minute. */
export type HeroWithoutCountdown = Omit<HomeHero, 'line'>;

export const useHero = (model: StageModel): HeroWithoutCountdown => useHomeView(model, withoutLine);

const withoutLine = ({ hero: { line: _, ...lasting } }: HomeView): HeroWithoutCountdown => lasting;
