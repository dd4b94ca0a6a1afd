import { log } from '@/core/document/log';
import { postQuietNotice, scheduleAdhans } from '@/src/notices/schedule';
import { planNoticesWhileClosed } from '@/src/notices/while-closed';
import { isInForeground } from '@/src/platform/app-state';
import { location } from '@/src/platform/location';
import { finishBeforeRestart } from '@/src/platform/unfinished';
import { settings } from '@/src/state/settings';
import { stored } from '@/src/state/stored';
import { phoneTexts } from '@/src/state/texts';
import { refreshOutsideApp } from '@/src/widgets/refresh';
import { openCities } from './cities';
import { FOLLOW_CLOSED_TASK, makeFollowClosed } from './follow-closed';
import { quietFix } from './locate';
import { reportFence } from './location-always';

// Lets the place follow the phone while the app is closed.

/** The phone gives an app that it wakes little time. */
const FIX_AGE_MS = 120_000;
const FIX_WITHIN_MS = 10_000;
const PLACE_MOVED_NOTICE = 'placeMoved';

export const { fenceAround, stopFence, onFence } = makeFollowClosed({
  location,
  quietFix: () => quietFix(FIX_AGE_MS, FIX_WITHIN_MS),
  fence: stored('velmo.followClosed.fence'),
  settings,
  cities: openCities,
  texts: phoneTexts,
  inForeground: isInForeground,
  reportFence,
  reschedule: async (moved, i18n) => {
    await Promise.all([scheduleAdhans(moved, i18n), planNoticesWhileClosed(i18n), refreshOutsideApp()]);
  },
  notify: (title, body, i18n) => postQuietNotice(PLACE_MOVED_NOTICE, title, body, i18n),
});

// The phone may start the app for this task alone: it must be known as soon as the code is loaded.
try {
  // The app restarts in another time zone, but not before the place is saved and the user notified.
  location.defineFence(FOLLOW_CLOSED_TASK, (event) => finishBeforeRestart(onFence(event)));
} catch (error) {
  log('follow-closed-define-failed', error);
}
