import type { OnPhoneAudio } from './phone-audio.types';

export const isSilenced = () => false;
export const isInCall = () => false;
export const endOtherSounds = () => {};

/** Browsers have no such events. */
export const onPhoneAudio = (() => () => {}) satisfies OnPhoneAudio;

/** Only the Android build can have it. */
export const hasOwnModule = false;
