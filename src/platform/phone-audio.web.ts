import type { OnPhoneAudio } from './phone-audio.types';

/** A browser doesn't tell. */
export const onPhoneAudio = (() => () => {}) satisfies OnPhoneAudio;
