import type { Settings } from '@/core/document/document';
import type { MasjidState } from '@/core/document/masjid';
import { type FridaySettings, jumuahSessionStart } from '@/core/document/masjid-times';
import { toCalcSettings } from '@/core/document/updaters';
import { placeDateAt, weekdayOf, zoneMinutesAt } from '@/core/prayer/civil-date';
import { dayEvents, ifCalculable } from '@/core/prayer/day';
import { minutesLabel } from '@/core/text/date-forms';
import type { I18n } from '@/core/text/i18n';
import { asStored, masjidZone } from './in-force';
import { iqamahEvents } from './iqamah';

const JUMUAH_KHUTBAH_MIN = 30;
const DAY_MS = 24 * 60 * 60 * 1000;
const [THURSDAY, FRIDAY] = [4, 5];

/**
 * Whether Friday's prayer is what one asks a masjid for: from the evening before until its last session ends, or until
 * asr where nobody knows when that is. `ends` are minutes on the clock of the masjid's zone.
 */
export function jumuahLeads(settings: Settings, now: Date, ends: readonly number[], zone: string): boolean {
  const date = placeDateAt(now, settings.location.zone ?? '');
  const weekday = weekdayOf(date);
  if (weekday !== THURSDAY && weekday !== FRIDAY) return false;
  if (weekday === FRIDAY && ends.length > 0) return Math.floor(zoneMinutesAt(now, zone)) <= Math.max(...ends);
  const times = ifCalculable(() => dayEvents(date, toCalcSettings(settings)));
  if (!times) return weekday === FRIDAY;
  return weekday === THURSDAY ? now >= times.maghrib : now < times.asr;
}

/** What the row of a followed masjid tells first: Friday's sessions or the next iqamah. */
export function ownLead(
  settings: Settings,
  { masjid, friday }: { masjid: MasjidState; friday: FridaySettings },
  now: Date,
  i18n: I18n,
): string {
  const { sessions } = friday;
  const own = asStored({ ...settings, masjid, friday, masjidToday: null });
  const ends = sessions.map(({ khutbah, prayer }) => prayer ?? (khutbah ?? 0) + JUMUAH_KHUTBAH_MIN);
  if (sessions.length > 0 && jumuahLeads(settings, now, ends, masjidZone(own))) {
    return jumuahLead(sessions.map(jumuahSessionStart), i18n);
  }
  const until = new Date(now.getTime() + DAY_MS);
  const next = ifCalculable(() => iqamahEvents(now, until, own))?.find(({ jumuah }) => !jumuah);
  return next
    ? i18n.t('mtab.lead.iqamah', { prayer: i18n.prayer(next.prayer), time: i18n.time(next.at) })
    : i18n.t('mtab.lead.none');
}

/** The same for a masjid of which only the directory tells. */
export const directoryLead = (
  settings: Settings,
  { jumuah, zone }: { jumuah: readonly number[]; zone: string },
  now: Date,
  i18n: I18n,
): string =>
  jumuah.length > 0 && jumuahLeads(settings, now, jumuah, zone)
    ? jumuahLead(jumuah, i18n)
    : i18n.t('mtab.lead.unread');

const jumuahLead = (minutes: readonly number[], i18n: I18n) =>
  i18n.t('mtab.lead.jumuah', {
    times: [...minutes]
      .sort((a, b) => a - b)
      .map((minute) => minutesLabel(i18n, minute))
      .join(' · '),
  });
