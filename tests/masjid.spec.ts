import type { Page } from '@playwright/test';
import { expect, open, scrolled, test } from './kit';

const AT = '2026-03-03T10:00:00Z';
const START = { at: AT, settings: { method: 'mwl', school: 'shafii' } } as const;

const search = (page: Page) => page.getByRole('textbox', { name: 'Search a masjid' });
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });
/** The text of a prayer's row: "Isha 8:00 PM". */
const timeOf = async (page: Page, prayer: string) =>
  (await button(page, new RegExp(`^${prayer} \\d`)).getAttribute('aria-label'))?.slice(prayer.length + 1) ??
  '';

async function follow(page: Page, words: string) {
  await search(page).fill(words);
  await button(page, /km$/).first().click();
  await button(page, 'Make this my masjid').click();
  await expect(page.getByTestId('masjid.page').getByText(/^(Read from|From) the masjid’s/)).toBeVisible();
}

test('a newcomer finds a masjid near by, follows it, and prays with it from the home', async ({ page }) => {
  await open(page, '/', START);
  await button(page, /^Choose your masjid/)
    .first()
    .click();
  const nearest = page
    .getByTestId('masjid')
    .getByRole('button', { name: /Times not read yet.* km$/ })
    .first();
  await expect(nearest).toBeVisible();
  await follow(page, 'at-taqwa london');
  const dhuhr = await timeOf(page, 'Dhuhr');
  expect(dhuhr).toMatch(/^1[23]:\d\d PM$/);

  await page.goto('/');
  await expect(button(page, /^Open Masjid At-Taqwa/).first()).toBeVisible();
  await page.getByTestId('home.rail').click();
  const today = page.getByTestId('home.times');
  await expect(today.getByText(dhuhr).first()).toBeVisible();
  await expect(today.getByText(/Read from|From the masjid/).first()).toBeVisible();
});

test.describe('from another country', () => {
  test.use({ timezoneId: 'Europe/Istanbul' });

  test('a masjid keeps the times of its own clock, and every screen says so', async ({ page }) => {
    await open(page, '/masjid', START);
    await follow(page, 'at-taqwa london');
    await expect(page.getByText('London time · 10:00 AM there now')).toBeVisible();
    await expect(page.getByTestId('masjid.page')).toContainText('the masjid’s page · Mar 3');
    const dhuhr = await timeOf(page, 'Dhuhr');
    expect(dhuhr).toMatch(/^1[23]:\d\d PM$/);
    await page.goto('/masjid');
    await expect(page.getByTestId('masjid.default')).toContainText(`Dhuhr iqamah ${dhuhr} London time`);
    await page.goto('/');
    await page.getByTestId('home.rail').click();
    const today = page.getByTestId('home.times');
    await expect(today.getByText(dhuhr).first()).toBeVisible();
    await expect(today.getByText(/iqamah in London time/i)).toBeVisible();
    // On a low screen it stays above the scrolling times.
    await page.setViewportSize({ width: 844, height: 390 });
    const list = today.getByTestId('home.times.list');
    const clock = list.getByText(/iqamah in London time/i);
    await expect(clock).toBeVisible();
    await expect.poll(() => scrolled(list), 'it opens at the next prayer').toBeGreaterThan(0);
    // Retries, since a second layout after turning may reset the list to its top.
    await expect(async () => {
      await list.evaluate((box) => {
        box.scrollTop = box.scrollHeight;
      });
      await expect(list.getByTestId('home.times.sign.fajr')).not.toBeInViewport({ timeout: 500 });
    }).toPass();
    await expect(clock).toBeInViewport({ ratio: 1 });
  });
});

test('times typed by hand hold against the masjid’s site, and come back with the masjid', async ({
  page,
}) => {
  await open(page, '/masjid', START);
  await follow(page, 'at-taqwa london');
  const listed = await timeOf(page, 'Isha');
  await button(page, /^Isha/).click();
  await button(page, 'Change it for me').click();
  const part = (name: string) => page.getByRole('textbox', { name: `Isha iqamah, ${name}` });
  await part('Hour').fill('10');
  await expect(part('Minutes')).toBeFocused();
  await part('Minutes').fill('75');
  await expect(button(page, 'Done')).toBeDisabled();
  await part('Minutes').fill('7');
  await button(page, 'Minutes later').click();
  await button(page, 'Done').click();
  const typed = await timeOf(page, 'Isha');
  expect(typed).toBe('10:10 PM, yours');

  await button(page, 'Use no masjid').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Use no masjid' }).click();
  await expect(button(page, 'Make this my masjid')).toBeVisible();
  await button(page, 'Make this my masjid').click();
  await expect(button(page, `Isha ${typed}`)).toBeVisible();

  await button(page, /^Isha/).click();
  await button(page, 'Follow the masjid again').click();
  await expect(button(page, `Isha ${listed}`)).toBeVisible();
});

