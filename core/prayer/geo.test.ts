import { expect, test } from 'vitest';
import { qiblaFromHeading } from '@/core/other-devices/qibla-pointer';
import { distanceKm, initialBearing, KAABA, normalizeDegrees, qibla } from './geo';

const RAD = Math.PI / 180;

test.each([
  [-30, 330],
  [720, 0],
  [-1e-20, 0],
  [359.5, 359.5],
])('%d° is the direction %d°', (angle, direction) => {
  expect(normalizeDegrees(angle)).toBe(direction);
});

test('distances and first bearings on the globe', () => {
  const origin = { lat: 0, lng: 0 };
  expect(distanceKm(KAABA, KAABA)).toBe(0);
  expect(distanceKm(origin, { lat: 0, lng: 180 })).toBeCloseTo(20_015.114, 2);
  expect(initialBearing(origin, { lat: 0, lng: 90 })).toBeCloseTo(90);
  expect(initialBearing({ lat: 10, lng: 0 }, origin)).toBeCloseTo(180);
});

// Twice a year the sun stands over the Kaaba, and its direction is then that of the qibla.
test.each([
  ['Istanbul', 41.014, 28.95],
  ['Jakarta', -6.215, 106.845],
  ['Cape Town', -33.926, 18.423],
])('in %s the qibla is where the sun stands at noon of Makkah', (_, lat, lng) => {
  for (const moment of ['2024-05-27T09:18:00Z', '2024-07-15T09:27:00Z']) {
    const sun = sunAt(new Date(moment));
    const hourAngle = (lng - sun.lng) * RAD;
    const azimuth = Math.atan2(
      -Math.sin(hourAngle),
      Math.cos(lat * RAD) * Math.tan(sun.lat * RAD) - Math.sin(lat * RAD) * Math.cos(hourAngle),
    );
    const { bearing } = qibla({ lat, lng });
    expect(Math.abs((bearing ?? NaN) - normalizeDegrees(azimuth / RAD))).toBeLessThan(0.3);
  }
});

test('the qibla from Chicago, and on the doorstep of the Kaaba', () => {
  const { bearing, distanceKm: km } = qibla({ lat: 41.85, lng: -87.65 });
  expect(bearing).toBeCloseTo(48.66, 2);
  expect(km).toBeCloseTo(11_149.1, 1);
  expect(qibla(KAABA)).toEqual({ bearing: null, distanceKm: 0 });
  expect(qibla({ ...KAABA, lat: KAABA.lat + 0.0001 }).bearing).toBe(180);
  expect(qiblaFromHeading(48.66, 350)).toBeCloseTo(58.66);
});

/** Where the sun stands in the zenith, by the astronomical almanac's short formula. */
function sunAt(instant: Date) {
  const days = instant.getTime() / 86_400_000 - 10_957.5;
  const anomaly = (357.529 + 0.98560028 * days) * RAD;
  const mean = 280.459 + 0.98564736 * days;
  const longitude = (mean + 1.915 * Math.sin(anomaly) + 0.02 * Math.sin(2 * anomaly)) * RAD;
  const tilt = (23.439 - 0.00000036 * days) * RAD;
  const ascension = Math.atan2(Math.cos(tilt) * Math.sin(longitude), Math.cos(longitude)) / RAD;
  const sidereal = 280.46061837 + 360.98564736629 * days;
  const lng = normalizeDegrees(ascension - sidereal + 180) - 180;
  return { lat: Math.asin(Math.sin(tilt) * Math.sin(longitude)) / RAD, lng };
}
