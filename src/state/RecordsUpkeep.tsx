import { useEffect } from 'react';
import { pruneDeviceRecords } from '@/core/document/records';
import { placeDateAt } from '@/core/prayer/civil-date';
import { useEveryMinute } from '@/src/ui/clock';
import { device, person } from './records';
import { settings } from './settings';

/** Notes the day of the first start, and removes a quiet time that is over. */
export function RecordsUpkeep() {
  const zone = settings.use(({ location }) => location.zone ?? '');
  useEffect(() => {
    person.update((records) =>
      records.companion.firstSeen
        ? records
        : { ...records, companion: { ...records.companion, firstSeen: placeDateAt(new Date(), zone) } },
    );
  }, [zone]);
  useEveryMinute((now) => device.update((records) => pruneDeviceRecords(records, now.getTime())));
  return null;
}
