import { readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, open, test } from './kit';
import { getModel, hearing } from './microphone';

const SECOND = 2 * 16_000;
const HEADER = 44;

/** A minute that begins with the last ayah of Al-Ikhlaas, without the three before it. */
function onlyTheLastAyah(): string {
  const surah = readFileSync('recognition/testing/recordings/ikhlas.wav');
  const ayah = surah.subarray(HEADER + 6.5 * SECOND);
  const file = Buffer.alloc(HEADER + 60 * SECOND);
  surah.copy(file, 0, 0, HEADER);
  ayah.copy(file, HEADER + SECOND);
  file.writeUInt32LE(file.length - 8, 4);
  file.writeUInt32LE(file.length - HEADER, 40);
  const path = join(tmpdir(), 'velmo-last-ayah.wav');
  writeFileSync(path, file);
  return path;
}

test.use(hearing(onlyTheLastAyah()));

test('the last ayah alone is no clean surah, and no other ayah of a lesson', async ({ page }) => {
  test.setTimeout(90_000);
  await open(page, '/hifz/tasmi?surah=112');
  await getModel(page);
  await page.getByTestId('check.start').click();
  await expect(page.getByTestId('report')).toContainText('Ayahs 1, 2, 3 want another look', {
    timeout: 40_000,
  });

  await page.goto('/hifz/learn?surah=112&from=1');
  await page.getByTestId('hifz.learn.start').click();
  await page.getByTestId('hifz.nowMe').click();
  await expect(page.getByTestId('hifz.card')).toContainText('Not quite', { timeout: 40_000 });
});
