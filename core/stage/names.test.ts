import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { createI18n } from '@/core/text/i18n';
import { NAMES, NAMES_SHAPES, nameAspect, nameBox, nameCardView, nameOfTheDay } from './names';

const { names, sources } = NAMES;

test('99 Names stand in their order, each with its writing, its sound and its meaning', () => {
  expect(names.map(({ number }) => number)).toEqual(Array.from({ length: 99 }, (_, at) => at + 1));
  expect(new Set(names.map(({ arabic }) => arabic)).size).toBe(99);
  expect(new Set(names.map(({ transliteration }) => transliteration)).size).toBe(99);
  for (const { arabic, transliteration, meaning } of names) {
    expect(arabic).toMatch(/^[ء-ْٰٱ ]{7,26}$/);
    expect(transliteration).toMatch(/^(?=.{4,27}$)[A-Z][a-z']+( ['A-Z][A-Za-z']*){1,5}$/);
    expect(meaning).toMatch(/^.{3,31}$/);
  }
  const text = readFileSync('core/stage/names.json');
  expect(sources.sha256).toBe(createHash('sha256').update(text).digest('hex'));
});

test.each([
  ['1970-01-01T00:00', 1],
  ['1969-12-31T12:00', 99],
  ['2026-12-17T23:59', 15],
  ['2026-03-29T00:30', 49],
  ['2026-03-29T23:30', 49],
  ['2027-01-01T12:00', 30],
])('%s has the Name %i', (time, number) => {
  expect(nameOfTheDay(NAMES, new Date(time))?.number).toBe(number);
});

test('the card tells the Name of the day', () => {
  expect(nameOfTheDay({ names: [] }, new Date())).toBeUndefined();
  expect(nameCardView(names[6], createI18n())).toEqual({
    arabic: 'الْمُهَيْمِنُ',
    transliteration: 'Al Muhaymin',
    meaning: 'The Guardian',
    label: 'NAME OF THE DAY',
    position: 'Name 7 of 99',
    dayPosition: 'Name of the day · 7 of 99',
  });
});

test('the writing fills its room without being stretched', () => {
  expect(NAMES_SHAPES).toHaveLength(99);
  for (const [width, height] of NAMES_SHAPES) expect(Math.max(width, height)).toBe(1098);
  expect(nameBox(1, 330, 200).w).toBeCloseTo(178.4, 1);
  expect(nameBox(1, 100, 300).h).toBeCloseTo(112.1, 1);
  expect(nameBox(3, 0, 0).w).toBe(1);
  expect(nameAspect(100)).toBe(1);
});
