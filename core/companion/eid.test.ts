import { describe, expect, test } from 'vitest';
import type { Settings } from '@/core/document/document';
import { masjidOf, masjidToday } from '@/core/document/masjid';
import { eidVenue, fridayOf } from '@/core/document/masjid-times';
import { createI18n } from '@/core/text/i18n';
import {
  chooseEidSessionIn,
  eidDayChoices,
  eidDayLabel,
  eidDirectionsUrl,
  eidSheetView,
  masjidEidView,
} from './eid';
import { eidNearShows, eidNearYou } from './eid-near';
import { at, from, inChicago } from './sample';

// The calendar has Eid al-Fitr 1447 on Friday 2026-03-20, and Eid al-Adha on Wednesday 2026-05-27.

const i18n = createI18n('en-US');
const park = { name: 'Lake Park', address: '3700 Morgan Dr', lat: 41.9, lng: -87.6, outdoor: true };
const masjid = (eid: object, rest: object = {}) => {
  const { sessions = [], going = 0 } = eid as { sessions?: { prayer: number }[]; going?: number };
  return masjidOf({ eidPrayer: sessions[going]?.prayer ?? null, eid, ...rest });
};
const three = { sessions: [{ prayer: 450 }, { prayer: 510, venue: park }, { prayer: 570, label: 'Late' }] };
const following = (eid: object, more: Partial<Settings> = {}) =>
  inChicago({ masjid: masjid(eid), friday: fridayOf({ masjid: 'Downtown' }), ...more });

describe('the Eid of a masjid', () => {
  test('asks which prayer the user goes to, and remembers it', () => {
    const now = at('2026-03-10', 12);
    const asked = masjidEidView(following(three), 'Downtown', now, i18n);
    expect(asked).toMatchObject({
      heading: 'Eid al-Fitr',
      title: 'Eid al-Fitr · Friday, March 20',
      status: 'Expected. Downtown will confirm the day and the time.',
      ask: 'Which one are you going to?',
      none: '',
      place: null,
    });
    expect(asked?.sessions.map(({ going, venue }) => [going, venue])).toEqual([
      [true, ''],
      [false, 'Lake Park'],
      [false, ''],
    ]);

    const chosen = chooseEidSessionIn(following(three), false, 1);
    const view = masjidEidView(chosen, 'Downtown', now, i18n);
    expect(view?.ask).toBe('You chose 8:30 AM Chicago time. Your reminder follows it.');
    expect(view?.place).toMatchObject({ line: 'At Lake Park, outdoors', point: { lat: 41.9, lng: -87.6 } });
    expect(chooseEidSessionIn(chosen, false, 1)).toBe(chosen);
  });

  test('is that of today’s masjid while the user prays there', () => {
    const away = {
      id: 'mke',
      name: 'Milwaukee',
      lat: 43,
      lng: -87.9,
      until: '2026-03-21',
      masjid: masjid(three),
    };
    const settings = following({ sessions: [{ prayer: 480 }] }, { masjidToday: masjidToday(away) });
    const now = at('2026-03-19', 12);
    expect(eidSheetView(now, settings, i18n)).toMatchObject({ forToday: true, sessions: [{}, {}, {}] });
    const chosen = chooseEidSessionIn(settings, true, 2);
    expect(chosen.masjid).toBe(settings.masjid);
    expect(eidSheetView(now, chosen, i18n)?.sessions.map(({ going }) => going)).toEqual([false, false, true]);
  });

  test('has no times while the masjid’s are those of another Eid', () => {
    const announced = { occasion: 'adha', year: 1446, day: null };
    const view = masjidEidView(following({ ...three, announced }), '', at('2026-03-10', 12), i18n);
    expect(view).toMatchObject({ sessions: [], none: 'Your masjid has not given its Eid prayer times yet.' });
    expect(masjidEidView(following({}), '', at('2026-07-10', 12), i18n)).toBeNull();
    expect(masjidEidView(following(three), '', at('2026-07-10', 12), i18n)?.heading).toBe('Eid prayers');
  });
});

