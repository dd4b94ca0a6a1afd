import { useTvsLoaded } from '@/src/state/tvs';
import { NotFound } from '@/src/ui/NotFound';

/** Shown instead of a TV's screen if the TV isn't paired. Empty until the pairings have been read. */
export const TvNotFound = () => useTvsLoaded() && <NotFound />;
