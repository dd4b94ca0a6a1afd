import type { Settings } from '@/core/document/document';
import type { MasjidState } from '@/core/document/masjid';
import { type FridaySettings, jumuahSessionPrayer, jumuahSessionStart } from '@/core/document/masjid-times';
import { DAY_MS } from '@/core/numbers';
import { FRIDAY, weekdayOf, zoneMinutesAt } from '@/core/prayer/civil-date';
import { tryCalculate } from '@/core/prayer/day';
import { minutesLabel } from '@/core/text/date-forms';
import type { I18n } from '@/core/text/i18n';
import { appendCity, formatTimeWithCity } from '@/core/text/zone-times';
import { masjidDateAt, masjidPrayers } from './day';
import type { DirectoryMasjid } from './directory';
import { asStored, masjidZone } from './in-force';
import { iqamahEvents } from './iqamah';
import { masjidListed } from './saved';

const THURSDAY = 4;

/**
 * Whether a masjid's row begins with Friday's prayer: from the evening before until the last session ends, or until
 * asr if that isn't known. `ends` are minutes on the masjid's clock. Expects settings in which that masjid is the
 * user's.
 */
export function jumuahLeads(settings: Settings, now: Date, ends: readonly number[] = []): boolean {
  const zone = masjidZone(settings);
  const date = masjidDateAt(now, settings);
  const weekday = weekdayOf(date);
  if (weekday !== THURSDAY && weekday !== FRIDAY) return false;
  if (weekday === FRIDAY && ends.length > 0) return Math.floor(zoneMinutesAt(now, zone)) <= Math.max(...ends);
  const times = tryCalculate(() => masjidPrayers(date, settings));
  if (!times) return weekday === FRIDAY;
  return weekday === THURSDAY ? now >= times.maghrib : now < times.asr;
}

/** The first words in the row of a followed masjid: Friday's sessions or the next iqamah. */
export function ownLead(
  settings: Settings,
  { masjid, friday }: { masjid: MasjidState; friday: FridaySettings },
  now: Date,
  i18n: I18n,
): string {
  const { sessions } = friday;
  const own = asStored({ ...settings, masjid, friday, masjidToday: null });
  if (sessions.length > 0 && jumuahLeads(own, now, sessions.map(jumuahSessionPrayer))) {
    return jumuahLead(sessions.map(jumuahSessionStart), own, now, i18n);
  }
  const until = new Date(now.getTime() + DAY_MS);
  const next = tryCalculate(() => iqamahEvents(now, until, own))?.find(({ jumuah }) => !jumuah);
  return next
    ? i18n.t('mtab.lead.iqamah', {
        prayer: i18n.prayer(next.prayer),
        time: formatTimeWithCity(i18n, next.at, next.zone),
      })
    : i18n.t('mtab.lead.none');
}

/** The first words in the row of a masjid that only the directory knows. */
export function directoryLead(settings: Settings, entry: DirectoryMasjid, now: Date, i18n: I18n): string {
  const { jumuah } = entry;
  const own = { ...settings, masjid: masjidListed(entry) };
  return jumuah.length > 0 && jumuahLeads(own, now, jumuah)
    ? jumuahLead(jumuah, own, now, i18n)
    : i18n.t('mtab.lead.unread');
}

function jumuahLead(minutes: readonly number[], own: Settings, now: Date, i18n: I18n): string {
  const clocks = [...minutes].sort((a, b) => a - b).map((minute) => minutesLabel(i18n, minute));
  return i18n.t('mtab.lead.jumuah', { times: appendCity(i18n, clocks.join(' · '), masjidZone(own), now) });
}
