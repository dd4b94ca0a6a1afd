import { expect, test } from 'vitest';
import { createI18n } from '@/core/text/i18n';
import {
  nextOption,
  nextRepeatChoice,
  REPEAT_CHOICES,
  repeatLabel,
  SLEEP_CHOICES,
  sleepLabel,
  sleepOver,
  startSleep,
} from './one-button';

const i18n = createI18n();

test('the repeat button cycles through its choices, and starts over from an unknown one', () => {
  expect(REPEAT_CHOICES.map((choice) => repeatLabel(choice, null, i18n))).toEqual([
    'Off',
    'Ayah ×2',
    'Ayah ×3',
    'Ayah ×5',
    'Ayah ×10',
    'Ayah, endless',
    'Range…',
    'Surah',
  ]);
  expect(REPEAT_CHOICES.map(nextRepeatChoice)).toEqual([...REPEAT_CHOICES.slice(1), REPEAT_CHOICES[0]]);
  expect(nextRepeatChoice({ repeat: 'page', repeatCount: 3 })).toBe(REPEAT_CHOICES[0]);
  expect(repeatLabel({ repeat: 'range', repeatCount: 0 }, { from: 2, to: 5 }, i18n)).toBe('2–5, endless');
});

test('the sound ends after the chosen minutes, or with the surah', () => {
  expect([0, 60, -1, 7].map((choice) => nextOption<number>(SLEEP_CHOICES, choice))).toEqual([15, -1, 0, 0]);
  expect([startSleep(0, 0, 2, 286), sleepLabel(null, 0, i18n)]).toEqual([null, 'Off']);
  const timed = startSleep(15, 1000, 2, 286);
  const ends = startSleep(-1, 0, 2, 286);
  if (!timed || !ends) throw new Error('neither is off');
  const left = (ms: number) => sleepLabel(timed, timed.endsAt - ms, i18n);
  expect([left(61_000), left(10_000), left(-5000)]).toEqual(['2 min', '1 min', '1 min']);
  expect([sleepOver(timed, timed.endsAt - 1, 3, 1), sleepOver(timed, timed.endsAt, 2, 5)]).toEqual([
    false,
    true,
  ]);
  expect([sleepOver(ends, 9e9, 2, 286), sleepOver(ends, 0, 3, 286), sleepOver(ends, 0, 2, 1)]).toEqual([
    false,
    true,
    true,
  ]);
  expect(sleepLabel(ends, 0, i18n)).toBe('End of surah');
});
