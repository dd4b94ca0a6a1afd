import type { DirectoryMasjid } from '@/core/masjid/directory';
import { methodForCountry } from '@/core/places/cities';
import { addDays, type CivilDate, zoneMinutesAt } from '@/core/prayer/civil-date';
import { dayEvents, tryCalculate } from '@/core/prayer/day';
import type { GeoPoint } from '@/core/prayer/geo';
import { type CalcSettings, type FardPrayer, perPrayer } from '@/core/prayer/terms';

const DAYS = 121;
const BOARD_DAYS = 14;
const QUARTER = 15;
const LAST_QUARTER = 24 * 60 - QUARTER;
const HANAFI = ['PK', 'IN', 'BD', 'AF', 'TR', 'UZ', 'KZ', 'TJ', 'KG', 'TM'];

/**
 * Invents a plausible timetable for a masjid: the adhan by its country's method, and the iqamah either some minutes
 * later or at quarter hours that change every two weeks. Null if the sun gives no times there.
 */
export function timetable(
  { id, name, country, zone, jumuah }: DirectoryMasjid,
  { lat, lng }: GeoPoint,
  day: CivilDate,
  fetchedAt: Date,
) {
  const luck = luckOf(id);
  const calc: CalcSettings = {
    location: { lat, lng, zone },
    method: methodForCountry(country),
    school: HANAFI.includes(country) ? 'hanafi' : 'shafii',
    adjustments: perPrayer(() => 0),
    fajrDisplayEnd: 'sunrise',
    isfarMinutes: 20,
    upcomingMinutes: 30,
  };
  const adhan = tryCalculate(() =>
    Array.from({ length: DAYS }, (_, ahead) => {
      const date = addDays(day, ahead);
      const times = dayEvents(date, calc);
      return { date, ...perPrayer((prayer) => Math.floor(zoneMinutesAt(times[prayer], zone))) };
    }),
  );
  if (!adhan) return null;

  const wait = {
    fajr: 20 + 5 * luck(3),
    dhuhr: 15,
    asr: 10 + 5 * luck(2),
    maghrib: 5,
    isha: 10 + 5 * luck(2),
  };
  const after = (prayer: FardPrayer) => ({ mode: 'after' as const, minutes: wait[prayer] });
  /** The first quarter hour that is late enough after the adhan on each day of the two weeks. */
  const board = (prayer: FardPrayer, from: number) => {
    const latest = Math.max(...adhan.slice(from, from + BOARD_DAYS).map((row) => row[prayer]));
    const minutes = Math.ceil((latest + 10) / QUARTER) * QUARTER;
    return { mode: 'at' as const, minutes: Math.min(LAST_QUARTER, minutes) };
  };
  const hasBoard = luck(2) === 0;
  const boarded: readonly FardPrayer[] = hasBoard ? ['fajr', 'dhuhr', 'asr', 'isha'] : [];
  const turns = Array.from(
    { length: Math.floor(DAYS / BOARD_DAYS) - 1 },
    (_, turn) => (turn + 1) * BOARD_DAYS,
  );
  return {
    vendor: hasBoard ? 'page' : 'ics',
    confidence: hasBoard ? 'page' : 'feed',
    fetchedAt: fetchedAt.toISOString(),
    name,
    zone,
    adhan,
    iqamah: perPrayer((prayer) => (boarded.includes(prayer) ? board(prayer, 0) : after(prayer))),
    changes: turns.flatMap((from) =>
      boarded.map((prayer) => ({ from: adhan[from].date, prayer, rule: board(prayer, from) })),
    ),
    jumuah: jumuah.map((khutbah) => ({ khutbah, prayer: khutbah + 30, label: '' })),
  };
}

/** Random choices that are always the same for a masjid. */
function luckOf(id: string) {
  let state = [...id].reduce((hash, letter) => (hash * 31 + letter.charCodeAt(0)) % 1_000_003, 7);
  return (among: number) => {
    state = (state * 48_271) % 1_000_003;
    return state % among;
  };
}
