/** A call begins or ends, the headphones are unplugged or disconnected, or any app's notice begins to sound. */
export type PhoneAudio = 'interruption-began' | 'interruption-ended' | 'headphones-out' | 'notice';

/** `mayResume` is false if the phone wants the sound to stay off after a call. */
export type OnPhoneAudio = (notify: (event: PhoneAudio, mayResume: boolean) => void) => () => void;
