import type { Page } from '@playwright/test';
import type { Settings } from '@/core/document/document';
import { doubleTap, drag, expect, LONDONER, left, open, scrolled, test } from './kit';

const reader = (quran: Partial<Settings['quran']>) => ({
  settings: { quran: { ...LONDONER.quran, ...quran } },
});
const list = (page: Page) => page.getByTestId('quran.read.list');

test('the user’s place is one tap away, and any surah, juz or page two', async ({ page }) => {
  await open(page, '/quran', reader({ resume: { surah: 18, ayah: 46 } }));
  await page.getByTestId('quran.continue.go').click();
  await expect(page).toHaveURL(/\/surah\/18\?ayah=46$/);
  await page.goBack();

  await page.getByRole('tab', { name: 'Surahs 61 to 70' }).click();
  const mulk = page.getByRole('button', { name: /^67\. Al-Mulk/ });
  await mulk.click();
  await expect(page).toHaveURL(/\/surah\/67\?ayah=1$/);
  await page.goBack();
  await expect(mulk).toBeInViewport();

  // The last surahs can't scroll to the top, but their tab must still be selected, however long the scroll takes.
  const last = page.getByRole('tab', { name: 'Surahs 111 to 114' });
  for (const chip of [page.getByRole('tab', { name: 'Surahs 11 to 20' }), last]) {
    await chip.click();
    await page.waitForTimeout(1800);
    await expect(chip).toHaveAttribute('aria-selected', 'true');
  }
  await page.mouse.move(195, 500);
  await page.mouse.wheel(0, -900);
  await expect(last).toHaveAttribute('aria-selected', 'false');

  await page.getByRole('tab', { name: 'Juz', exact: true }).click();
  await page.getByRole('button', { name: /^Juz 2\. / }).click();
  await expect(page).toHaveURL(/\/surah\/2\?ayah=142$/);
  await page.goBack();

  await page.getByRole('tab', { name: 'Page', exact: true }).click();
  await page.getByRole('button', { name: 'The page after' }).click();
  await page.getByRole('button', { name: 'Open page 300' }).click();
  await expect(page).toHaveURL(/\/surah\/18\?ayah=54&mode=page$/);
});

test('the search finds an ayah from any list, and can be cleared', async ({ page }) => {
  await open(page, '/quran');
  const search = page.getByLabel('Search the Qur’an');
  await page.getByRole('tab', { name: 'Surahs 61 to 70' }).click();
  await expect.poll(() => scrolled(list(page))).toBeGreaterThan(200);
  await search.click();
  await expect(page.getByTestId('quran.continue')).toBeHidden();
  await page.keyboard.type('qwrtz');
  await expect(page.getByText(/^Nothing found/)).toBeVisible();
  await search.fill('2:255');
  await expect(search).toBeFocused();
  await page.getByRole('button', { name: /^Al-Baqara 2:255/ }).click();
  await expect(page).toHaveURL(/\/surah\/2\?ayah=255$/);
  await page.goBack();
  await page.getByRole('button', { name: 'Clear the search' }).click();
  await expect(page.getByTestId('quran.continue')).toBeVisible();
});

test('a finger turns the sides or scrolls the list, never both', async ({ page }) => {
  await open(page, '/quran');
  const read = page.getByTestId('quran.side.read');
  await expect(page.getByRole('button', { name: /^1\. Al-Faatiha/ })).toBeAttached();

  await drag(page, 'finger', [[200, 600], [215, 300]]); // biome-ignore format: a point a pair
  await expect.poll(() => scrolled(list(page))).toBeGreaterThan(200);
  expect(await left(read)).toBe(0);

  let before = 0; // once the list no longer moves
  await expect
    .poll(async () => {
      const last = before;
      before = await scrolled(list(page));
      return before - last;
    })
    .toBe(0);
  await drag(page, 'finger', [[320, 500], [80, 470]]); // biome-ignore format: a point a pair
  await expect(page.getByRole('tab', { name: 'Listen' })).toHaveAttribute('aria-selected', 'true');
  expect(await scrolled(list(page))).toBe(before);

  await page.reload();
  await expect(page.getByRole('tab', { name: 'Listen' })).toHaveAttribute('aria-selected', 'true');
  await page.getByRole('tab', { name: 'Read' }).click();
  await expect.poll(() => left(read)).toBe(0);
});

