import { useEffect } from 'react';
import { withEndedDaysOffClosed } from '@/core/companion/fast-records';
import { type PersonRecords, pruneDeviceRecords } from '@/core/document/records';
import { reckoningOf } from '@/core/masjid/reckoning';
import { addDays, placeDateAt, todayAt } from '@/core/prayer/civil-date';
import { useEveryMinute } from '@/src/ui/clock';
import { device, person } from './records';
import { settings } from './settings';

/** Leaves time for an Eid that is announced late. */
const DAYS_OFF_CLOSE_AFTER_DAYS = 3;

/** Notes the day of the first start, writes down days off that have ended, and removes a quiet time that is over. */
export function RecordsUpkeep() {
  const zone = settings.use(({ location }) => location.zone ?? '');
  useEffect(() => {
    person.update((records) =>
      records.companion.firstSeen
        ? records
        : { ...records, companion: { ...records.companion, firstSeen: placeDateAt(new Date(), zone) } },
    );
  }, [zone]);
  useEveryMinute((now) => {
    const chosen = settings.read();
    const before = addDays(todayAt(now, chosen), -DAYS_OFF_CLOSE_AFTER_DAYS);
    const close = (records: PersonRecords) => withEndedDaysOffClosed(records, before, reckoningOf(chosen));
    person.update(close, { quiet: true });
  });
  useEveryMinute((now) => device.update((records) => pruneDeviceRecords(records, now.getTime())));
  return null;
}
