import { log } from '@/core/document/log';
import { type FocusEvent, FocusKeeper } from '@/core/player/focus-keeper';
import type { PlayerStatus } from '@/core/player/state';
import { Subscribers } from '@/core/subscribers';
import { soundFocus } from '@/src/platform/sound-focus';

// Connects the player to the phone's audio focus, which one app has at a time.

const subscribers = new Subscribers<[FocusEvent]>();

/** Null if the phone's player handles the audio focus itself. */
const keeper =
  soundFocus &&
  new FocusKeeper(soundFocus, (event) => {
    log('focus-event', event);
    subscribers.notify(event);
  });
soundFocus?.addListener('focusChange', ({ change }) => keeper?.change(change));

export const focusForPlay = () => keeper?.mayPlay() ?? true;
export const focusFollowStatus = (status: PlayerStatus) => keeper?.status(status);

export const onFocusEvent = subscribers.add;
