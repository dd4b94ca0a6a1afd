import { withDaysOffMaintained } from '@/core/companion/fast-records';
import type { PersonRecords } from '@/core/document/records';
import { reckoningOf } from '@/core/masjid/reckoning';
import { addDays, todayAt } from '@/core/prayer/civil-date';
import { person } from '@/src/state/records';
import { settings } from '@/src/state/settings';
import { useEveryMinute } from '@/src/ui/clock';

/** Leaves time for a Ramadan or an Eid that is announced late. */
const CLOSE_AFTER_DAYS = 3;

/** Ends days off that nobody ended, some days after their Ramadan. */
export function DaysOffCloser() {
  useEveryMinute((now) => {
    const chosen = settings.read();
    const before = addDays(todayAt(now, chosen), -CLOSE_AFTER_DAYS);
    const close = (records: PersonRecords) => withDaysOffMaintained(records, before, reckoningOf(chosen));
    person.update(close, { quiet: true });
  });
  return null;
}
