import { expect, test } from 'vitest';
import { createI18n } from '@/core/text/i18n';
import {
  COMPACT_GIVES_WAY,
  compactFit,
  compactGuess,
  compactHeight,
  dotsDrop,
  lineRulesShow,
  lineWordsKey,
  UPRIGHT_GIVES_WAY,
  uprightFit,
} from './hero-fit';

const usual = { fontScale: 1, textSize: 1, chips: true, extra: true };
const heights = { ...compactGuess(usual), rail: 60 };

test('the guessed heights follow the text size, between its usual and its largest on a low stage', () => {
  expect(compactGuess(usual)).toEqual({
    place: 39,
    label: 17,
    name: 47,
    extra: 29,
    times: 58,
    line: 35,
    lineUnder: 31,
  });
  expect(compactGuess({ ...usual, fontScale: 0.85 })).toEqual(compactGuess(usual));
  expect(compactGuess({ ...usual, fontScale: 1.4 })).toEqual(compactGuess({ ...usual, fontScale: 1.15 }));
});

test.each([
  [192, 'place extra label line rail'],
  [124, 'label rail'],
  [120, 'rail'],
  [100, 'extra label line'],
  [10, ''],
])('in %i px show %s', (room, rows) => {
  const show = compactFit(room, heights);
  expect(COMPACT_GIVES_WAY.filter((part) => show[part]).join(' ')).toBe(rows);
});

test('the countdown moves under the name before anything is hidden', () => {
  const tall = { ...heights, times: 90, extra: 0 };
  const show = compactFit(39 + 95 + 60, tall);
  expect(show).toEqual({
    place: true,
    extra: false,
    label: true,
    line: true,
    rail: true,
    lineUnderName: true,
  });
  expect(compactHeight(tall, show)).toBe(39 + 95 + 60);
});

const upright = { place: 49, chips: 35, label: 15, name: 46, times: 58, line: 26, extra: 20, rail: 61 };

test.each([
  [400, 'extra chips place label line rail'],
  [330, 'chips place label line rail'],
  [310, 'extra place label line rail'],
  [230, 'label line rail'],
  [210, 'line rail'],
  [180, 'rail'],
  [100, ''],
])('in %i px an upright hero keeps %s', (room, rows) => {
  const { show } = uprightFit(room, upright);
  expect(UPRIGHT_GIVES_WAY.filter((part) => show[part]).join(' ')).toBe(rows);
});

test('the lines of an upright hero share all the room that is left, until they stand well', () => {
  const lines = Object.values(upright).reduce((sum, height) => sum + height);
  for (let room = 340; room < 500; room += 1) {
    const { gaps, isAiry } = uprightFit(room, upright);
    const used = lines + Object.values(gaps).reduce((sum, gap) => sum + gap);
    // Each gap is a whole px, and less than one is lost at each.
    if (isAiry) expect(used).toBe(lines + 98);
    else expect([used <= room, used > room - 6]).toEqual([true, true]);
  }
  expect(uprightFit(500, upright).isAiry).toBe(true);
  expect(uprightFit(340, { ...upright, extra: 0 }).gaps.extra).toBe(0);
});

test('the rules beside the countdown leave when the text is large or has wrapped', () => {
  expect(lineRulesShow({ fontScale: 1.3, textSize: 1.15, wrapped: false })).toBe(true);
  expect(lineRulesShow({ fontScale: 1.5, textSize: 1, wrapped: false })).toBe(false);
  expect(lineRulesShow({ fontScale: 1, textSize: 1, wrapped: true })).toBe(false);

  const { parts } = createI18n();
  const key = (duration: string) => lineWordsKey(parts('stage.iqamahIn', { duration }));
  expect(key('12 min')).toBe(key('9 min'));
  expect(key('12 min')).not.toBe(key('1 h 05 min'));
});

test('a bar that grows moves the stage down by whole pixels', () => {
  expect([40, 46, 46.2, 60].map(dotsDrop)).toEqual([0, 0, 1, 14]);
});
