import { requireOptionalNativeModule } from 'expo';
import { runDueTimers } from './background-timers';
import { phoneControls } from './car';
import type { OnPhoneAudio, PhoneAudio } from './phone-audio.types';

type Sound = {
  isSilenced(): boolean | null;
  isInCall(): boolean | null;
  endOtherSounds(): void;
  addListener(event: 'headphonesOut' | 'noticeSound', run: () => void): { remove(): void };
};

/** Null in a build without the app's own Android module, `modules/phone`. */
const sound = requireOptionalNativeModule<Sound>('VelmoSound');
export const hasOwnModule = sound !== null;

/** Whether the phone's notices are silent now. */
export const isSilenced = () => sound?.isSilenced() === true;

export const isInCall = () => sound?.isInCall() === true;

/** Ends what other apps were playing before this one, and would play on after it. */
export const endOtherSounds = () => sound?.endOtherSounds();

const KINDS: readonly unknown[] = [
  'interruption-began',
  'interruption-ended',
  'headphones-out',
] satisfies PhoneAudio[];

export const onPhoneAudio = ((notify) => {
  const subscriptions = [
    sound?.addListener('headphonesOut', () => {
      runDueTimers(); // one of them may still have to tell of a call
      notify('headphones-out', true);
    }),
    sound?.addListener('noticeSound', () => notify('notice', true)),
    phoneControls?.addListener('phoneAudio', ({ kind, resume }) => {
      if (KINDS.includes(kind)) notify(kind as PhoneAudio, resume !== false);
    }),
  ];
  return () => {
    for (const subscription of subscriptions) subscription?.remove();
  };
}) satisfies OnPhoneAudio;
