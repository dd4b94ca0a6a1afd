/** A call begins or ends, or the headphones are unplugged or disconnected. */
export type PhoneAudio = 'interruption-began' | 'interruption-ended' | 'headphones-out';

/** `mayResume` is false if the phone wants the sound to stay off after a call. */
export type OnPhoneAudio = (notify: (event: PhoneAudio, mayResume: boolean) => void) => () => void;
