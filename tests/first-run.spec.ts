import type { Page } from '@playwright/test';
import { SETTINGS_KEY } from '@/core/document/split-store';
import { doubleTap, expect, open, test } from './kit';

const at = '2026-03-03T05:30:00Z';
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });

async function toPlaces(page: Page) {
  await open(page, '/', { at, settings: null });
  await page.getByTestId('firstRun.begin').click();
  await expect(page.getByTestId('firstRun.place')).toBeVisible();
}

/** Continues from the adhan step to the home screen. */
async function finish(page: Page) {
  await page.getByTestId('firstRun.notNow').click();
  await expect(page.getByTestId('firstRun.done')).toBeDisabled();
  await page.getByRole('radio', { name: /^Standard/ }).click();
  await page.getByTestId('firstRun.done').click();
  await expect(page.getByTestId('firstRun.times')).toHaveCount(0);
}

const stored = (page: Page) =>
  page.evaluate((key) => JSON.parse(localStorage.getItem(`travels:${key}`) ?? 'null'), SETTINGS_KEY);

test('a newcomer sees the welcome before anything of the home', async ({ page }) => {
  await page.addInitScript(() => {
    const seen = new Set<string>();
    const look = () => {
      const screen = document.elementFromPoint(innerWidth / 2, 200)?.closest('[data-testid]');
      if (screen) seen.add(screen.getAttribute('data-testid') ?? '');
      requestAnimationFrame(look);
    };
    requestAnimationFrame(look);
    Object.assign(window, { seen });
  });
  await open(page, '/', { settings: null });
  await expect(page.getByTestId('firstRun.begin')).toBeVisible();
  const seen = await page.evaluate(() => [...(window as unknown as { seen: Set<string> }).seen]);
  expect(seen.filter((screen) => !screen.startsWith('firstRun'))).toEqual([]);
});

test('a double tap on the first button chooses no city', async ({ page }) => {
  await open(page, '/', { settings: null });
  await doubleTap(page.getByTestId('firstRun.begin'));
  await expect(page.getByTestId('firstRun.place')).toBeVisible();
});

test('a searched city gives its times, and what was answered is never asked again', async ({ page }) => {
  await toPlaces(page);
  await page.getByRole('textbox', { name: 'Search for a city' }).fill('london');
  await button(page, 'London, England · GB').click();

  const adhan = page.getByTestId('firstRun.adhan');
  await expect(adhan).toContainText('In London, England, today:');
  await expect(adhan.getByRole('group', { name: 'Maghrib 5:44 PM' })).toBeVisible(); // the time in almanacs
  await page.reload();
  await expect(adhan).toBeVisible();
  await finish(page);
  await expect(page.getByTestId('home.chip.chooseMasjid')).toBeVisible();
  await expect(page.getByTestId('home.chip.quiet')).toHaveText('Notifications are off: no adhan');

  await page.reload();
  await expect(page.getByRole('tab', { name: 'Home' })).toBeVisible();
  await page.clock.runFor(2000);
  await expect(page).toHaveURL(/\/$/);
});

test.describe('without a network', () => {
  test.use({ expectedErrors: [/ERR_INTERNET_DISCONNECTED/] });

  test('the search doesn’t say that a city is missing, and finds it once there is a network', async ({
    page,
    context,
  }) => {
    await open(page, '/', { at, settings: null });
    await context.setOffline(true);
    await page.getByTestId('firstRun.begin').click();
    await page.getByRole('textbox', { name: 'Search for a city' }).fill('leeds');
    await page.clock.runFor(4000);
    await expect(button(page, 'Type coordinates')).toBeVisible();
    await expect(page.getByText(/^No cities/)).toHaveCount(0);
    await context.setOffline(false);
    await page.clock.runFor(4000);
    await expect(button(page, 'Leeds, England · GB')).toBeVisible();
  });
});

test('typed coordinates and the phone’s position give the place, its method and its zone', async ({
  page,
  context,
}) => {
  await toPlaces(page);
  await page.getByRole('textbox', { name: 'Search for a city' }).fill('qqq');
  await button(page, 'Type coordinates').click();
  await page.getByRole('textbox', { name: 'Latitude' }).fill('30,0444');
  await page.getByRole('textbox', { name: 'Longitude' }).fill('310');
  await expect(page.getByText('Latitude runs from -90 to 90')).toBeVisible();
  await page.getByRole('textbox', { name: 'Longitude' }).fill('31.2357');
  await button(page, 'Use these coordinates').click();
  await expect(page.getByTestId('firstRun.adhan')).toContainText(
    'In Cairo, EG, today, on this phone’s clock:',
  );
  expect(await stored(page)).toMatchObject({
    location: { label: 'Cairo, EG', lat: 30.0444, lng: 31.2357, zone: 'Africa/Cairo' },
    followLocation: false,
    method: 'egyptian',
  });

  await button(page, 'Back').click();
  await context.grantPermissions(['geolocation']);
  await context.setGeolocation({ latitude: 24.86, longitude: 67.01 });
  await button(page, 'Use my location').click();
  await expect(page.getByTestId('firstRun.adhan')).toContainText('In Karachi, Sindh, today:');
  expect(await stored(page)).toMatchObject({
    location: { lat: 24.86, lng: 67.01, zone: 'Europe/London' }, // the phone's zone
    followLocation: true,
    method: 'karachi',
  });
  await finish(page);
});

test('every refusal shows a message and a way to continue', async ({ page, context }) => {
  const devtools = await context.newCDPSession(page);
  for (const name of ['geolocation', 'notifications']) {
    await devtools.send('Browser.setPermission', { permission: { name }, setting: 'denied' });
  }
  await toPlaces(page);
  await button(page, 'Use my location').click();
  await expect(page.getByText('Location permission is off.')).toBeVisible();

  await context.grantPermissions(['geolocation']);
  await context.setGeolocation(null);
  await button(page, 'Use my location').click();
  await expect(page.getByText('Your location could not be found.')).toBeVisible();

  await page.evaluate(() => {
    const { setItem } = Storage.prototype;
    Storage.prototype.setItem = () => {
      Storage.prototype.setItem = setItem;
      throw new Error('The disk is full');
    };
  });
  await button(page, 'London, England · GB').click();
  await expect(page.getByText('Your settings could not be saved on this phone.')).toBeVisible();
  await expect(page.getByTestId('firstRun.notSaved')).toBeVisible();
  expect(await stored(page)).toBeNull();
  await button(page, 'London, England · GB').click();

  await expect(page.getByText('Notifications for Velmo are turned off')).toBeVisible();
  await finish(page);
});

test('a user who leaves it unfinished is asked again when they come back', async ({ page }) => {
  await open(page, '/', { at, settings: null });
  const welcome = page.getByTestId('firstRun.welcome');
  const awayFor = async (ms: number) => {
    for (const state of ['hidden', 'visible']) {
      await page.evaluate((visibilityState) => {
        Object.defineProperty(document, 'visibilityState', { value: visibilityState, configurable: true });
        document.dispatchEvent(new Event('visibilitychange'));
      }, state);
      await page.clock.runFor(state === 'hidden' ? ms : 1000);
    }
  };
  await expect(welcome).toBeVisible();
  await page.goBack();
  await expect(welcome).toHaveCount(0);
  await awayFor(50_000);
  await expect(welcome).toHaveCount(0);
  await awayFor(60_000);
  await expect(welcome).toBeVisible();
});
