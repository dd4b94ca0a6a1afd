import { describe, expect, test } from 'vitest';
import { falakGrab } from '@/core/other-devices/falak-grab';
import { falakDialFocus, falakMoonLabel } from '@/core/other-devices/falak-moon';
import type { FardPrayer } from '@/core/prayer/terms';
import {
  falakGemMoment,
  falakGlideAngle,
  falakGrabAt,
  falakHourAngleAt,
  falakOnMoon,
  falakPlacePoint,
  falakRingLine,
  falakRingPoint,
  falakRingSpan,
  falakScrubTime,
  falakSnap,
  onStage,
} from './dial';
import { falakRuleLabels } from './labels';
import { FALAK, falakClipUrl, falakEarthUrl, falakHoldUrl, falakMoonUrl } from './render';
import { aroundNoon } from './sky';

const gem = (prayer: FardPrayer, hourAngle: number) => ({ prayer, hourAngle });
const fit = { scale: 0.36, left: 2, top: -20 };

describe('the ring', () => {
  test('lies around the Earth of the pictures, its noon behind the globe', () => {
    const centre = falakRingPoint(FALAK, 0, 0);
    expect([centre.x, centre.y].map(Math.round)).toEqual(FALAK.earthCentre);
    const noon = falakRingPoint(FALAK, 0);
    expect([noon.x, noon.y]).toEqual([expect.closeTo(560.4, 1), expect.closeTo(469.2, 1)]);
    const at = (angle: number) => falakRingPoint(FALAK, angle);
    expect([0, 90, 180, -90].map((angle) => at(angle).near)).toEqual([false, false, true, true]);
    expect(at(-90).x).toBeGreaterThan(at(0).x);
    expect(at(90).x).toBeLessThan(at(0).x);
    expect(at(180).y).toBeGreaterThan(1000);
  });

  test('is hit at the very hour that was touched, all around', () => {
    for (let hour = -179; hour <= 180; hour += 0.7) {
      const { x, y } = falakRingPoint(FALAK, hour);
      expect(Math.abs(aroundNoon(falakHourAngleAt(FALAK, x, y) - hour))).toBeLessThan(0.0626);
    }
  });

  test('spans from one hour on to another, also across midnight', () => {
    const points = falakRingSpan(FALAK, 170, -170);
    expect(points).toHaveLength(11);
    expect(points[10].x).toBeCloseTo(falakRingPoint(FALAK, -170).x);
    expect(falakRingSpan(FALAK, 10, 10)).toHaveLength(1);
    expect([0.5, 0.75].map((part) => falakGlideAngle(170, -170, part))).toEqual([180, -175]);
  });

  test('snaps to a prayer close by', () => {
    const gems = [gem('asr', 40), gem('maghrib', 45)];
    expect(falakSnap(42.5, gems)).toEqual(gem('maghrib', 45));
    expect(falakSnap(47.6, gems)).toEqual({ hourAngle: expect.closeTo(47.6), prayer: null });
    expect(falakSnap(-179, [gem('isha', 179)])).toEqual(gem('isha', 179));
  });

  test('tells the time', () => {
    const dhuhr = new Date('2026-03-06T12:00Z');
    expect(falakScrubTime(190, dhuhr)).toEqual(new Date('2026-03-06T00:40Z'));
    expect(falakScrubTime(90, dhuhr)).toEqual(new Date('2026-03-06T18:00Z'));
    const start = new Date('2026-03-06T15:00Z');
    const moment = (iqamah: string | null) =>
      falakGemMoment(start, iqamah ? new Date(iqamah) : null, 10, 20 * 60_000)
        .toISOString()
        .slice(11, 16);
    expect([moment(null), moment('2026-03-06T15:30Z')]).toEqual(['15:01', '15:11']);
  });
});

test('a touch takes the nearest gem, then the bead or the ring, else nothing', () => {
  const shape = {
    ring: falakRingLine(FALAK, fit),
    gems: [
      { prayer: 'asr' as const, x: 100, y: 500 },
      { prayer: 'maghrib' as const, x: 130, y: 500 },
    ],
    bead: { x: 300, y: 600 },
  };
  const grab = (x: number, y: number) => {
    const found = falakGrabAt(shape, x, y);
    return found && (found.kind === 'gem' ? found.prayer : found.kind);
  };
  expect(grab(114, 500)).toBe('asr');
  expect(grab(115, 500)).toBe('maghrib');
  expect(grab(300, 630)).toBe('ring');
  expect(grab(300, 631)).toBeNull();
  const [x, y] = shape.ring;
  expect(grab(x, y + 25)).toBe('ring');
  expect(grab(x, y + 40)).toBeNull();
  expect(falakGrabAt({ ...shape, ring: falakRingLine(FALAK, { ...fit, scale: 0 }) }, x, y)).toBeNull();

  const dial = { gems: [gem('asr', 60)], bead: 90 };
  const touch = (angle: number) => falakGrab(FALAK, fit, onStage(falakRingPoint(FALAK, angle), fit), dial);
  expect([60, 120].map(touch)).toEqual([{ kind: 'gem', prayer: 'asr' }, { kind: 'ring' }]);
  expect(falakGrab(FALAK, fit, { x: 0, y: 0 }, dial)).toBeNull();
});

