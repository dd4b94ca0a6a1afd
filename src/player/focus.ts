import { log } from '@/core/document/log';
import { type FocusEvent, FocusKeeper } from '@/core/player/focus-keeper';
import type { PlayerStatus } from '@/core/player/state';
import { soundFocus } from '@/src/platform/sound-focus';

// Connects the player to the phone's audio focus, which one app has at a time.

const listeners = new Set<(event: FocusEvent) => void>();

/** Null if the phone's player handles the audio focus itself. */
const keeper =
  soundFocus &&
  new FocusKeeper(soundFocus, (event) => {
    log('focus-event', event);
    for (const notify of [...listeners]) notify(event);
  });
soundFocus?.addListener('focusChange', ({ change }) => keeper?.change(change));

export const focusForPlay = () => keeper?.mayPlay() ?? true;
export const focusFollowStatus = (status: PlayerStatus) => keeper?.status(status);

export function onFocusEvent(notify: (event: FocusEvent) => void) {
  listeners.add(notify);
  return () => listeners.delete(notify);
}
