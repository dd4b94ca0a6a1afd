import type { Page } from '@playwright/test';
import type { Settings } from '@/core/document/document';
import { HIFZ_KEY } from '@/core/document/split-store';
import { expect, LONDONER, open, test } from './kit';
import { getModel } from './microphone';

/** The Arabic article in the mushaf's spelling, to recognise Arabic text. */
const ARABIC = '\u0671\u0644';
const MORNING = '2026-03-03T09:00:00Z';
const TODAY = Date.UTC(2026, 2, 3) / 86_400_000;
const learner = (hifz: Partial<Settings['hifz']>) => {
  const { hifz: usual, quran } = LONDONER;
  return { hifz: { ...usual, setup: true, ...hifz }, quran: { ...quran, side: 'hifz' as const } };
};
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });
const card = (page: Page) => page.getByTestId('hifz.card');

/** Marks a recitation by hand, without the microphone. */
async function byHand(page: Page, mark: string) {
  await button(page, 'Mark it without the listener').click();
  await button(page, mark).click();
}

/** Recites the card from memory until the next step. */
async function reciteOn(page: Page, times: number) {
  const before = await card(page).textContent();
  for (let n = 1; n <= times; n += 1) {
    await button(page, 'Recited').dblclick(); // counts once
    if (n < times) await expect(card(page)).toContainText(`${n} of ${times} clean`);
  }
  await expect(card(page)).not.toContainText((before ?? '').slice(0, 20));
}

test('from never having learned to the first lesson kept, with a break in the middle', async ({ page }) => {
  await open(page, '/hifz', { at: MORNING });
  await expect(page.getByTestId('capsule')).toHaveCount(1);
  await button(page, 'Set up my hifz').click();
  await page.getByRole('radio', { name: '3 ayahs' }).click();
  await page.getByTestId('hifz.setup.save').click();
  await button(page, 'Start the lesson').click();
  await button(page, 'Begin').dblclick(); // the second tap must not skip a step
  await expect(page.getByTestId('hifz.text')).toContainText(ARABIC);
  await button(page, 'I have read it').click();

  await expect(card(page)).toContainText('Ayah 1 · Listen');
  await button(page, 'Now me').click();
  await expect(card(page)).not.toContainText(ARABIC);
  await reciteOn(page, 3);
  await expect(card(page)).toContainText('Ayah 2 · Listen');

  await button(page, 'Leave the lesson').click();
  await page.reload();
  await button(page, 'Continue the lesson').click();
  await button(page, 'Begin').click();
  await expect(card(page)).toContainText('Ayah 2 · Listen');
  await button(page, 'Now me').click();
  await reciteOn(page, 3);
  await expect(card(page)).toContainText('Join · ayahs 1 to 2 together');
  await reciteOn(page, 1);
  await button(page, 'Now me').click();
  await reciteOn(page, 3);
  await reciteOn(page, 1);
  await expect(card(page)).toContainText('The whole lesson, from memory');
  for (let n = 0; n < 3; n += 1) await button(page, 'Recited').click();
  await byHand(page, 'Clean');
  await expect(page.getByTestId('hifz.result')).toContainText('An-Naas 1–3 · Clean');
  await button(page, 'Done').click();

  await expect(page.getByTestId('hifz.tomorrow')).toContainText('New An-Naas 4–6 · Recent 3 ayahs');
  await button(page, /^Recent\. 1 lesson · 3 ayahs/).click();
  await button(page, 'Begin').click();
  await byHand(page, 'Clean');
  await button(page, 'Done').click();
  await expect(button(page, /^Recent\. Done today/)).toBeDisabled();
});

