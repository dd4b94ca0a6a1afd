import { expect, test } from 'vitest';
import { clockOf, stepHour, stepMinute, typedDigits, typedFace, typedTime, withHalf } from './time-field';

const minute = (clock: string) => Number(clock.slice(0, 2)) * 60 + Number(clock.slice(3));
const written = (at: number) => `${clockOf(at, false).hour.padStart(2, '0')}:${clockOf(at, false).minute}`;

test.each([
  ['13:03', 1, false, '13:05'],
  ['13:03', -1, false, '13:00'],
  ['13:05', -1, false, '13:00'],
  ['13:58', 1, false, '13:00'],
  ['13:00', -1, false, '13:55'],
  ['13:59', 1, true, '13:00'],
  ['13:07', -1, true, '13:06'],
])('minutes from %s by %i, held: %s, give %s', (from, delta, held, to) =>
  expect(written(stepMinute(minute(from), delta, held))).toBe(to),
);

test('hours run over midnight, and halves keep the face of the clock', () => {
  expect([stepHour(minute('23:30'), 1), stepHour(minute('00:30'), -1)].map(written)).toEqual([
    '00:30',
    '23:30',
  ]);
  expect([withHalf(minute('13:15'), false), withHalf(minute('00:15'), true)].map(written)).toEqual([
    '01:15',
    '12:15',
  ]);
  expect(clockOf(minute('00:05'), true)).toEqual({ hour: '12', minute: '05', pm: false });
});

test('every time can be typed as it is written', () => {
  for (const halves of [true, false]) {
    for (let at = 0; at < 1440; at++) {
      const { hour, minute } = clockOf(at, halves);
      expect(typedTime(typedDigits(`${hour}:${minute}`), at, halves), `${hour}:${minute}`).toBe(at);
    }
  }
});

test.each([
  ['5', '05:00', '17:00'],
  ['12', '00:00', '12:00'],
  ['54', null, null], // the minutes have begun
  ['130', '01:30', '13:30'],
  ['0545', '05:45', '17:45'],
  ['17.45', '17:45', '17:45'], // only one half of the day has this hour
  ['0010', '00:10', '00:10'],
  ['٥٤٥', '05:45', '17:45'],
  ['195', null, null], // on the way to 19:55
  ['', null, null],
])(
  '"%s" on a clock of twelve hours is %s in the morning, %s in the afternoon',
  (text, morning, afternoon) => {
    const typed = ['09:00', '21:00'].map((now) => typedTime(typedDigits(text), minute(now), true));
    expect(typed.map((at) => (at === null ? null : written(at)))).toEqual([morning, afternoon]);
  },
);

test('what no time begins with is no part of one', () =>
  expect(['97', '57', '2500', '1260', '24'].map((digits) => typedFace(digits) !== null)).toEqual([
    false,
    false,
    false,
    false,
    true,
  ]));
