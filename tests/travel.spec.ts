import { SETTINGS_KEY } from '@/core/document/split-store';
import { expect, LONDONER, open, test } from './kit';

test('the place follows the phone until a city is chosen', async ({ page, context }) => {
  await context.grantPermissions(['geolocation']);
  await context.setGeolocation({ latitude: 24.86, longitude: 67.01 });
  await open(page, '/', { at: '2026-03-03T05:30:00Z', settings: { followLocation: true } });
  await page.clock.runFor(2000);
  await page.goto('/location');
  await expect(page.getByText('Following your location · Karachi, Sindh')).toBeVisible();

  await page.getByRole('switch', { name: 'Also when Velmo is closed' }).click();
  await page.getByRole('button', { name: 'Continue' }).click();
  await expect(page.getByText('Velmo was not allowed to use your location all the time')).toBeVisible();

  await page.getByRole('button', { name: 'Leeds, England · GB' }).click();
  await expect(page.getByText('Saved: Leeds, England. Velmo no longer follows your location.')).toBeVisible();
  await expect(page).toHaveURL(/\/$/);
});

test('a place that was reached before the phone knew its zone gets it later', async ({ page, context }) => {
  await context.grantPermissions(['geolocation']);
  await context.setGeolocation({ latitude: 51.5, longitude: -0.13 });
  const location = { ...LONDONER.location, zone: 'America/New_York' };
  await open(page, '/', { at: '2026-03-03T05:30:00Z', settings: { followLocation: true, location } });
  await page.clock.runFor(2000);
  await expect
    .poll(() => page.evaluate((key) => localStorage.getItem(`travels:${key}`), SETTINGS_KEY))
    .toContain('"zone":"Europe/London"');
});

test('a position that is found late leaves alone the city that was chosen meanwhile', async ({
  page,
  context,
}) => {
  await context.grantPermissions(['geolocation']);
  await page.addInitScript(() => {
    const karachi = { coords: { latitude: 24.86, longitude: 67.01 } } as GeolocationPosition;
    navigator.geolocation.getCurrentPosition = (found) => {
      addEventListener('found', () => found(karachi), { once: true });
    };
  });
  await open(page);
  await page.getByRole('button', { name: /Open the day’s times/ }).click();
  const place = page.getByTestId('home.times').getByRole('button', { name: 'London', exact: true });
  await place.click({ delay: 800 });
  await expect(page.getByRole('button', { name: 'Checking your location…' })).toBeVisible();
  await page.getByRole('button', { name: 'Checking your location…' }).click();
  await page.getByRole('button', { name: 'Leeds, England · GB' }).click();
  await expect(page).toHaveURL(/\/$/);

  await page.evaluate(() => dispatchEvent(new Event('found')));
  await expect(page.getByRole('button', { name: 'Leeds, England', exact: true })).toBeVisible();
});

test('after a journey it asks about the place until the answer is saved', async ({ page }) => {
  const location = { label: 'Istanbul', lat: 41.01, lng: 28.98, zone: 'Europe/Istanbul' };
  await open(page, '/', { settings: { location } });
  const question = page.getByRole('button', { name: 'Still in Istanbul?' });
  await question.click();
  await page.evaluate(() => {
    const { setItem } = Storage.prototype;
    Storage.prototype.setItem = () => {
      Storage.prototype.setItem = setItem;
      throw new Error('The store is full');
    };
  });
  const keep = page.getByRole('button', { name: 'Keep Istanbul' });
  await keep.click();
  await expect(page.getByText('Couldn’t save that on this phone.')).toBeVisible();
  await keep.click();
  await expect(page.getByText('Kept Istanbul')).toBeVisible();
  await expect(question).toHaveCount(0);
});
