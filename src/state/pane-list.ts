import { createSharedState } from './shared-state';

/** The width of the Quran tab's list while a reader is open beside it, else null. */
export const paneList = createSharedState<number | null>(null);
