import type { Settings } from '@/core/document/document';
import type { MasjidState } from '@/core/document/masjid';
import type { EidOccasion } from '@/core/document/masjid-terms';
import { type CivilDate, dayNumberOf, toLocalDate } from '@/core/prayer/civil-date';
import { countedFrom } from '@/core/prayer/counted-days';
import { type HijriDate, hijriOf, hijriOfDay, type Reckoning } from '@/core/prayer/hijri';
import { eidOf } from './eid';
import { masjidOutOfReach } from './in-force';

// Which Hijri day it is for the user: by the calendar, moved as they chose, and by the Eid that their masjid
// announced. Everything that depends on the Hijri day uses this, so that all texts agree.

/** An announced Eid farther than this from the calendar's is a mistake. */
const EID_CONFIRMED_SPAN_DAYS = 3;

const EID_DAYS = { fitr: { month: 10, day: 1 }, adha: { month: 12, day: 10 } } as const;

type AnnouncedEid = { occasion: EidOccasion; year: number; day: CivilDate };

export function reckoningOf(settings: Settings): Reckoning {
  const { hijriAdjustDays, masjid, masjidToday } = settings;
  // Visiting family far away, the user still keeps the days of their masjid; in another time zone those of the calendar.
  const abroad = masjidOutOfReach(settings) !== null && masjid.zone !== settings.location.zone;
  const own = abroad ? hijriAdjustDays : reckoningBy(masjid, hijriAdjustDays);
  // One that has announced no Eid doesn't move the day that the user's own has announced.
  if (!masjidToday?.masjid || !announcedEid(masjidToday.masjid, hijriAdjustDays)) return own;
  const guest = reckoningBy(masjidToday.masjid, hijriAdjustDays);
  if (own === guest) return own;

  // A masjid that is followed for one day decides on that day alone.
  const date = toLocalDate(masjidToday.until);
  const today = dayNumberOf(date);
  const { day, month, year } = hijriOf(date, guest);
  const counted = typeof own === 'number' ? [] : own.counted;
  return {
    adjustDays: hijriAdjustDays,
    counted: [{ from: today, to: today, first: today - day + 1, month, year }, ...counted],
  };
}

/** The Eid that a date is, by its place in the calendar. */
export const eidOccasion = ({ day, month }: HijriDate): EidOccasion | null =>
  (['fitr', 'adha'] as const).find((eid) => EID_DAYS[eid].month === month && EID_DAYS[eid].day === day) ??
  null;

/** What a masjid announced, where it has named a day that can be true. */
export function announcedEid(masjid: MasjidState, adjustDays: number): AnnouncedEid | null {
  const { announced } = eidOf(masjid);
  if (!announced?.day) return null;
  const { occasion, year, day } = announced;
  const number = dayNumberOf(toLocalDate(day));
  for (let days = -EID_CONFIRMED_SPAN_DAYS; days <= EID_CONFIRMED_SPAN_DAYS; days += 1) {
    const hijri = hijriOfDay(number + days + adjustDays);
    if (hijri.year === year && eidOccasion(hijri) === occasion) return { occasion, year, day };
  }
  return null;
}

function reckoningBy(masjid: MasjidState, adjustDays: number): Reckoning {
  const eid = announcedEid(masjid, adjustDays);
  if (!eid) return adjustDays;
  const first = dayNumberOf(toLocalDate(eid.day)) - EID_DAYS[eid.occasion].day + 1;
  const counted = countedFrom(first, adjustDays);
  return counted.length > 0 ? { adjustDays, counted } : adjustDays;
}
