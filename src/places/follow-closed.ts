import type { Settings } from '@/core/document/document';
import { log } from '@/core/document/log';
import type { EditableDocument, StoredDocument } from '@/core/document/stored-document';
import type { CityList } from '@/core/places/cities';
import { FOLLOW_KM, isSamePlace, movedTo, nameOnPhone, withPlaceFollowed } from '@/core/places/naming';
import { distanceKm, type GeoPoint } from '@/core/prayer/geo';
import type { I18n } from '@/core/text/i18n';
import type { FenceEvent, Location } from '@/src/platform/location.types';
import { phoneZoneName } from '@/src/state/phone-clock';

// While the app is closed, the phone wakes it when it leaves a wide circle around its place, the fence.

export const FOLLOW_CLOSED_TASK = 'velmo-follow-closed';

type ClosedPhone = {
  location: Pick<Location, 'hasFence' | 'drawFence' | 'removeFence'>;
  quietFix: () => Promise<GeoPoint | null>;
  /** The middle of the circle as it was drawn, or "". */
  fence: EditableDocument<string>;
  settings: Pick<StoredDocument<Settings>, 'refresh' | 'read' | 'update'>;
  texts: () => I18n;
  cities: () => Promise<CityList>;
  inForeground: () => boolean;
  reportFence: (done: boolean) => void;
  /** Plans again everything that depends on the place. */
  reschedule: (settings: Settings, i18n: I18n) => Promise<void>;
  notify: (title: string, body: string, i18n: I18n) => Promise<void>;
};

type FollowClosedOutcome =
  | 'off'
  | 'enter'
  | 'nofix'
  | 'recentred' // still near its place
  | 'failed' // the settings could not be read or saved
  | 'kept' // the user has changed the place or the switches meanwhile
  | 'moved';

export const followsClosed = ({ setupComplete, followLocation, followClosed }: Settings) =>
  setupComplete && followLocation && followClosed;

export function makeFollowClosed(phone: ClosedPhone) {
  let lastJob: Promise<void> = Promise.resolve();

  /** Runs one job after the other, so that drawing and removing never mix. */
  function inTurn(failure: string, job: () => Promise<void>): Promise<void> {
    lastJob = lastJob.then(job).catch((error) => log(failure, error));
    return lastJob;
  }

  const fenceAround = ({ lat, lng }: GeoPoint) =>
    inTurn('follow-closed-fence-failed', async () => {
      const centre = `${lat.toFixed(5)},${lng.toFixed(5)}`;
      try {
        const stands = phone.fence.read() === centre;
        if (stands && (await phone.location.hasFence(FOLLOW_CLOSED_TASK))) return;
        const metres = FOLLOW_KM * 1000;
        await phone.location.drawFence(FOLLOW_CLOSED_TASK, { id: 'velmo-place', lat, lng, metres });
        phone.fence.update(() => centre);
      } catch (error) {
        phone.reportFence(false);
        throw error;
      }
      phone.reportFence(true);
      log('follow-closed-fence', 'drawn');
    });

  const stopFence = () =>
    inTurn('follow-closed-stop-failed', async () => {
      phone.fence.update(() => ''); // first: without the permission the phone refuses to remove the fence
      if (await phone.location.hasFence(FOLLOW_CLOSED_TASK)) {
        await phone.location.removeFence(FOLLOW_CLOSED_TASK);
        log('follow-closed-fence', 'stopped');
      }
    });

  /**
   * Plans everything for a place, then draws the fence around it. If the phone stops the app before that, it reports the
   * old fence again when the app's code next starts.
   */
  async function planAndFence(at: GeoPoint, settings: Settings, i18n: I18n) {
    await phone.reschedule(settings, i18n).catch((error) => log('follow-closed-schedule-failed', error));
    await fenceAround(at);
  }

  async function followWhileClosed(crossed: 'in' | 'out'): Promise<FollowClosedOutcome> {
    const zone = phoneZoneName(); // also lets the dates follow the phone
    const { settings } = phone;
    if (!settings.refresh()) return 'failed';
    const before = settings.read();
    if (!followsClosed(before)) {
      await stopFence();
      return 'off';
    }
    if (crossed === 'in') return 'enter';

    const fix = await phone.quietFix();
    if (!fix) return 'nofix';
    const i18n = phone.texts();
    if (distanceKm(before.location, fix) <= FOLLOW_KM) {
      await planAndFence(fix, settings.read(), i18n); // the user may have changed the adhan meanwhile
      return 'recentred';
    }

    const cities = await phone.cities();
    const move = movedTo(cities, before, fix, nameOnPhone(cities, fix, i18n), zone);
    const follow = withPlaceFollowed(before.location, move);
    if (!settings.update((now) => (followsClosed(now) ? follow(now) : now))) return 'failed';
    const moved = settings.read();
    if (!isSamePlace(moved.location, fix)) return 'kept';

    await planAndFence(fix, moved, i18n);
    const place = moved.location.label;
    if (place !== before.location.label && !phone.inForeground()) {
      const title = i18n.t('settings.location.followClosed.moved.title', { place });
      await phone.notify(title, i18n.t('settings.location.followClosed.moved.body'), i18n);
    }
    return 'moved';
  }

  return {
    fenceAround,
    stopFence,
    /** What the phone runs when it crosses the fence. */
    onFence: async (event: FenceEvent) => {
      if ('error' in event) {
        phone.fence.update(() => ''); // the phone has dropped it, as it does when its location is turned off
        return log('follow-closed-event-error', event.error);
      }
      try {
        log('follow-closed-event', await followWhileClosed(event.crossed));
      } catch (error) {
        log('follow-closed-failed', error);
      }
    },
    followWhileClosed,
  };
}
