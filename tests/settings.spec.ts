import type { Locator, Page } from '@playwright/test';
import { SETTINGS_KEY } from '@/core/document/split-store';
import { expect, LONDONER, open, screenReaderLines, test } from './kit';
import { listenIn, sounding } from './recitation';

const AT = '2026-03-03T12:30:00Z';
const row = (page: Page, id: string) => page.getByTestId(`settings.row.${id}`);

test('a setting is chosen from its list, shows on other screens at once, and stays', async ({ page }) => {
  await open(page, '/settings', { at: AT });
  await row(page, 'home').press('Enter');
  await row(page, 'scene').press('Enter');
  await page.getByTestId('settings.choice.mars-sunset').press('Space');
  await expect(row(page, 'scene')).toHaveAccessibleName(/^Scene, Sunset on Mars, /);
  await expect.poll(() => page.getByTestId('scene.picture').innerHTML()).toContain('mars-sunset');

  await page.goto('/settings/masjid');
  await row(page, 'iqamah-isha').click();
  await page.getByRole('radio', { name: /At a fixed time/ }).click();
  await page.getByRole('radio', { name: '6 PM', exact: true }).click();
  await expect(page.getByText(/6:00 PM is before Isha begins today/)).toBeVisible();
  await page.getByRole('radio', { name: '9 PM', exact: true }).click();
  await page.getByRole('button', { name: 'Save' }).click();
  await page.goBack();
  await expect(row(page, 'iqamah-isha')).toHaveAccessibleName('Isha iqamah, At 9:00 PM');
  await row(page, 'masjid').fill(' An-Noor ');
  await row(page, 'masjid').press('Enter');
  await page.reload();
  await expect(row(page, 'masjid')).toHaveValue('An-Noor');
  await expect(row(page, 'iqamah-isha')).toHaveAccessibleName('Isha iqamah, At 9:00 PM');
});

test('a setting that can’t be saved shows a message, and stays as it was', async ({ page }) => {
  await open(page, '/settings/calendar', { at: AT });
  await page.evaluate(() => {
    Storage.prototype.setItem = () => {
      throw new Error('no room');
    };
  });
  const refusal = page.getByRole('alert').filter({ hasText: 'Not saved' });
  await row(page, 'hijriMaghrib').click();
  await expect(refusal).toBeVisible();
  await expect(row(page, 'hijriMaghrib')).not.toBeChecked();

  await row(page, 'fasting').click();
  await page.getByRole('radio', { name: 'Off' }).click();
  await expect(page.getByTestId('settings.choose')).toContainText('Not saved');
  await expect(page.getByRole('radio', { name: /^All/ })).toBeChecked();
});

test('starting afresh asks first, and keeps the hifz', async ({ page }) => {
  const hifz = { ...LONDONER.hifz, newAyahs: 7 };
  // Begins at /first-run, since starting afresh must lead there a second time.
  await open(page, '/first-run', { at: '2026-05-03T12:30:00Z', settings: { hifz, hijriAtMaghrib: true } });
  await expect(page).toHaveURL('/');
  await page.getByRole('tab', { name: 'Settings' }).click();
  await row(page, 'backup').click();
  const afresh = page.getByTestId('settings.door.afresh');
  await afresh.click();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await afresh.click();
  await page.getByRole('button', { name: 'Start afresh', exact: true }).click();
  await expect(page.getByRole('button', { name: 'Begin' })).toBeVisible();
  const stored = await page.evaluate((key) => localStorage.getItem(`travels:${key}`), SETTINGS_KEY);
  expect(JSON.parse(stored ?? '')).toMatchObject({
    setupComplete: false,
    hijriAtMaghrib: false,
    hifz: { newAyahs: 7 },
  });
});

test('starting afresh ends the recitation, which could not be stopped in the first run', async ({ page }) => {
  await listenIn(page);
  await open(page, '/surah/2');
  await page.getByTestId('dock.play').click();
  await expect.poll(() => sounding(page)).toHaveLength(1);
  await page.getByTestId('reader.back').click();
  await page.getByRole('tab', { name: 'Settings' }).click();
  await row(page, 'backup').click();
  await page.getByTestId('settings.door.afresh').click();
  await page.getByRole('button', { name: 'Start afresh', exact: true }).click();
  await expect(page.getByRole('button', { name: 'Begin' })).toBeVisible();
  expect(await sounding(page)).toEqual([]);
});

test('a screen reader reads each row’s role, text and state', async ({ page }) => {
  await open(page, '/settings/calendar', { at: AT, settings: { hijriAdjustDays: 2 } });
  await expect(row(page, 'hijriMaghrib')).toBeVisible();
  expect(await screenReaderLines(page)).toEqual(
    expect.arrayContaining([
      'heading The Hijri date',
      'status Hijri date adjustment: +2 days',
      'switch New day at Maghrib checked=false',
      'button Taraweeh time, Not set, Your masjid’s Taraweeh, shown on the Ramadan card',
    ]),
  );
  await expect(row(page, 'hijriMaghrib')).toHaveAccessibleDescription(/begins at sunset/);
  await expect(page.getByRole('button', { name: 'Increase Hijri date adjustment' })).toBeDisabled();

  await page.getByTestId('settings.door.companion').click();
  await page.getByRole('radio', { name: /^Gentle/ }).press('ArrowDown');
  expect((await screenReaderLines(page)).filter((line) => /^radio /.test(line))).toEqual([
    expect.stringMatching(/^radio Quiet.* checked=false$/),
    expect.stringMatching(/^radio Gentle.* checked=false$/),
    expect.stringMatching(/^radio Full.* checked=true$/),
    expect.stringMatching(/^radio Yes, keep count.* checked=false$/),
    'radio No thanks checked=true',
  ]);
  await page.keyboard.press('Escape');
  await expect(page.getByTestId('settings.door.companion')).toHaveAccessibleName('Companion, Full');
});

test('the larger text enlarges all words of the settings, but no digits that fill their box', async ({
  page,
}) => {
  const display = { ...LONDONER.display, textSize: 'larger' as const };
  await open(page, '/time?row=taraweeh', { settings: { display } });
  const size = (words: Locator) =>
    words.evaluate((node) => Math.round(parseFloat(getComputedStyle(node).fontSize)));
  expect(await size(page.getByRole('heading', { name: 'Hour' }))).toBe(14);
  expect(await size(page.getByRole('textbox', { name: 'Taraweeh time, Hour' }))).toBe(44);
});
