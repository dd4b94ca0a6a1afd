import { useEffect } from 'react';
import { type DeviceRecords, type PersonRecords, pruneDeviceRecords } from '@/core/document/records';
import { placeDateAt } from '@/core/prayer/civil-date';
import { useTick } from '@/src/ui/clock';
import { device, person } from './records';
import { settings } from './settings';

/** Remembers since when the person is here, and forgets what is over. Draws nothing. */
export function RecordsSync() {
  const zone = settings.use(({ location }) => location.zone ?? '');
  useEffect(() => {
    person.update((records) =>
      records.companion.firstSeen
        ? records
        : { ...records, companion: { ...records.companion, firstSeen: placeDateAt(new Date(), zone) } },
    );
  }, [zone]);
  useTick((now) => device.update((records) => pruneDeviceRecords(records, now.getTime())));
  return null;
}

export type PersonState = {
  person: PersonRecords;
  device: DeviceRecords;
  updatePerson: typeof person.update;
  updateDevice: typeof device.update;
};

export const usePerson = (): PersonState => ({
  person: person.use(),
  device: device.use(),
  updatePerson: person.update,
  updateDevice: device.update,
});
