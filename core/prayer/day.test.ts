import { describe, expect, test } from 'vitest';
import { addDays, placeDateAt, zoneMinutesAt } from './civil-date';
import { CalcError, dayEvents, type PrayerDay } from './day';
import { type CalcSettings, KNOWN_METHODS, type Method, perPrayer, SCHOOLS } from './terms';

const MINUTE = 60_000;
const DAY = 1440 * MINUTE;
const LONDON: CalcSettings = {
  location: { lat: 51.5, lng: -0.12, zone: 'Europe/London' },
  method: 'mwl',
  school: 'shafii',
  adjustments: perPrayer(() => 0),
  fajrDisplayEnd: 'isfar',
  isfarMinutes: 20,
  upcomingMinutes: 30,
};

/** Where the sun really stands, by the low-precision formulas of the Astronomical Almanac (good to 0.01°). */
function sunAt(instant: number, lat: number, lng: number) {
  const rad = Math.PI / 180;
  const day = instant / 86_400_000 - 10_957.5;
  const anomaly = (357.528 + 0.9856003 * day) * rad;
  const longitude =
    (280.46 + 0.9856474 * day + 1.915 * Math.sin(anomaly) + 0.02 * Math.sin(2 * anomaly)) * rad;
  const declination = Math.asin(Math.sin(23.439 * rad) * Math.sin(longitude));
  const ascension = Math.atan2(Math.cos(23.439 * rad) * Math.sin(longitude), Math.cos(longitude));
  const hourAngle = (280.46062 + 360.98564737 * day + lng) * rad - ascension;
  const altitude = Math.asin(
    Math.sin(lat * rad) * Math.sin(declination) +
      Math.cos(lat * rad) * Math.cos(declination) * Math.cos(hourAngle),
  );
  return {
    altitude: altitude / rad,
    declination: declination / rad,
    minutesPastNoon: (Math.atan2(Math.sin(hourAngle), Math.cos(hourAngle)) / rad) * 4,
  };
}

/** How far the sun moves in a minute, where it moves fastest. Times are rounded by half of that. */
const DEGREES_A_MINUTE = 0.25;
const ROUNDING = 0.15;

/** Degrees of the sun at fajr and isha, and minutes that dhuhr keeps from noon. */
const PUBLISHED: Record<Method, { fajr: number; isha?: number; afterNoon: number }> = {
  isna: { fajr: -15, isha: -15, afterNoon: 1 },
  mwl: { fajr: -18, isha: -17, afterNoon: 1 },
  ummalqura: { fajr: -18.5, afterNoon: 0 },
  egyptian: { fajr: -19.5, isha: -17.5, afterNoon: 1 },
  karachi: { fajr: -18, isha: -18, afterNoon: 1 },
  tehran: { fajr: -17.7, isha: -14, afterNoon: 0 },
};

/** What of the day the sun contradicts. */
function contradicted(day: PrayerDay, next: PrayerDay, { location, method, school }: CalcSettings): string[] {
  const { lat, lng, zone = '' } = location;
  const noon = sunAt(Number(day.dhuhr), lat, lng);
  const clock = zoneMinutesAt(day.dhuhr, zone);
  const onItsDate = placeDateAt(day.dhuhr, zone) === day.date && clock > 11 * 60 && clock < 15.5 * 60;

  // Where the sun hardly rises or sets, another day lends its times.
  const highest = 90 - Math.abs(lat - noon.declination);
  const lowest = Math.abs(lat + noon.declination) - 90;
  if (highest < 2.5 || lowest > -1.5) return onItsDate ? [] : ['date'];

  const stands = (time: Date, angle: number, within = ROUNDING) =>
    Math.abs(sunAt(Number(time), lat, lng).altitude - angle) < within;
  const sunset = day.nightStart ?? day.maghrib;
  const night = Number(next.sunrise) - Number(sunset);
  // In short nights fajr and isha keep to their share of the night, as the sun sinks to their angle too late or never.
  const short = Math.abs(lat) > 48;
  const twilight = (time: Date, fromSun: number, angle: number, share = short ? night / 7 : night / 2) =>
    fromSun < share + 2 * MINUTE && (stands(time, angle) || fromSun > share - 2 * MINUTE);
  const untilMidnight = (Number(day.sunrise) + DAY - Number(sunset)) / 2;
  const untilIsha = Number(day.isha) - Number(sunset);

  // The library takes noon's shadow from the sun's height at the beginning of the day in UTC.
  const dayBegins = Math.round((Number(day.dhuhr) - (180 - lng) * 4 * MINUTE) / DAY) * DAY;
  const { declination } = sunAt(dayBegins, lat, lng);
  const shadows = school === 'hanafi' && method !== 'tehran' ? 2 : 1;
  const shadow = shadows + Math.tan((Math.abs(lat - declination) * Math.PI) / 180);

  const { fajr, isha, afterNoon } = PUBLISHED[method];
  const dawnShare = short ? (night * -fajr) / 60 : undefined;
  const agrees = {
    date: onItsDate,
    fajr: twilight(day.fajr, Number(day.sunrise) - Number(day.fajr), fajr, dawnShare),
    sunrise: stands(day.sunrise, -0.833),
    dhuhr: Math.abs(noon.minutesPastNoon - afterNoon) < 0.6,
    asr: stands(day.asr, (Math.atan(1 / shadow) * 180) / Math.PI, DEGREES_A_MINUTE),
    sunset: stands(sunset, -0.833),
    isha: isha
      ? twilight(day.isha, untilIsha, isha) || Number(day.isha) === Number(day.maghrib) + MINUTE
      : Math.abs(untilIsha - Math.min(90 * MINUTE, untilMidnight)) <= MINUTE,
  };
  return Object.entries(agrees).flatMap(([what, right]) => (right ? [] : [what]));
}

