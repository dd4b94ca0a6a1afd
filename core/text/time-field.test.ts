import { expect, test } from 'vitest';
import { hourIsWhole, readTime, timeFields } from './time-field';

test('every minute of the day is read as it was written', () => {
  for (const hour12 of [true, false]) {
    for (let minutes = 0; minutes < 1440; minutes++) {
      const read = readTime(timeFields(minutes, hour12, false), hour12);
      expect(read).toEqual({ value: minutes, badHour: false, badMinute: false });
    }
  }
});

test('midnight and noon on the 12-hour clock', () => {
  expect(timeFields(0, true, true)).toEqual({ hour: '12', minute: '00', pm: false });
  expect(timeFields(750, true, true)).toEqual({ hour: '12', minute: '30', pm: true });
});

test.each([
  ['', '', true, null, false, false],
  ['5', '', true, 17 * 60, false, false],
  ['', '30', true, expect.anything(), true, false],
  ['0', '00', true, expect.anything(), true, false],
  ['13', '00', true, expect.anything(), true, false],
  ['7', '75', true, expect.anything(), false, true],
  ['24', '00', false, expect.anything(), true, false],
])('"%s:%s", 12-hour clock: %s', (hour, minute, hour12, value, badHour, badMinute) => {
  expect(readTime({ hour, minute, pm: true }, hour12)).toEqual({ value, badHour, badMinute });
});

test('the hour is whole when no digit can follow', () => {
  expect(['1', '2', '12'].map((hour) => hourIsWhole(hour, true))).toEqual([false, true, true]);
  expect(['2', '3', '20'].map((hour) => hourIsWhole(hour, false))).toEqual([false, true, true]);
});