for (const translation of ['en', 'off'])
  test(`a saved ayah is shown with the translation in use: ${translation}`, async ({ page }) => {
    const bookmarks = [{ surah: 2, ayah: 255, at: 1 }];
    await open(page, '/quran', reader({ seg: 'saved', bookmarks, translation }));
    const saved = page.getByRole('button', { name: /^Al-Baqara 2:255/ });
    await expect(saved).toContainText(/\p{Script=Arabic}/u);
    await expect(saved.getByText(/^Allah - there is no deity/)).toHaveCount(translation === 'off' ? 0 : 1);
  });

test('what was saved and removed comes back by Undo, as a reading does', async ({ page }) => {
  const bookmarks = [255, 256, 257].map((ayah, at) => ({ surah: 2, ayah, at }));
  await open(page, '/quran', reader({ seg: 'saved', bookmarks, resume: { surah: 2, ayah: 1 } }));
  const saved = page.getByRole('button', { name: /^Al-Baqara 2:/ });
  await page.getByRole('button', { name: 'Remove from Saved, Al-Baqara 2:256' }).click();
  await expect(saved).toContainText(['2:257', '2:255']);
  await page.getByRole('button', { name: 'Undo' }).click();
  await expect(saved).toContainText(['2:257', '2:256', '2:255']);

  await page.getByRole('button', { name: 'Your readings' }).click();
  await expect(page.getByTestId('readings')).toBeInViewport();
  await drag(page, 'finger', [[320, 600], [80, 590]]); // biome-ignore format: a point a pair
  await expect(page.getByTestId('quran.side.read')).toBeInViewport(); // the screen behind a sheet doesn't move
  await page.getByLabel('Name of the reading').fill('Revision');
  await page.getByRole('radio', { name: 'From where I am' }).click();
  await page.getByTestId('readings.start').click();
  await page.getByRole('button', { name: 'Remove Revision' }).click();
  const undo = page.getByTestId('readings.undo');
  await expect(undo).toContainText('Reading removed');
  await expect(page.getByRole('button', { name: 'Remove My reading' })).toBeHidden();
  await undo.getByRole('button').click();
  await expect(page.getByRole('button', { name: 'Remove Revision' })).toBeVisible();
  await expect(
    page.getByTestId('readings').getByRole('button', { name: 'Switch to My reading' }),
  ).toBeVisible();
});

test('a double tap removes one thing, and not the next one too', async ({ page }) => {
  const ayahs = [1, 2, 3].map((ayah) => ({ surah: 112, ayah }));
  const bookmarks = ayahs.map((place, at) => ({ ...place, at }));
  const readings = ayahs.map((place, at) => ({
    ...place,
    id: `r${at}`,
    name: `Reading ${at}`,
    color: 'gold' as const,
  }));
  const items = ayahs.map(({ surah, ayah }) => ({ surah, from: ayah, to: ayah }));
  const playlists = [{ id: 'own', name: 'Evenings', items }];
  await open(page, '/quran', reader({ seg: 'saved', bookmarks, readings, reading: 'r0', playlists }));
  const removes = async (name: RegExp) => {
    const buttons = page.getByRole('button', { name });
    await doubleTap(buttons.first());
    await expect(buttons).toHaveCount(2);
  };
  await page.getByRole('tab', { name: 'Saved' }).click();
  await removes(/^Remove from Saved/);
  await page.getByRole('button', { name: 'Your readings' }).click();
  await removes(/^Remove Reading/);
  await page.keyboard.press('Escape');
  await page.getByRole('tab', { name: 'Listen' }).click();
  await page.getByRole('button', { name: /^Open Evenings/ }).click();
  await removes(/from Evenings$/);
});

