import { describe, expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { masjidOf } from '@/core/document/masjid';
import { fridayOf } from '@/core/document/masjid-times';
import { toCalcSettings } from '@/core/document/updaters';
import { computePrayerContext } from '@/core/prayer/context';
import { movePhoneTo } from '@/core/test-setup';
import { createI18n } from '@/core/text/i18n';
import { falakHome, gemsAsOnRail } from './home';
import {
  falakEarthFrame,
  falakEarthSet,
  falakGha,
  falakHourAngle,
  falakMoonElongation,
  falakMoonIndex,
  falakSunDeclination,
} from './sky';
import { falakBeginMoment, falakMomentView, falakView } from './view';

const i18n = createI18n('en-GB', undefined, { clock: '24' });
movePhoneTo('Europe/London');

const iqamah = {
  fajr: { mode: 'after', minutes: 35 },
  asr: { mode: 'after', minutes: 10 },
} as const;
const settings: Settings = {
  ...defaultSettings(),
  location: { label: 'London', lat: 51.5, lng: -0.12, zone: 'Europe/London' },
  school: 'shafii',
  masjid: masjidOf({ iqamah }),
};
const contextAt = (time: string, of = settings) => computePrayerContext(new Date(time), toCalcSettings(of));

/** All words of the view in one line. */
function wordsAt(time: string, options = {}, of = settings) {
  const view = falakView(contextAt(time, of), of, i18n, options);
  const line = view.line.map(({ text }) => text).join('');
  const window =
    view.stage === 'window' && `${Math.round(view.progress * 100)} % of ${view.windowMinutes} min`;
  return [
    `${view.label} ${view.name}`,
    `${view.beginsLabel} ${view.begins}`,
    view.iqamah && `${view.iqamahLabel} ${view.iqamah}${view.iqamahLive ? '!' : ''}`,
    line,
    window,
  ]
    .filter(Boolean)
    .join(' | ');
}

describe('the words', () => {
  // Fajr at 06:00 with its iqamah at 06:35, asr at 14:01 with its iqamah at 14:11.
  test.each([
    ['2026-01-14T05:40', 'NEXT Fajr | BEGINS 06:00 | IQAMAH 06:35! | Fajr begins in 20 min'],
    ['2026-01-14T06:14', 'NOW Fajr | BEGAN 06:00 | IQAMAH 06:35! | Iqamah in 21 min'],
    ['2026-01-14T06:25', 'NOW Fajr | BEGAN 06:00 | IQAMAH 06:35! | Iqamah in 10 min | 50 % of 20 min'],
    ['2026-01-14T14:06', 'NOW Asr | BEGAN 14:01 | IQAMAH 14:11! | Iqamah in 5 min | 50 % of 10 min'],
    ['2026-01-14T14:12:59.999', 'NOW Asr | BEGAN 14:01 | IQAMAH 14:11! | Iqamah now | 100 % of 10 min'],
    ['2026-01-14T14:13', 'NOW Asr | BEGAN 14:01 | IQAMAH 14:11 | Maghrib begins in 2h 06m'],
    ['2026-01-14T16:30', 'NOW Maghrib | BEGAN 16:19 | Isha begins in 1h 43m'],
  ])('at %s', (time, words) => expect(wordsAt(time)).toBe(words));

  test('without a dive there is no window, but the iqamah is shown all the same', () => {
    expect(wordsAt('2026-01-14T14:06', { dive: false })).toBe(
      'NOW Asr | BEGAN 14:01 | IQAMAH 14:11! | Iqamah in 5 min',
    );
    expect(wordsAt('2026-01-14T14:12', { dive: false })).toContain('Maghrib begins');
  });

  test('a prayer without an iqamah can show a sample of one', () => {
    const sampleIqamahMinutes = 10;
    expect(wordsAt('2026-01-14T16:20', { sampleIqamahMinutes })).toBe(
      'NOW Maghrib | BEGAN 16:19 | IQAMAH (SAMPLE) 16:29! | Iqamah in 9 min | 10 % of 10 min',
    );
    expect(wordsAt('2026-01-14T14:06', { sampleIqamahMinutes })).toContain('IQAMAH 14:11!');
  });

  test("on Friday it is jumu'ah", () => {
    const friday = fridayOf({ masjid: '', sessions: [{ khutbah: 750, prayer: 780 }] });
    const at = (time: string) => wordsAt(`2026-01-16T${time}`, {}, { ...settings, friday });
    expect(at('12:20')).toContain('JUMU’AH 12:30! | Jumu’ah in 10 min');
    expect(at('12:31')).toContain('Jumu’ah now');
  });

  test('as a prayer begins, the whole time until its iqamah is shown, and only once', () => {
    const context = contextAt('2026-01-14T06:00:30');
    const view = falakMomentView(context, settings, i18n);
    expect(view).toMatchObject({ stage: 'window', windowMinutes: 35, progress: expect.closeTo(0.014, 2) });
    const gate = { inView: true, sheetUp: false, timesOpen: false, played: '' };
    const moment = falakBeginMoment(context, gate);
    expect(moment).toMatchObject({ prayer: 'fajr' });
    expect(falakBeginMoment(context, { ...gate, played: moment?.key ?? '' })).toBeNull();
    expect(falakBeginMoment(context, { ...gate, sheetUp: true })).toBeNull();
    expect(falakBeginMoment(contextAt('2026-01-14T06:02'), gate)).toBeNull();
  });
});

describe('the sky', () => {
  const day = (time: string) => new Date(`${time}Z`);

  test('each prayer has its hour on the ring', () => {
    const { gems, cityHourAngle } = falakView(contextAt('2026-01-14T13:11'), settings, i18n);
    expect(gems.map(({ prayer, hourAngle }) => [prayer, Math.round(hourAngle)])).toEqual([
      ['fajr', -93],
      ['dhuhr', 0],
      ['asr', 28],
      ['maghrib', 62],
      ['isha', 91],
    ]);
    expect(cityHourAngle).toBeCloseTo(15, 0);
    const dhuhr = day('2026-01-14T12:00');
    expect(falakHourAngle(day('2026-01-15T00:00'), dhuhr)).toBe(180);
    expect(falakHourAngle(day('2026-01-15T00:01'), dhuhr)).toBe(-179.75);
  });

  test('the Earth is turned so that the place lies under its own hour', () => {
    expect([0, -0.1, 357.5, 2.5, 215].map((angle) => falakEarthFrame(falakGha(angle, 0)))).toEqual([
      0, 0, 0, 5, 215,
    ]);
    expect(falakGha(10, 100)).toBe(270);
  });

  test('the Sun goes south and north through the year', () => {
    const declination = (date: string) => falakSunDeclination(day(`2024-${date}T00:00`));
    for (const [date, degrees] of [
      ['01-01', -23.09],
      ['03-20', -0.93],
      ['06-21', 23.44],
      ['11-01', -15.2],
    ] as const)
      expect(declination(date)).toBeCloseTo(degrees, 1);
    expect([-23.09, -3, 3, 23.44, -15.2].map(falakEarthSet)).toEqual([-24, 0, 6, 24, -18]);
  });

  test.each([
    ['2026-02-17T12:01', 0],
    ['2026-03-03T11:38', 180],
    ['2024-04-08T18:21', 0],
    ['2025-09-07T18:09', 180],
  ])('the almanac has the Moon of %s at %i degrees from the Sun', (time, degrees) => {
    const away = (falakMoonElongation(day(time)) - degrees + 540) % 360;
    expect(Math.abs(away - 180)).toBeLessThan(0.5);
    expect(falakMoonIndex(falakMoonElongation(day(time)))).toBe(degrees / 2);
  });
});

describe('the falak on the home', () => {
  const chicago: Settings = {
    ...settings,
    location: { label: 'Chicago', lat: 41.85, lng: -87.65, zone: 'America/Chicago' },
  };
  const nothing = { preview: null, moment: null, inRegion: true };
  const home = (time: string, asked: Partial<Parameters<typeof falakHome>[3]>) =>
    falakHome(contextAt(time, chicago), chicago, i18n, { ...nothing, ...asked });
  const tap = (time: string) => ({ preview: { kind: 'tap' as const, id: 7, at: new Date(time) } });

  test('by itself it shows now, and never dives', () => {
    const at = '2026-01-14T12:05Z'; // five minutes before fajr's iqamah would open a window
    expect(home(at, {})).toMatchObject({
      ownWords: false,
      previewTime: null,
      dive: '',
      view: { stage: 'dial' },
    });
  });

  test('a tap on a prayer dives in a region, and elsewhere only looks there', () => {
    const now = '2026-01-14T18:00Z';
    const maghrib = tap('2026-01-14T22:46Z');
    expect(home(now, maghrib)).toMatchObject({
      ownWords: true,
      previewTime: 'Preview · 22:46',
      dive: 'maghrib 7',
      view: { prayer: 'maghrib', iqamahLabel: 'IQAMAH (SAMPLE)', stage: 'window' },
    });
    const outside = home(now, { ...maghrib, inRegion: false });
    expect(outside).toMatchObject({ ownWords: true, dive: '', view: { prayer: 'maghrib', stage: 'dial' } });
    expect(outside.earthNow).not.toBe(outside.view.earthFrame);
  });

  test('its gems have the states of the rail', () => {
    const { gems } = home('2026-01-14T18:00Z', {}).view;
    const rail = [{ prayer: 'dhuhr' as const, state: 'past' as const }];
    const states = gemsAsOnRail(gems, rail).map(({ state }) => state);
    expect(states).toEqual(gems.map(({ prayer, state }) => (prayer === 'dhuhr' ? 'past' : state)));
    expect(gems[1].state).not.toBe('past');
  });

  test('a dragged hour never dives', () => {
    const at = new Date('2026-01-14T22:46Z');
    const dragged = home('2026-01-14T18:00Z', { preview: { kind: 'drag', hourAngle: 73, at } });
    expect(dragged).toMatchObject({ ownWords: true, dive: '', view: { prayer: 'maghrib', stage: 'dial' } });
    expect(dragged.moonDay).toBe('Moon · day 25');
  });
});
