import { expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { masjidOf } from '@/core/document/masjid';
import { toCalcSettings } from '@/core/document/updaters';
import { computePrayerContext } from '@/core/prayer/context';
import { movePhoneTo } from '@/core/test-setup';
import { falakRingPoint, onStage } from './dial';
import { draggedMoment, tappedMoment } from './preview';
import { FALAK } from './render';
import { falakHourAngle } from './sky';

movePhoneTo('Europe/London');

const settings: Settings = {
  ...defaultSettings(),
  location: { label: 'London', lat: 51.5, lng: -0.12, zone: 'Europe/London' },
  school: 'shafii',
  masjid: masjidOf({ iqamah: { fajr: { mode: 'after', minutes: 35 }, asr: { mode: 'after', minutes: 10 } } }),
};
const context = computePrayerContext(new Date('2026-01-14T13:00'), toCalcSettings(settings));
const clock = (at: Date) => at.toTimeString().slice(0, 8);

test.each([
  ['fajr', '06:00', '06:16:00'], // 20 minutes before the iqamah, and one more
  ['asr', '14:01', '14:02:00'], // the window never opens before the prayer begins
  ['maghrib', '16:19', '16:20:00'], // no iqamah: a sample of one is 10 minutes away
] as const)('a tap on %s, which begins at %s, shows %s', (prayer, begins, shown) => {
  expect(clock(context.today[prayer]).slice(0, 5)).toBe(begins);
  expect(clock(tappedMoment(prayer, context, settings))).toBe(shown);
});

test('the bead stops at a prayer close by, and elsewhere at whole minutes', () => {
  const { dhuhr, asr } = context.today;
  const fit = { scale: 0.36, left: 2, top: -20 };
  const gems = [{ prayer: 'asr' as const, hourAngle: falakHourAngle(asr, dhuhr) }];
  const dragTo = (time: string) => {
    const point = onStage(falakRingPoint(FALAK, falakHourAngle(new Date(`2026-01-14T${time}`), dhuhr)), fit);
    return draggedMoment({ render: FALAK, fit, gems }, point, dhuhr);
  };
  expect(dragTo('14:09')).toEqual({ prayer: 'asr', at: asr, hourAngle: gems[0].hourAngle });
  const between = dragTo('15:30');
  expect(between.prayer).toBeNull();
  expect(Number(between.at) % 60_000).toBe(0);
  expect(Math.abs(Number(between.at) - Number(new Date('2026-01-14T15:30')))).toBeLessThanOrEqual(60_000);
});
