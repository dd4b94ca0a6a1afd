import type { Settings } from '@/core/document/document';
import type { CivilDate } from '@/core/prayer/civil-date';
import type { FardPrayer } from '@/core/prayer/terms';
import { masjidTimeOn } from './day';
import { withMasjidOn } from './in-force';
import { type IqamahEvent, type IqamahOfPrayer, iqamahOf, iqamahOn } from './iqamah';

/** When the congregation starts to pray. On a Friday that is the prayer of the first session. */
export type IqamahStand = Pick<IqamahOfPrayer, 'at' | 'zone' | 'jumuah' | 'inTime'>;

/** The congregation for the user's prayer that begins at `start`. Null if that day can't be calculated. */
export function homeIqamahAt(prayer: FardPrayer, start: Date, settings: Settings): IqamahStand | null {
  const event = iqamahOf(prayer, start, settings);
  if (!event) return null;
  const { zone, jumuah, inTime } = event;
  return { at: startOf(event, settings), zone, jumuah, inTime };
}

/** When the congregation of a prayer begins, on a date at the masjid. Null if there is none. */
export function congregationStart(prayer: FardPrayer, date: CivilDate, settings: Settings): Date | null {
  const event = iqamahOn(prayer, date, settings);
  return event && startOf(event, settings);
}

function startOf({ at, jumuah, key }: IqamahEvent, settings: Settings): Date {
  if (!jumuah) return at;
  const date = key.slice(0, 'yyyy-mm-dd'.length);
  const inForce = withMasjidOn(settings, date);
  const minute = inForce.friday.sessions[0]?.prayer ?? null;
  return minute === null ? at : masjidTimeOn(date, minute, inForce);
}
