import { router } from 'expo-router';
import { useEffect, useEffectEvent, useRef, useSyncExternalStore } from 'react';
import { log } from '@/core/document/log';
import { needsFirstRun } from '@/core/shell/first-run';
import { onForeground } from '@/src/platform/app-state';
import { settings } from '@/src/state/settings';
import { createSharedState } from '@/src/state/shared-state';

// Opens the first run for a new user. If they leave it unfinished, it opens again only when they return to the app
// after a while.

const AWAY_MS = 60_000;
const RETRIES = 2;
const RETRY_MS = 300;

/** Whether the first run was shown since the user opened the app or returned to it. */
let shownSinceReturn = false;
/** How many first-run screens are mounted, however they were opened. */
let mountedScreens = 0;
let timer: ReturnType<typeof setTimeout> | undefined;
/** Whether it was shown since the app started, or failed to open. */
const shownThisRun = createSharedState(false);
/** If its screen fails to open, the tabs appear after this time. */
const OPENING_MS = 3000;

/**
 * Whether the first run is about to open. The tabs stay empty until then, so that a new user doesn't see an empty home.
 */
export function useFirstRunPending(): boolean {
  const needed = useFirstRunNeeded();
  const there = shownThisRun.use();
  return needed && !there;
}

function useFirstRunNeeded(): boolean {
  // Settings that could not be read yet look like those of a new user.
  const known = useSyncExternalStore(settings.subscribe, settings.isLoaded);
  return settings.use(needsFirstRun) && known;
}

/** Opens the first run over the tabs as long as it is needed. Renders nothing. */
export function FirstRunGate() {
  const needed = useFirstRunNeeded();
  useEffect(() => {
    const late = setTimeout(() => shownThisRun.set(true), OPENING_MS);
    return () => clearTimeout(late);
  }, []);
  const left = useRef<number | null>(null);
  useEffect(() => {
    if (needed) openSoon();
    else shownSinceReturn = false;
    return () => clearTimeout(timer);
  }, [needed]);

  const returned = useEffectEvent(() => {
    const away = left.current === null ? 0 : Date.now() - left.current;
    left.current = null;
    if (away < AWAY_MS) return;
    shownSinceReturn = false;
    if (needed) openSoon();
  });
  useEffect(
    () =>
      onForeground((active) => {
        if (active) returned();
        else left.current ??= Date.now();
      }),
    [],
  );
  return null;
}

/** Called by the first-run screen. */
export function useFirstRunShown() {
  useEffect(() => {
    shownSinceReturn = true;
    shownThisRun.set(true);
    mountedScreens += 1;
    return () => {
      mountedScreens -= 1;
    };
  }, []);
}

function openSoon(retriesLeft = RETRIES, ms = 0) {
  clearTimeout(timer);
  timer = setTimeout(() => {
    if (shownSinceReturn) return;
    try {
      if (mountedScreens === 0) router.push('/first-run');
      shownSinceReturn = true;
    } catch (error) {
      // The navigation may not be ready yet.
      log('first-run-open-failed', { error: String(error), retriesLeft });
      if (retriesLeft > 0) openSoon(retriesLeft - 1, RETRY_MS);
    }
  }, ms);
}
