import type { OnHeadphonesOut } from './headphones.types';

/** A browser doesn't tell. */
export const onHeadphonesOut = (() => () => {}) satisfies OnHeadphonesOut;
