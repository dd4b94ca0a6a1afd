import { expect, test } from 'vitest';
import {
  clockOf,
  firstTwoDigits,
  invalidParts,
  isHourComplete,
  parseTime,
  stepHour,
  stepMinute,
  toTimeFields,
  withHalf,
} from './time-field';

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

test('every time stands in the field as it is read from it', () => {
  for (const halves of [true, false]) {
    for (let at = 0; at < 1440; at++) expect(parseTime(toTimeFields(at, halves, true), halves)).toBe(at);
  }
});

const typed = (text: string, pm: boolean) => {
  const [hour, minute = ''] = text.split(':');
  return { hour: firstTwoDigits(hour), minute: firstTwoDigits(minute), pm };
};

test.each([
  ['5', '05:00', '17:00', '05:00'],
  ['12:30', '00:30', '12:30', '12:30'],
  ['1:5', '01:05', '13:05', '01:05'],
  ['٥:٤٥', '05:45', '17:45', '05:45'],
  ['', null, null, null],
  ['0:10', 'hour', 'hour', '00:10'],
  ['17:45', 'hour', 'hour', '17:45'],
  ['24:00', 'hour', 'hour', 'hour'],
  [':30', 'hour', 'hour', 'hour'],
  ['7:75', 'minute', 'minute', 'minute'],
])('"%s" is %s in the morning, %s in the afternoon, and %s on a clock of 24 hours', (text, ...expected) => {
  const clocks = [
    [typed(text, false), true],
    [typed(text, true), true],
    [typed(text, true), false],
  ] as const;
  const read = clocks.map(([fields, halves]) => {
    const time = parseTime(fields, halves);
    if (time !== undefined) return time === null ? null : written(time);
    const wrong = invalidParts(fields, halves);
    return (['hour', 'minute'] as const).filter((part) => wrong[part]).join();
  });
  expect(read).toEqual(expected);
});

test('the minutes are next once no digit can follow the hour', () => {
  const next = (halves: boolean) => ['1', '2', '3', '10'].filter((hour) => isHourComplete(hour, halves));
  expect([next(true), next(false)]).toEqual([
    ['2', '3', '10'],
    ['3', '10'],
  ]);
});