describe('every day of a year agrees with the sun', () => {
  test.each([
    ['Tromsø', 69.65, 18.96, 'Europe/Oslo'],
    ['Reykjavik', 64.15, -21.94, 'Atlantic/Reykjavik'],
    ['Anchorage', 61.22, -149.9, 'America/Anchorage'],
    ['London', 51.51, -0.13, 'Europe/London'],
    ["St John's", 47.56, -52.71, 'America/St_Johns'],
    ['Chicago', 41.88, -87.63, 'America/Chicago'],
    ['Istanbul', 41.01, 28.98, 'Europe/Istanbul'],
    ['Kashgar', 39.47, 75.99, 'Asia/Shanghai'],
    ['Tehran', 35.69, 51.39, 'Asia/Tehran'],
    ['Kathmandu', 27.72, 85.32, 'Asia/Kathmandu'],
    ['Makkah', 21.42, 39.83, 'Asia/Riyadh'],
    ['Honolulu', 21.31, -157.86, 'Pacific/Honolulu'],
    ['Kiritimati', 1.87, -157.4, 'Pacific/Kiritimati'],
    ['Jakarta', -6.21, 106.85, 'Asia/Jakarta'],
    ['Apia', -13.83, -171.77, 'Pacific/Apia'],
    ['Suva', -18.14, 178.44, 'Pacific/Fiji'],
    ['Cape Town', -33.92, 18.42, 'Africa/Johannesburg'],
    ['Adelaide', -34.93, 138.6, 'Australia/Adelaide'],
    ['Chatham', -43.95, -176.56, 'Pacific/Chatham'],
    ['Ushuaia', -54.8, -68.3, 'America/Argentina/Ushuaia'],
  ])('%s', (name, lat, lng, zone) => {
    const wrong: string[] = [];
    for (const [at, method] of KNOWN_METHODS.entries()) {
      const school = SCHOOLS[(at + name.length) % SCHOOLS.length];
      const settings = { ...LONDON, location: { lat, lng, zone }, method, school };
      let day = dayEvents('2026-01-01', settings);
      for (let count = 1; count <= 365; count += 1) {
        const next = dayEvents(addDays('2026-01-01', count), settings);
        for (const what of contradicted(day, next, settings)) wrong.push(`${method} ${day.date} ${what}`);
        day = next;
      }
    }
    expect(wrong).toEqual([]);
  });
});

test('the same question gives the same record while eight days are kept, first in, first out', () => {
  const first = dayEvents('2025-03-01', LONDON);
  for (let day = 2; day <= 8; day += 1) dayEvents(`2025-03-0${day}`, LONDON);
  expect(dayEvents('2025-03-01', { ...LONDON })).toBe(first);
  dayEvents('2025-03-09', LONDON);
  expect(dayEvents('2025-03-01', LONDON)).not.toBe(first);
  expect(dayEvents('2025-03-01', LONDON)).toEqual(first);
});

test("the user's minutes move their own prayer only", () => {
  const plain = dayEvents('2026-03-10', LONDON);
  const moved = dayEvents('2026-03-10', {
    ...LONDON,
    adjustments: { ...LONDON.adjustments, isha: 5, fajr: -3 },
  });
  expect(moved).toEqual({
    ...plain,
    isha: new Date(Number(plain.isha) + 5 * MINUTE),
    fajr: new Date(Number(plain.fajr) - 3 * MINUTE),
  });
});

test('the red twilight counts only while it outlasts the beginning of maghrib', () => {
  const reykjavik = { ...LONDON, location: { lat: 64.15, lng: -21.94 } };
  const late = { ...reykjavik, adjustments: { ...LONDON.adjustments, maghrib: 30, isha: 30 } };
  const { maghrib, redTwilight } = dayEvents('2026-06-21', reykjavik);
  expect(Number(redTwilight)).toBeGreaterThan(Number(maghrib));
  expect(dayEvents('2026-06-21', late).redTwilight).toBeNull();
});

test.each([
  [90.5, 10, 'Invalid location: 90.5, 10'],
  [10, -180.1, 'Invalid location: 10, -180.1'],
  [NaN, 10, 'Invalid location: NaN, 10'],
  [90, 10, 'Prayer times could not be calculated for 2026-03-10 at 90, 10'],
])('a place at %f, %f has no times', (lat, lng, message) => {
  const nowhere = { ...LONDON, location: { lat, lng } };
  expect(() => dayEvents('2026-03-10', nowhere)).toThrow(new CalcError(message));
  expect(() => dayEvents('2026-03-10', nowhere)).toThrow(CalcError);
});

test.each([
  [78.22, 15.64, 'Arctic/Longyearbyen'],
  [80, 15.64, 'Arctic/Longyearbyen'],
  [82.5, -62.35, 'America/Iqaluit'],
])('at %f° north isha comes before the next fajr all year', (lat, lng, zone) => {
  const late = KNOWN_METHODS.flatMap((method) => {
    const calc = { ...LONDON, method, location: { lat, lng, zone } };
    const days = Array.from({ length: 366 }, (_, day) => dayEvents(addDays('2026-01-01', day), calc));
    return days.flatMap(({ date, isha, maghrib }, at) =>
      at === 365 || (isha < days[at + 1].fajr && isha > maghrib) ? [] : `${method} ${date}`,
    );
  });
  expect(late).toEqual([]);
});
