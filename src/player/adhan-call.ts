import { isAdhanCall } from '@/core/adhan/calls';
import { onPhoneAudio } from '@/src/platform/phone-audio';
import { stored } from '@/src/state/stored';

const armedAdhans = stored('velmo.adhan.plan');

/** Whether a notice that begins to sound now is an adhan. */
export const isAdhanNow = () => isAdhanCall(armedAdhans.read(), Date.now());

/** Calls `run` whenever the phone begins to call the adhan. Returns a function that ends this. */
export const onAdhanCall = (run: () => void) =>
  onPhoneAudio((event) => event === 'notice' && isAdhanNow() && run());
