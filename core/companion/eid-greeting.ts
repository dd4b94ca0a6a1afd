import type { Settings } from '@/core/document/document';
import type { PersonRecords } from '@/core/document/records';
import { countingFasts } from './fast-count';
import { eidOn } from './season';

/** The Hijri year of the greeting on Eid al-Fitr. Null if the user didn't count their fasts, or has closed it. */
export function eidCardYear(now: Date, settings: Settings, person: PersonRecords): number | null {
  const eid = eidOn(now, settings);
  if (eid?.occasion !== 'fitr' || !countingFasts(settings, eid.year)) return null;
  return person.companion.eidSeen.includes(eid.year) ? null : eid.year;
}

export function withEidSeen(person: PersonRecords, year: number): PersonRecords {
  const { companion } = person;
  if (companion.eidSeen.includes(year)) return person;
  const eidSeen = [...companion.eidSeen, year].sort((a, b) => a - b);
  return { ...person, companion: { ...companion, eidSeen } };
}
