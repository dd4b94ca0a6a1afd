import type { HomeHero } from '@/core/home/hero';
import type { HomeView } from '@/core/home/view';
import { useView } from '@/src/state/use-view';
import type { StageModel } from './use-stage';

/** Selects a part of what the home says at this minute. The component re-renders only when that part changes. */
export const useHomeView = <Part>({ viewAt }: StageModel, read: (view: HomeView) => Part): Part =>
  useView((now) => read(viewAt(now).view), [viewAt, read]);

/** The countdown alone changes every minute. */
export type HeroWithoutCountdown = Omit<HomeHero, 'line'>;

export const useHero = (model: StageModel): HeroWithoutCountdown => useHomeView(model, withoutLine);

const withoutLine = ({ hero: { line: _, ...lasting } }: HomeView): HeroWithoutCountdown => lasting;
