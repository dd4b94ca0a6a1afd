import { useTvsKnown } from '@/src/state/tvs';
import { Nowhere } from '@/src/ui/Nowhere';

/** Shown instead of a TV's screen if the TV isn't paired. Empty until the pairings have been read. */
export const TvNotFound = () => useTvsKnown() && <Nowhere />;