test('the Moon is touched a little beside it as well', () => {
  const moon = { x: 100, y: 200, w: 100, h: 100 };
  const screen = { scale: 0.5, left: 10, top: 0 };
  const touch = (x: number) => falakOnMoon(moon, screen, { x, y: 120 });
  expect([37, 38, 132, 133].map(touch)).toEqual([false, true, true, false]);
  expect(falakOnMoon(null, screen, { x: 60, y: 100 })).toBe(false);
});

test('the Moons go once around the Earth, within the room of the dial', () => {
  expect(FALAK.moon).toHaveLength(180);
  const { dialBox } = FALAK;
  for (const [at, { x, y, w, h }] of FALAK.moon.entries()) {
    expect(x).toBeGreaterThanOrEqual(dialBox.x - 3);
    expect(y).toBeGreaterThanOrEqual(dialBox.y - 3);
    expect(x + w).toBeLessThanOrEqual(dialBox.x + dialBox.w + 3);
    expect(y + h).toBeLessThanOrEqual(dialBox.y + dialBox.h + 3);
    const next = FALAK.moon[(at + 1) % 180];
    expect(Math.hypot(next.x - x, next.y - y)).toBeLessThan(30);
    const focus = falakDialFocus(FALAK, at);
    expect([focus.x <= x, focus.y <= y, focus.x + focus.w >= x + w, focus.y + focus.h >= y + h]).toEqual([
      ...[true, true, true, true],
    ]);
  }
  expect([0, 45, 90, 135].map((at) => FALAK.moon[at])).toEqual([
    { x: 587, y: 359, w: 119, h: 120 },
    { x: 107, y: 831, w: 116, h: 116 },
    { x: 322, y: 1270, w: 135, h: 136 },
    { x: 895, y: 732, w: 142, h: 140 },
  ]);
});

test('a place stands under its own hour, and is hidden behind the globe at noon', () => {
  expect(falakPlacePoint(FALAK, 0, -30).near).toBe(false);
  const night = falakPlacePoint(FALAK, 180, 51.5);
  expect(night.near).toBe(true);
  expect(night.y).toBeLessThan(falakPlacePoint(FALAK, 180, -34).y);
});

test("names stand beside the gems at the globe's sides, and above or below the others", () => {
  const centre = { x: 200, y: 300 };
  const place = (...gems: [number, number][]) =>
    falakRuleLabels(
      gems.map(([x, y]) => ({ x, y })),
      centre,
      FALAK.labels.halfWidth * 0.4,
      FALAK.labels,
      0.4,
    );
  expect(place([100, 300], [250, 200], [250, 420])).toEqual([
    { x: expect.closeTo(91.6), y: 300, align: 'right' },
    { x: 250, y: expect.closeTo(175.2), align: 'center' },
    { x: 250, y: expect.closeTo(444.8), align: 'center' },
  ]);
  expect(place([320, 300], [330, 320]).map(({ y }) => y)).toEqual([300, 336]);
});

test("the Moon's name stands over it, under it, or on its roomier side", () => {
  const moon = (x: number, y: number) => ({ x, y, w: 40, h: 40 });
  const place = (x: number, y: number, lowest?: number) =>
    falakMoonLabel(moon(x, y), 300, 0, 400, 100, 6, lowest, 20);
  expect(place(180, 100)).toEqual({ x: 200, y: 94, above: true, beside: false });
  expect(place(0, 400)).toEqual({ x: 62, y: 446, above: false, beside: false });
  expect(place(100, 400, 460)).toEqual({ x: 196, y: 420, above: false, beside: true });
  expect(place(300, 400, 460)).toEqual({ x: 244, y: 420, above: false, beside: true });
});

test('the pictures have their addresses', () => {
  const path = (url: string) => url.replace(FALAK.base, '');
  expect(path(falakEarthUrl(FALAK, 5))).toBe('/earth/d-18/g005.jpg');
  expect(path(falakMoonUrl(FALAK, 7))).toBe('/moon180/m007.png');
  expect(path(falakHoldUrl(FALAK, 'maghrib'))).toBe('/dive/maghrib.jpg');
  expect(path(falakClipUrl(FALAK, 'fajr', 'dives/north'))).toBe('/dives/north/fajr.mp4');
});
