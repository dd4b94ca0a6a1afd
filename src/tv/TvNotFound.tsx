import { useTvsKnown } from '@/src/state/tvs';
import { Nowhere } from '@/src/ui/Nowhere';

/** In place of the screen of a TV that isn't paired. */
export const TvNotFound = () => useTvsKnown() && <Nowhere />;
