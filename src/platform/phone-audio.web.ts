import type { OnPhoneAudio } from './phone-audio.types';

/** Browsers have no such events. */
export const onPhoneAudio = (() => () => {}) satisfies OnPhoneAudio;
