import { useEffect, useRef, useState } from 'react';
import { log } from '@/core/document/log';
import { type ChosenPlace, cityChosen } from '@/core/places/chosen-place';
import type { ListedCity } from '@/core/places/cities';
import { countryAround } from '@/core/places/naming';
import { listedZoneAt } from '@/core/places/travel';
import type { GeoPoint } from '@/core/prayer/geo';
import { phoneZoneName } from '@/src/state/phone-clock';
import { useI18n } from '@/src/ui/i18n';
import { openCities } from './cities';
import { nameOfFix, requestFix } from './locate';

export type LocateStatus = 'idle' | 'busy' | 'denied' | 'nofix';

export type PlaceChosen = (place: ChosenPlace) => void | Promise<void>;

/** The three ways to choose a place: a listed city, a typed point, or where the phone is. */
export function usePlaceChoice(onChosen: PlaceChosen) {
  const i18n = useI18n();
  const { choosing, choose } = useLastChoice(onChosen);
  const [locating, setLocating] = useState<LocateStatus>('idle');

  const withName = async (point: GeoPoint) => {
    const { label, country } = await nameOfFix(point, i18n);
    return { ...point, label, country: country ?? countryAround(await openCities(), point) };
  };

  return {
    choosing,
    locating,
    chooseCity: (city: ListedCity) => choose(() => cityChosen(city)),
    choosePoint: (point: GeoPoint) =>
      choose(async () => ({
        ...(await withName(point)),
        follow: false,
        zone: listedZoneAt(await openCities(), point.lat, point.lng),
      })),
    locate: async () => {
      setLocating('busy');
      let status: LocateStatus = 'idle';
      try {
        await choose(async () => {
          const fix = await requestFix();
          if (typeof fix !== 'string')
            return { ...(await withName(fix)), follow: true, zone: phoneZoneName() };
          status = fix;
          return null;
        });
      } catch (error) {
        log('locate-failed', error);
        status = 'nofix';
      }
      setLocating(status);
    },
  };
}

/**
 * Passes on one choice at a time, the last one made. A position can take long to find: by then the user may have
 * chosen a city, or left, and it no longer counts.
 */
function useLastChoice(onChosen: PlaceChosen) {
  const [choosing, setChoosing] = useState(false);
  const last = useRef(0);
  const busy = useRef(false);
  useEffect(
    () => () => {
      last.current += 1;
    },
    [],
  );

  async function choose(find: () => ChosenPlace | null | Promise<ChosenPlace | null>) {
    if (busy.current) return;
    last.current += 1;
    const mine = last.current;
    const place = await find();
    if (!place || mine !== last.current || busy.current) return;
    busy.current = true;
    setChoosing(true);
    try {
      await onChosen(place);
    } finally {
      busy.current = false;
      setChoosing(false);
    }
  }
  return { choosing, choose };
}
