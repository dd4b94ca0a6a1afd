/** What comes in between a sound: a call and its end, or headphones that are pulled out or lost. */
export type PhoneAudio = 'interruption-began' | 'interruption-ended' | 'headphones-out';

/** `mayResume` is false where the phone wants it to stay quiet after a call. */
export type OnPhoneAudio = (notify: (event: PhoneAudio, mayResume: boolean) => void) => () => void;
