import type { Page } from '@playwright/test';
import { scriptLayers } from '@/core/content/list';
import { expect, LONDONER, open, screenReaderLines, test } from './kit';

type Role = Parameters<Page['getByRole']>[0];

/** Presses Tab until the element has the focus, then presses a key. */
async function press(page: Page, role: Role, name: string | RegExp, key = 'Enter') {
  const spots = page.getByRole(role, { name });
  await expect(spots.filter({ visible: true }).first()).toBeVisible();
  for (let steps = 0; steps < 150; steps += 1) {
    await page.keyboard.press('Tab');
    if (await spots.evaluateAll((all) => all.includes(document.activeElement as HTMLElement)))
      return page.keyboard.press(key);
  }
  throw new Error(`Tab never leads to ${name}`);
}

/** Changes the tab by keyboard. */
async function toTab(page: Page, steps: number) {
  await press(page, 'tab', 'Home', 'Enter');
  for (let step = 0; step < steps; step += 1) await page.keyboard.press('ArrowRight');
}

test('the keyboard alone leads through the first run, a setting, a surah and a lesson', async ({ page }) => {
  test.slow();
  await open(page, '/', { settings: null });
  await press(page, 'button', 'Begin');
  await expect(page).toHaveTitle('Where are you? · Velmo');
  await expect(page.getByRole('heading', { name: 'Where are you?' })).toBeFocused();
  await press(page, 'textbox', 'Search for a city', 'l');
  await page.keyboard.type('ondon');
  await press(page, 'button', /^London, England/);
  await press(page, 'button', 'Not now');
  await press(page, 'radio', /^Standard/, 'Space');
  await press(page, 'button', 'Done');

  await toTab(page, 4);
  await expect(page).toHaveTitle('Settings · Velmo');
  await press(page, 'button', /^Adhan, /);
  await expect(page.getByRole('heading', { name: 'Adhan', exact: true })).toBeFocused();
  const countdown = page.getByRole('switch', { name: 'Countdown before each prayer' });
  await expect(countdown).toBeChecked();
  await press(page, 'switch', 'Countdown before each prayer', 'Space');
  await expect(countdown).not.toBeChecked();
  await press(page, 'link', 'Go back');
  await expect(page.getByRole('button', { name: /^Adhan, / })).toBeFocused();

  await toTab(page, 1);
  await press(page, 'textbox', /Search the Qur/, 'i');
  await page.keyboard.type('khlaas');
  await press(page, 'button', /Al-Ikhlaas/);
  if (scriptLayers().length > 1) await press(page, 'button', 'Decide later');
  await expect(page).toHaveTitle('Al-Ikhlaas · Velmo');
  await press(page, 'button', 'Play');
  await expect(page.getByTestId('dock.play')).toHaveAccessibleName('Pause');
  await page.keyboard.press('Enter');
  await press(page, 'button', 'Back');

  await press(page, 'tab', 'Hifz');
  await press(page, 'button', 'Set up my hifz');
  await press(page, 'radio', '3 ayahs', 'Space');
  await press(page, 'button', 'Begin');
  await press(page, 'button', 'Start the lesson');
  await press(page, 'button', 'Begin');
  await press(page, 'button', 'I have read it');
  await press(page, 'button', 'Now me');
  await press(page, 'button', 'Recited');
  await expect(page.getByRole('status').filter({ hasText: '1 of 3 clean' })).toBeVisible();
});

test('a screen that opens is named, and a button that works keeps the focus', async ({ page }) => {
  await open(page, '/location');
  await press(page, 'button', 'Use my location');
  await expect(page.getByRole('button', { name: 'Open settings' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Use my location' })).toBeFocused();
  await page.goto('/');
  await page.getByTestId('home.hero.main').press('Enter');
  await press(page, 'button', /Times for London/);
  await press(page, 'button', /^London\. /);
  await expect(page.getByRole('heading', { name: 'Location' })).toBeFocused();
  await page.goto('/masjid');
  await press(page, 'button', /^Fountain Street Musalla/);
  await expect(page.getByRole('heading', { name: 'Fountain Street Musalla' })).toBeFocused();
  await expect(page).toHaveTitle('Fountain Street Musalla · Velmo');
});

test('what a button changes elsewhere is said', async ({ page }) => {
  const said = (words: string) => expect(page.locator('[aria-live]').getByText(words)).toBeAttached();
  await open(page, '/calendar');
  await press(page, 'button', 'Next month');
  await said('Dhu al-Hijjah');
  await open(page, '/');
  await page.getByTestId('home.hero.main').press('Enter');
  await press(page, 'button', 'The next day');
  await said('Tomorrow, May 6 · 19 Dhu al-Qa’dah');
  await page.goto('/surah/112');
  await page.getByTestId('verse.2').getByRole('button', { name: 'More' }).press('Enter');
  await press(page, 'button', 'Note');
  await said('Note · Al-Ikhlaas 112:2');
});

test('the keyboard finds Undo in time, and no buttons that are hidden', async ({ page }) => {
  const bookmarks = [{ surah: 2, ayah: 255, at: 1 }];
  const at = '2026-05-05T11:00:00Z';
  await open(page, '/quran', { at, settings: { quran: { ...LONDONER.quran, bookmarks } } });
  await press(page, 'tab', 'Saved');
  await press(page, 'button', /^Remove/);
  await page.clock.runFor(15_000);
  await press(page, 'button', 'Undo');
  await press(page, 'button', /^Al-Baqara 2:255/);
  await expect(page.getByTestId('verse.255')).toBeFocused();

  await page.goto('/surah/112');
  await expect(page.getByTestId('dock.play')).toBeVisible();
  expect(await screenReaderLines(page)).toContain('button Play');
  await page.getByTestId('verse.1').press('Enter');
  await expect.poll(() => screenReaderLines(page)).not.toContain('button Play');
});

test.describe('without a network', () => {
  test.use({ expectedErrors: [/recitations|ERR_INTERNET_DISCONNECTED/] });

  test('the dock says why nothing sounds, at once and to whoever comes there', async ({ page }) => {
    await open(page, '/surah/112');
    await expect(page.getByTestId('dock.play')).toBeVisible();
    await page.route('**/recitations/**', (route) => route.abort());
    await page.getByTestId('dock.play').click();
    await expect(page.getByTestId('dock.retry')).toBeVisible();
    const why = 'Al-Ikhlaas is not on this phone, and there is no connection.';
    await expect(page.getByRole('status').filter({ hasText: why })).toHaveAttribute('aria-live', 'polite');
    expect(await screenReaderLines(page)).toContain(`button Al-Ikhlaas · ayah 1 of 4. ${why} More controls`);
  });
});