test('a playlist is put together, and each thing taken out of it comes back', async ({ page }) => {
  await open(page, '/quran', reader({ side: 'listen' }));
  const sheet = page.getByTestId('sheet.panel');
  await page.getByTestId('listen.new').click();
  await page.getByTestId('playlist.create').click();
  await expect(sheet).toContainText('Give it a name');
  await page.getByTestId('playlist.name').fill('Evenings');
  await page.getByTestId('playlist.create').click();

  await sheet.getByLabel('Search the Qur’an').fill('2:255');
  await sheet.getByRole('button', { name: /^Al-Baqara 2:255/ }).click();
  await expect(page.getByTestId('range.summary')).toContainText('1 ayah');
  await page.getByRole('textbox', { name: 'The last ayah' }).fill('257');
  await page.getByTestId('range.add').click();
  await expect(sheet).toContainText('Added Al-Baqara 255–257 to Evenings');
  await sheet.getByRole('button', { name: '+ Add a surah or a range' }).click();
  await sheet.getByRole('button', { name: /^1\. Al-Faatiha/ }).click();
  await page.getByTestId('range.add').click();

  const parts = sheet.getByRole('button', { name: /^Play Evenings from/ });
  await expect(parts).toContainText(['Al-Baqara 255–257', 'Al-Faatiha']);
  await sheet.getByRole('button', { name: 'Move Al-Faatiha up' }).click();
  await sheet.getByRole('button', { name: 'Remove Al-Faatiha from Evenings' }).click();
  await expect(parts).toHaveCount(1);
  await page.getByTestId('playlist.undo').getByRole('button').click();
  await expect(parts).toContainText(['Al-Faatiha', 'Al-Baqara 255–257']);

  await sheet.getByRole('button', { name: 'Delete' }).click();
  await expect(page.getByRole('button', { name: /^Open Evenings/ })).toBeHidden();
  await page.getByRole('button', { name: 'Undo' }).click();
  await expect(page.getByRole('button', { name: /^Open Evenings/ })).toContainText('2 parts · 10 ayahs');
});

test('an ayah goes from the reader into a new playlist, its surah into the same one', async ({ page }) => {
  await open(page, '/surah/112');
  const add = async () => {
    const act = page.getByRole('button', { name: 'Add to playlist' });
    await page.getByTestId('verse.1').hover();
    await page.mouse.down();
    await expect(act).toBeVisible();
    await page.mouse.up();
    await act.click();
  };
  await add();
  await page.getByTestId('playlist.name').fill('Evenings');
  await page.getByTestId('playlist.create').click();
  await expect(page.getByText('Added Al-Ikhlaas 1 to Evenings')).toBeVisible();
  await add();
  await page.getByRole('button', { name: /The whole surah instead/ }).click();
  await expect(page.getByText('Added Al-Ikhlaas to Evenings')).toBeVisible();
});

test('on a wide tablet the reader stands beside the list, and takes the window when that is turned', async ({
  page,
}) => {
  await page.setViewportSize({ width: 1280, height: 800 });
  await open(page, '/quran', reader({ resume: { surah: 18, ayah: 46 } }));
  const pane = page.getByTestId('quran.pane');
  await expect(pane.getByTestId('verse.46')).toBeInViewport();

  const search = page.getByLabel('Search the Qur’an');
  await search.fill('mulk');
  const mulk = list(page).getByRole('button', { name: /^67\. Al-Mulk/ });
  await mulk.click();
  await expect(pane.getByTestId('verse.1')).toContainText('dominion');
  await expect(mulk).toHaveAttribute('aria-current', 'true');
  await expect(page).toHaveURL(/\/quran$/);

  await page.getByRole('tab', { name: 'Listen' }).click();
  await expect(pane).toBeHidden();
  await page.getByRole('tab', { name: 'Read' }).click();
  await expect(pane.getByTestId('verse.1')).toContainText('dominion');

  await page.setViewportSize({ width: 800, height: 1280 });
  await expect(page).toHaveURL(/\/surah\/67\?ayah=1$/);
  await expect(page.getByTestId('reader')).toContainText('dominion');
});