test('a private masjid is added without a word to anyone, a shared one goes to review with its photo', async ({
  page,
}) => {
  const asked: string[] = [];
  page.on('request', (request) => {
    const { pathname } = new URL(request.url());
    if (pathname.startsWith('/v1/') && pathname !== '/v1/config')
      asked.push(`${request.method()} ${pathname}`);
  });
  const add = async (name: string, address: string) => {
    await button(page, /^Can’t find your masjid/).click();
    await page.getByRole('textbox', { name: 'Its name' }).fill(name);
    await page.getByRole('radio', { name: 'Type the address' }).click();
    await page.getByRole('textbox', { name: 'Type the address' }).fill(address);
  };
  await open(page, '/masjid', START);
  await button(page, /^Can’t find your masjid/).click();
  await page.getByRole('radio', { name: 'No, a private place' }).click();
  await page.getByRole('link', { name: 'Go back' }).click();
  await button(page, 'Keep editing').click();
  await page.goBack(); // the browser's back button asks as well
  await button(page, 'Keep editing').click();
  await expect(page.getByRole('radio', { name: 'No, a private place' })).toBeChecked();
  await page.getByRole('textbox', { name: 'Its name' }).fill('Reading room');
  await page.getByRole('radio', { name: 'Type the address' }).click();
  await page.getByRole('textbox', { name: 'Type the address' }).fill('2 Mill Lane, London');
  await page.getByRole('textbox', { name: 'Website or page' }).fill('room.example');
  await button(page, 'Save on this phone').click();
  await expect(page.getByTestId('masjid.default')).toContainText('Reading room');
  await expect(page.getByText('Saved on this phone only')).toBeVisible();
  expect(asked).toEqual([]);

  await add('Corner musalla', '12 High Street, Leed');
  await button(page, '12 High Street, Leeds, England').click();
  const chooser = page.waitForEvent('filechooser');
  await button(page, 'Add a photo of the posted timetable').click();
  await button(page, 'Choose from your photos').click();
  await (await chooser).setFiles('src/assets/app/icon.png');
  await expect(page.getByText(/^Timetable photo added/)).toBeVisible();
  await button(page, 'Save and send for review').click();
  await expect(page.getByText('Saved on this phone · sent for review')).toBeVisible();
  await expect(page.getByTestId('masjid.default')).toContainText('added by you, waiting for review');
  expect(asked.filter((each) => !each.includes('suggest'))).toEqual([
    'POST /v1/submissions',
    expect.stringMatching(/^PUT \/v1\/submissions\/[0-9a-f]{12}\/photo$/),
  ]);
});

test('a typed place of the Eid prayers isn’t lost without a prayer, nor by a tap beside it', async ({
  page,
}) => {
  await open(page, '/masjid', START);
  await follow(page, 'at-taqwa london');
  await button(page, 'Add the Eid prayers').click();
  const sheet = page.getByRole('dialog');
  await sheet.getByRole('radio', { name: 'Somewhere else' }).click();
  await sheet.getByRole('textbox', { name: 'The place’s name' }).fill('Finsbury Park');
  await sheet.getByRole('button', { name: 'Save' }).click();
  await sheet.getByRole('button', { name: 'Add the Eid prayers' }).click();
  await page.mouse.click(200, 60);
  await button(page, 'Undo').click();
  await expect(page.getByTestId('eid.prayers')).toContainText('Finsbury Park');

  await button(page, 'Change the Eid prayers').click();
  await sheet.getByRole('button', { name: 'Remove this prayer' }).click();
  await sheet.getByRole('button', { name: 'Add the Eid prayers' }).click();
  await sheet.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Eid prayers saved')).toBeVisible();
  await expect(page.getByTestId('eid.prayers')).toContainText('Finsbury Park');
});
