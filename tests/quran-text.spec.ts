import { expect, open, test } from './kit';

/** Scripts and fonts with the Quran's texts, tables and letters. */
const QURAN = /\/(ar|ar-\w+|en|en-translit|ur|mushaf[\w-]*|surah-names|quran-common)[-.][0-9a-f]{32}\.\w+$/;

test('the first screen stands before any text of the Quran is asked for, and then they come by themselves', async ({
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
