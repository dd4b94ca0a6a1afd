import { DAY_MS } from '@/core/numbers';
import { mod } from '@/core/stage/turn';

// Where Sun and Moon stand. All angles are in degrees; an hour angle is 0 at the day's dhuhr, and 360 a whole day.

const YEAR_DAYS = 365.24;
const TILT = 23.44;

/** The steps in which the pictures were drawn: the Earth's turn, its seasons, the Moon's distance from the Sun. */
export const FALAK_FRAME_DEGREES = 5;
export const FALAK_SEASON_DEGREES = 6;
export const FALAK_MOON_DEGREES = 2;
export const FALAK_MOON_COUNT = 180;

const sin = (degrees: number) => Math.sin((degrees * Math.PI) / 180);
const cos = (degrees: number) => Math.cos((degrees * Math.PI) / 180);
/** To the nearest whole number, halves upwards, and never -0. */
const nearest = (value: number) => Math.floor(value + 0.5) || 0;

/** Above -180, up to 180. */
export function aroundNoon(angle: number): number {
  'worklet';
  const positive = ((angle % 360) + 360) % 360;
  return positive > 180 ? positive - 360 : positive;
}

export const falakHourAngle = (instant: Date, dhuhr: Date): number =>
  aroundNoon(((Number(instant) - Number(dhuhr)) / DAY_MS) * 360);

/** The Sun's hour angle at Greenwich, from the one at a place. */
export const falakGha = (cityHourAngle: number, longitude: number): number =>
  mod(cityHourAngle - longitude, 360);

/** The number of the Earth's picture: 0, 5 … 355. */
export const falakEarthFrame = (gha: number): number =>
  mod(nearest(gha / FALAK_FRAME_DEGREES) * FALAK_FRAME_DEGREES, 360);

export function falakSunDeclination(instant: Date): number {
  const days = (Number(instant) - Date.UTC(instant.getUTCFullYear(), 0, 1)) / DAY_MS;
  return -TILT * cos((360 / YEAR_DAYS) * (days + 10));
}

/** The season's set of pictures: -24, -18 … 24. */
export const falakEarthSet = (declination: number): number =>
  Math.min(24, Math.max(-24, nearest(declination / FALAK_SEASON_DEGREES) * FALAK_SEASON_DEGREES));

/** How far the Moon stands from the Sun: 0 new, 90 first quarter, 180 full. */
export function falakMoonElongation(instant: Date): number {
  const centuries = (Number(instant) / DAY_MS + 2_440_587.5 - 2_451_545) / 36_525;
  const elongation = 297.850_192_1 + 445_267.111_403_4 * centuries;
  const sun = 357.529_109_2 + 35_999.050_290_9 * centuries;
  const moon = 134.963_396_4 + 477_198.867_505_5 * centuries;
  const uneven =
    6.289 * sin(moon) +
    1.274 * sin(2 * elongation - moon) +
    0.658 * sin(2 * elongation) +
    0.214 * sin(2 * moon) -
    0.186 * sin(sun);
  const sunUneven = 1.915 * sin(sun) + 0.02 * sin(2 * sun);
  return mod(elongation + uneven - sunUneven, 360);
}

/** The number of the Moon's picture: 0 new, 90 full. */
export const falakMoonIndex = (elongation: number): number =>
  mod(nearest(elongation / FALAK_MOON_DEGREES), FALAK_MOON_COUNT);
