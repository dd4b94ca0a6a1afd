import { type ChosenPlace, withChosenPlace } from '@/core/places/chosen-place';
import { stillHereKey, withStillHereKept } from '@/core/places/travel';
import { phoneClock } from '@/src/state/phone-clock';
import { device } from '@/src/state/records';
import { settings } from '@/src/state/settings';

/**
 * Saves the place that the user chose. Although the phone's clock may be another, the app doesn't ask whether they have
 * travelled before that clock changes its zone.
 */
export function savePlace(place: ChosenPlace): boolean {
  if (!settings.update((now) => withChosenPlace(now, place))) return false;
  const key = stillHereKey(phoneClock(new Date()), place);
  device.update((records) => withStillHereKept(records, key), { quiet: true });
  return true;
}