test('what is known is marked on the map, revised by sevenths, and comes back after a stumble', async ({
  page,
}) => {
  await open(page, '/quran', { at: MORNING, settings: learner({}) });
  await button(page, 'Juz 30, Not yet').click();
  await page.getByRole('switch', { name: 'I know this whole juz' }).click();
  await page.getByRole('switch', { name: 'I know An-Naas' }).click();
  await expect(page.getByTestId('sheet.scroll')).toHaveJSProperty('scrollLeft', 0);
  await button(page, 'Close').click({ position: { x: 20, y: 20 } });
  await expect(button(page, 'Juz 30, In progress')).toBeVisible();
  await expect(page.getByTestId('hifz.side')).toContainText('An-Naas');

  const old = page.getByTestId('hifz.old');
  const first = (await old.textContent())?.match(/seventh · (.+?),/)?.[1] ?? '';
  await old.click();
  await button(page, 'Begin').click();
  await expect(page.getByTestId('check.card')).toContainText(/^Ayah1An-/); // of the shortest surahs, whose names begin alike
  await button(page, 'Mark it without the listener').click();
  const parts = page.getByRole('checkbox');
  await expect(parts.first()).toBeVisible();
  for (const part of (await parts.all()).slice(1)) await part.click();
  await button(page, 'Stumbled').click();
  await expect(page.getByTestId('hifz.result')).toContainText('Needs another day');
  await button(page, 'Done').click();
  await expect(old).toContainText('stumbled today');

  await page.clock.setSystemTime('2026-03-04T09:00:00Z');
  await page.reload();
  await expect(old).toContainText(`Comes first today: ${first}`);
});

test('a lesson goes on where it was left today, and from its beginning tomorrow', async ({ page }) => {
  const at = { surah: 114, from: 1, to: 3, day: TODAY, step: 3, index: 0 };
  await open(page, '/quran', {
    at: MORNING,
    settings: learner({ who: 'child', newAyahs: 3, repeats: 10 }),
    stored: { [HIFZ_KEY]: { at, migrated: true } },
  });
  await button(page, 'Continue the lesson').click();
  await button(page, 'Begin').click();
  await expect(page.getByTestId('hifz.step')).toContainText('Parent: listen to the whole lesson');
  await button(page, 'Stumbled').click();
  await expect(page.getByTestId('hifz.result')).toContainText('Not yet');
  await button(page, 'Done').click();
  await expect(button(page, 'Continue the lesson')).toBeVisible();

  await page.clock.setSystemTime('2026-03-04T09:00:00Z');
  await page.reload();
  await button(page, 'Start the lesson').click();
  await button(page, 'Begin').click();
  await button(page, 'I have read it').click();
  await button(page, 'Now me').click();
  await expect(page.getByRole('status').filter({ hasText: '0 of 10 clean' })).toBeVisible();
  await button(page, 'Hold to peek').hover();
  await page.mouse.down();
  await expect(card(page)).toContainText(ARABIC);
  await page.mouse.up();
  await expect(card(page)).not.toContainText(ARABIC);
});

test('who refuses the microphone is asked for it once, and counts the repetitions by hand', async ({
  page,
}) => {
  await page.addInitScript(() => {
    const asked = { times: 0 };
    navigator.mediaDevices.getUserMedia = () => {
      asked.times += 1;
      return Promise.reject(new DOMException('refused', 'NotAllowedError'));
    };
    Object.assign(globalThis, { asked });
  });
  const asked = () =>
    page.evaluate(() => (globalThis as unknown as { asked: { times: number } }).asked.times);
  await open(page, '/hifz/learn?surah=112&from=1', { settings: learner({ repeats: 3 }) });
  await page.getByTestId('hifz.learn.start').click();
  await page.getByTestId('hifz.nowMe').click();
  expect(await asked()).toBe(0);
  await getModel(page);
  await expect.poll(asked).toBe(1);
  for (const n of [1, 2]) {
    await page.getByTestId('hifz.recited').click();
    await expect(card(page)).toContainText(`${n} of 3 clean`);
  }
  await page.waitForTimeout(500);
  expect(await asked()).toBe(1);
});
