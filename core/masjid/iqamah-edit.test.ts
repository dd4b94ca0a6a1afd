import { expect, test } from 'vitest';
import { sheetStart, sheetValue, withJumuah, withJumuahPart, withLabels } from './iqamah-edit';

const [khutbah, prayer] = [780, 810];

test('time and offset both survive a look at the other', () => {
  expect(sheetStart('maghrib', null)).toEqual({ mode: 'after', at: 1080, after: 5 });
  const draft = sheetStart('isha', { mode: 'after', minutes: 25 });
  expect(sheetValue({ ...draft, mode: 'at' })).toEqual({ mode: 'at', minutes: 1200 });
  expect(sheetValue(draft)).toEqual({ mode: 'after', minutes: 25 });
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
