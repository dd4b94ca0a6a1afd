import { expect, test } from 'vitest';
import {
  firstIqamah,
  sheetStart,
  sheetValue,
  soonAfter,
  withJumuah,
  withJumuahPart,
  withLabels,
} from './iqamah-edit';
import { inLondon } from './sample';

const [khutbah, prayer] = [780, 810];

test('switching between time and offset keeps both', () => {
  expect(sheetStart('maghrib', null, 1080)).toEqual({ mode: 'after', at: 1080, after: 5 });
  const draft = sheetStart('isha', { mode: 'after', minutes: 25 }, 1200);
  expect(sheetValue({ ...draft, mode: 'at' })).toEqual({ mode: 'at', minutes: 1200 });
  expect(sheetValue(draft)).toEqual({ mode: 'after', minutes: 25 });
});

test.each([
  ['2026-01-15', '20:00', '18:15'],
  ['2026-06-21', '22:30', '22:30'], // long after eight
])('on %s isha begins at %s, and taraweeh is looked for from %s', (date, isha, taraweeh) => {
  const [settings, now] = [inLondon(), new Date(`${date}T12:00Z`)];
  const times = [firstIqamah('isha', settings, now), soonAfter('isha', settings, now) ?? 0];
  expect(times.map((at) => `${Math.floor(at / 60)}:${String(at % 60).padStart(2, '0')}`)).toEqual([
    isha,
    taraweeh,
  ]);
});

test.each([
  [
    'a later khutbah takes the prayer along',
    { khutbah, prayer },
    'khutbah',
    825,
    { khutbah: 825, prayer: 825 },
  ],
  ['an earlier prayer the khutbah', { khutbah, prayer }, 'prayer', 770, { khutbah: 770, prayer: 770 }],
  ['one alone moves alone', { khutbah, prayer: null }, 'khutbah', 825, { khutbah: 825, prayer: null }],
] as const)('%s', (_, times, part, at, expected) => expect(withJumuah(times, part, at)).toEqual(expected));

test.each([
  [{ khutbah: 795, prayer: null }, 'prayer', true, { khutbah: 795, prayer: 825 }],
  [{ khutbah: null, prayer: 10 }, 'khutbah', true, { khutbah: 0, prayer: 10 }],
  [{ khutbah, prayer }, 'khutbah', false, { khutbah: null, prayer }],
  [{ khutbah, prayer: null }, 'khutbah', false, { khutbah, prayer: null }],
] as const)('from %j the %s on: %s gives %j', (times, part, on, expected) =>
  expect(withJumuahPart(times, part, on)).toEqual(expected),
);

test('sessions keep their names when another one goes or comes', () => {
  const [early, main] = [
    { khutbah: 750, prayer: null, label: 'Early' },
    { khutbah: 800, prayer: null, label: 'Main' },
  ];
  const names = (...edited: { khutbah: number; prayer: null }[]) =>
    withLabels(edited, [early, main]).map(({ label }) => label);
  expect(names(main)).toEqual(['Main']);
  expect(names(early, { khutbah: 815, prayer: null })).toEqual(['Early', 'Main']);
  expect(names({ khutbah: 700, prayer: null }, early, main)).toEqual(['', 'Early', 'Main']);
});
