import { useEffect, useEffectEvent, useRef } from 'react';
import { log } from '@/core/document/log';
import { placeLabel } from '@/core/home/calculation';
import { isSamePlace, withPlaceFollowed } from '@/core/places/naming';
import { placeZonesKept, stillHereKey, withPlaceZones, withStillHereEnded } from '@/core/places/travel';
import { lookPlaceZones, placeZoneToFill, withPlaceZoneFilled } from '@/core/places/zone-fill';
import { isInForeground, onForeground, useOnAppReturn } from '@/src/platform/app-state';
import { phoneClock, phoneZoneName } from '@/src/state/phone-clock';
import { device } from '@/src/state/records';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { useI18n } from '@/src/ui/i18n';
import { useOnChange } from '@/src/ui/use-on-change';
import { openCities } from './cities';
import { fenceAround, stopFence } from './closed-task';
import { followsClosed } from './follow-closed';
import { saveMove } from './last-move';
import { followedMove } from './locate';
import { useLocationAlways } from './location-always';

/** Lets the screens load first after the start. */
const START_DELAY_MS = 1500;
const TIMER_MS = 60_000;
const CHECK_EVERY_MS = 600_000;

/** Keeps the place where the phone is, if the user wants that, and finds its time zone. Draws nothing. */
export function PlaceFollower() {
  useFollowWhileOpen();
  useFollowClosed();
  usePlaceZone();
  useStillHereEnds();
  return null;
}

function useFollowWhileOpen() {
  const i18n = useI18n();
  const checks = useRef({ last: Number.NEGATIVE_INFINITY, running: false });

  const check = useEffectEvent(async () => {
    if (checks.current.running || Date.now() - checks.current.last < CHECK_EVERY_MS) return;
    checks.current = { last: Date.now(), running: true };
    try {
      const before = settings.read();
      const move = await followedMove(before, i18n);
      if (move) {
        const change = withPlaceFollowed(before.location, move);
        const labels = { from: placeLabel(before, i18n), to: move.location.label };
        if (isSamePlace(before.location, move.location)) settings.update(change);
        else saveMove(change, labels);
      }
    } catch (error) {
      log('location-follow-failed', error);
    }
    checks.current.running = false;
  });

  const follows = settings.use(({ followLocation, setupComplete }) => followLocation && setupComplete);
  useEffect(() => {
    if (!follows) return;
    const look = () => setInterval(() => check(), TIMER_MS);
    let looks = isInForeground() ? look() : undefined;
    // In the background, leaves the move to the fence, which notifies the user.
    const first = setTimeout(() => isInForeground() && check(), START_DELAY_MS);
    const stop = onForeground((active) => {
      clearInterval(looks);
      if (!active) return;
      looks = look();
      check();
    });
    return () => {
      clearTimeout(first);
      clearInterval(looks);
      stop();
    };
  }, [follows]);
}

/** Keeps a fence around the place while the user wants to be followed with the app closed. */
function useFollowClosed() {
  const always = useLocationAlways();
  const known = always !== null;
  const wanted = settings.use(followsClosed) && always?.held && always.precise;
  const { lat, lng } = settings.use(({ location }) => location);
  useEffect(() => {
    if (known) void (wanted ? fenceAround({ lat, lng }) : stopFence());
  }, [known, wanted, lat, lng]);
  useOnAppReturn(() => {
    if (wanted) void fenceAround({ lat, lng }); // the phone may have had its location off
  });
}

/** Finds the zone of a place without one, and once for each fixed place the zones that keep its clock. */
function usePlaceZone() {
  const { setupComplete, followLocation, location } = settings.use(
    ({ setupComplete, followLocation, location }) => ({ setupComplete, followLocation, location }),
  );
  const { lat, lng, zone } = location;
  const clocks = device.use((records) => placeZonesKept(records, location));
  const missing = followLocation ? !zone : !clocks || (!zone && clocks.length > 0);

  const fill = useEffectEvent(async () => {
    const now = new Date();
    let found = phoneZoneName(now);
    if (!followLocation) {
      const list = await openCities();
      if (list.cities.length === 0) return; // not loaded: what is remembered now would stay
      const listed = lookPlaceZones(list, location, now);
      device.update((records) => withPlaceZones(records, location, listed.zones), { quiet: true });
      found = placeZoneToFill(found, listed, now);
    }
    if (zone) return;
    if (!found) return log('place-zone-unknown', { follow: followLocation });
    const saved = settings.update((latest) =>
      latest.followLocation === followLocation ? withPlaceZoneFilled(latest, location, found) : latest,
    );
    log('place-zone-filled', { zone: found, saved });
  });

  useOnChange([setupComplete, missing, followLocation, lat, lng], () => {
    if (!setupComplete || !missing) return;
    const timer = setTimeout(() => fill().catch((error) => log('place-zone-failed', error)), START_DELAY_MS);
    return () => clearTimeout(timer);
  });
}

function useStillHereEnds() {
  const key = useView((now, { location }) => stillHereKey(phoneClock(now), location));
  useEffect(() => {
    device.update((records) => withStillHereEnded(records, key), { quiet: true });
  }, [key]);
}
