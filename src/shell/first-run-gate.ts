import { router } from 'expo-router';
import { useEffect, useEffectEvent, useRef, useSyncExternalStore } from 'react';
import { log } from '@/core/document/log';
import { needsFirstRun } from '@/core/shell/first-run';
import { onForeground } from '@/src/platform/app-state';
import { settings } from '@/src/state/settings';
import { shared } from '@/src/state/shared';

// Whoever leaves the first run unfinished is left in peace until they come back to the app after a while.

const AWAY_MS = 60_000;
const RETRIES = 2;
const RETRY_MS = 300;

/** Whether the first run was shown since the user came. */
let opened = false;
/** First-run screens that exist now, by whatever road they were opened. */
let screens = 0;
let timer: ReturnType<typeof setTimeout> | undefined;
/** Whether it has been drawn in this run of the app, or could not be. */
const arrived = shared(false);
/** Where its screen fails to come, the tabs are drawn after this while. */
const ARRIVES_MS = 3000;

/** Whether the first run is about to cover the tabs, which until then would show a newcomer an empty home. */
export function useFirstRunPending(): boolean {
  const needed = useNeeded();
  const there = arrived.use();
  return needed && !there;
}

function useNeeded(): boolean {
  // Settings that could not be read yet look like those of a new user.
  const known = useSyncExternalStore(settings.subscribe, settings.known);
  return settings.use(needsFirstRun) && known;
}

/** Opens the first run over the tabs for as long as it is needed. Draws nothing. */
export function FirstRunGate() {
  const needed = useNeeded();
  useEffect(() => {
    const late = setTimeout(() => arrived.set(true), ARRIVES_MS);
    return () => clearTimeout(late);
  }, []);
  const left = useRef<number | null>(null);
  useEffect(() => {
    if (needed) openSoon();
    else opened = false;
    return () => clearTimeout(timer);
  }, [needed]);

  const returned = useEffectEvent(() => {
    const away = left.current === null ? 0 : Date.now() - left.current;
    left.current = null;
    if (away < AWAY_MS) return;
    opened = false;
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
    opened = true;
    arrived.set(true);
    screens += 1;
    return () => {
      screens -= 1;
    };
  }, []);
}

function openSoon(retriesLeft = RETRIES, ms = 0) {
  clearTimeout(timer);
  timer = setTimeout(() => {
    if (opened) return;
    try {
      if (screens === 0) router.push('/first-run');
      opened = true;
    } catch (error) {
      // The navigation may not be ready yet.
      log('first-run-open-failed', { error: String(error), retriesLeft });
      if (retriesLeft > 0) openSoon(retriesLeft - 1, RETRY_MS);
    }
  }, ms);
}
