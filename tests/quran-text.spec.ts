import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import type { TextLayerFile } from '@/core/quran/text';
import { expect, LONDONER, open, test } from './kit';

/** Matches the files with the Quran's texts, tables and fonts. */
const QURAN = /\/(ar|ar-\w+|en|en-translit|ur|mushaf[\w-]*|surah-names|quran-common)[-.][0-9a-f]{32}\.\w+$/;

test('the first screen shows before any text of the Quran is loaded, and then they load by themselves', async ({
  page,
}) => {
  await open(page);
  const asked = async () => {
    const files = await page.evaluate(() =>
      performance.getEntriesByType('resource').map(({ name, startTime }) => ({ name, startTime })),
    );
    return files.flatMap(({ name, startTime }) => {
      const [, text] = QURAN.exec(name) ?? [];
      return text ? [{ text, startTime }] : [];
    });
  };
  await expect
    .poll(async () => [...new Set((await asked()).map(({ text }) => text))].sort(), { timeout: 30_000 })
    .toEqual(['ar', 'ar-madinah', 'en', 'en-translit', 'mushaf', 'quran-common', 'surah-names']);
  const [paint] = await page.evaluate(() =>
    performance.getEntriesByName('first-contentful-paint').map(({ startTime }) => startTime),
  );
  expect(Math.min(...(await asked()).map(({ startTime }) => startTime))).toBeGreaterThan(paint);
});

/** Removes the signs, in which the scripts differ, so that a text is recognised in every spelling. */
const letters = (text: string) => text.replace(/[^\u0621-\u063a\u0641-\u064a\u0671]/g, '');
/** Shorter texts also occur elsewhere, as in the adhan. */
const LEAST = 16;

const surahs = ['ar', 'ar-madinah'].flatMap((id) => {
  const layer = JSON.parse(readFileSync(`data/built/layers/${id}.json`, 'utf8')) as TextLayerFile;
  return layer.surahs.map((ayahs) => letters(ayahs.join('')));
});

/** The visible ayahs that aren't in the mushaf's font, with their font. */
async function drawnOtherwise(page: Page) {
  const texts = await page.evaluate(() =>
    Array.from(document.querySelectorAll<HTMLElement>('div, span'))
      .filter((box) => /[\u0621-\u064a]/.test(box.textContent ?? '') && !box.querySelector('div'))
      .filter((box) => box.checkVisibility({ opacityProperty: true, visibilityProperty: true }))
      .map((box) => ({ text: box.textContent ?? '', font: getComputedStyle(box).fontFamily })),
  );
  const ayahs = texts.filter(({ text }) => {
    const known = letters(text);
    return known.length >= LEAST && surahs.some((surah) => surah.includes(known));
  });
  if (ayahs.length === 0) return 'nothing to read yet';
  return ayahs.filter(({ font }) => !/^"?Velmo(Mushaf|Tajweed)/.test(font));
}

const tap = (name: string, within?: string) => (page: Page) =>
  (within ? page.getByTestId(within) : page).getByRole('button', { name, exact: true }).first().click();

for (const [place, address, ...taps] of [
  ['the home', '/'],
  ['the deck', '/', tap('What’s due today')],
  ['a verse of the day', '/verse?ref=2:183'],
  ['the reader', '/surah/18'],
  ['the sheet of an ayah', '/surah/18', tap('More', 'verse.1')],
  ['the card to share', '/surah/18', tap('More', 'verse.1'), tap('Share')],
  ['a lesson', '/hifz/lesson', tap('Begin')],
  ['the choice of sizes', '/surah/18', tap('Text')],
] as const)
  test(`on ${place} ayahs are drawn as in the reader`, async ({ page }) => {
    const { hifz, ambient } = LONDONER;
    const settings = { ambient: { ...ambient, stageMode: 'ayah' as const }, hifz: { ...hifz, setup: true } };
    await open(page, address, { at: '2026-04-14T12:20:00Z', settings });
    for (const next of taps) await next(page);
    await expect.poll(() => drawnOtherwise(page)).toEqual([]);
  });