test.each([
  ['four days before', at('2026-03-16', 12), three, false],
  ['three days before', at('2026-03-17', 12), three, true],
  ['until half an hour after the last prayer', at('2026-03-20', 9, 59), three, true],
  ['from then on', at('2026-03-20', 10), three, false],
  ['without prayers until dhuhr', from('2026-03-20', 'dhuhr', -1), {}, true],
  ['and no longer', from('2026-03-20', 'dhuhr'), {}, false],
])('the home tells of Eid %s', (_, now, eid, shows) => {
  expect(eidSheetView(now, following(eid), i18n) !== null).toBe(shows);
});

test('the home doesn’t show Eid to a user who is far from their masjid', () => {
  const place = { id: 'x', name: 'Far', lat: 30, lng: 30, address: '', website: null };
  const travelling = { followLocation: true, masjid: masjid(three, { place }) };
  expect(eidSheetView(at('2026-03-19', 12), following({}, travelling), i18n)).toBeNull();
  expect(eidSheetView(at('2026-03-19', 12), inChicago(), i18n)).toBeNull();
});

test('a masjid can announce the expected day or one beside it', () => {
  const announced = { occasion: 'adha', year: 1447, day: '2026-05-28' };
  const choices = eidDayChoices(at('2026-05-01', 12), following({ announced }));
  expect(choices).toMatchObject({ occasion: 'adha', year: 1447, expected: '2026-05-27' });
  expect(choices?.days.map((day) => eidDayLabel(day, i18n))).toEqual([
    'Tue, May 26',
    'Wed, May 27',
    'Thu, May 28',
  ]);
});

test('directions lead to the point, else to the address', () => {
  const place = { line: '', notes: '', address: '  1 Main St \ud83d ', point: null };
  expect(eidDirectionsUrl(place, 'android')).toMatch(/\/maps\/dir\/\?api=1&destination=1%20Main%20St$/);
  expect(eidDirectionsUrl({ ...place, point: { lat: 51.5, lng: -0.12 } }, 'ios')).toMatch(
    /\/\?daddr=51\.5,-0\.12$/,
  );
  expect(eidDirectionsUrl({ ...place, address: ' ' }, 'android')).toBeNull();
});

describe('Eid near you', () => {
  const settings = inChicago();
  const now = at('2026-03-18', 12);
  const here = { lat: 41.88, lng: -87.63 };
  const own = (name: string, eid: object, point = here) => ({ key: name, name, masjid: masjid(eid), point });
  const inPark = (prayer: number, more: object = {}) => ({
    sessions: [{ prayer, venue: eidVenue({ ...park, ...more }) }],
  });

  test('masjids that pray together share a row', () => {
    const rows = eidNearYou(
      [
        own('Far', { sessions: [{ prayer: 480 }] }, { lat: 42.5, lng: -87.6 }),
        own('North', inPark(510)),
        own('South', inPark(480, { name: 'The meadow', lat: 41.9007 })),
        own('West', inPark(510, { name: 'LAKE PARK', lat: 41.95 })),
      ],
      here,
      now,
      settings,
      i18n,
    );
    expect(rows.map(({ title, detail }) => [title, detail])).toEqual([
      ['Lake Park', 'North and 2 more · 8:00 AM · 8:30 AM · outdoors'],
      ['Far', '8:00 AM'],
    ]);
  });

  test('two masjids of one name in different places stay two', () => {
    const eid = { sessions: [{ prayer: 480 }] };
    const namesakes = [own('Noor', eid), own('Noor', eid, { lat: 42, lng: -87.6 })];
    expect(eidNearYou(namesakes, here, now, settings, i18n)).toHaveLength(2);
  });

  test.each([
    ['2026-03-08', false],
    ['2026-03-09', true], // 20 Ramadan
    ['2026-03-20', true],
    ['2026-03-21', false],
    ['2026-05-18', true], // 1 Dhu al-Hijjah
    ['2026-05-28', false],
  ])('shows on %s: %s', (date, shows) => {
    expect(eidNearShows(at(date, 12), settings)).toBe(shows);
  });
});
