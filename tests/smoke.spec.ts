import { SETTINGS_KEY } from '@/core/document/split-store';
import { expect, LONDONER, open, test } from './kit';

test('the app opens, on its first day and on any other', async ({ page }) => {
  await open(page, '/', { at: '2026-03-03T05:30:00Z', settings: null });
  await expect(page.locator('#root')).not.toBeEmpty();
  await open(page, '/');
  await expect(page.locator('#root')).not.toBeEmpty();
});

const TROUBLES: Record<string, () => void> = {
  'refuses its store': () =>
    Object.defineProperty(window, 'localStorage', {
      get: () => {
        throw new DOMException('Access is denied for this document.', 'SecurityError');
      },
    }),
  'has no room left': () => {
    Storage.prototype.setItem = () => {
      throw new DOMException('The quota has been exceeded.', 'QuotaExceededError');
    };
  },
  'holds a damaged notice': () => localStorage.setItem('velmo-browser.notices', '[{"id":"2026-03'),
};

for (const [trouble, arrange] of Object.entries(TROUBLES)) {
  test(`the app opens in a browser that ${trouble}`, async ({ page }) => {
    await page.addInitScript(arrange);
    await page.goto('/');
    await expect(page.getByRole('button', { name: /^(Begin|Choose city)$/ })).toBeVisible();
  });
}

test('two tabs keep each other’s settings', async ({ page, context }) => {
  await open(page, '/settings/calendar');
  const other = await context.newPage();
  await other.goto(page.url());
  const maghrib = 'settings.row.hijriMaghrib';
  await page.getByTestId(maghrib).click();
  await expect(other.getByTestId(maghrib)).toBeChecked();
  await other.getByRole('button', { name: 'Increase Hijri date adjustment' }).click();
  const stored = await page.evaluate((key) => localStorage.getItem(`travels:${key}`), SETTINGS_KEY);
  expect(JSON.parse(stored ?? '')).toMatchObject({
    location: LONDONER.location,
    hijriAtMaghrib: true,
    hijriAdjustDays: 1,
  });
});

test('settings that can be read only at the second try don’t start the first run', async ({ page }) => {
  await page.addInitScript(() => {
    const { getItem } = Storage.prototype;
    const until = performance.now() + 3000;
    Storage.prototype.getItem = function (key) {
      if (key.endsWith('velmo.settings') && performance.now() < until) throw new Error('busy');
      return getItem.call(this, key);
    };
  });
  await open(page, '/');
  await expect(page.getByTestId('home.rail')).toBeVisible();
  await expect(page).toHaveURL('/');
});

test.describe('when a piece of its code is lost on the way', () => {
  test.use({ expectedErrors: [/LogScreen|ERR_INTERNET_DISCONNECTED/] });

  test('a screen comes at the next try, but the page stays while there is no network', async ({
    page,
    context,
  }) => {
    await page.route(/LogScreen/, (piece) => piece.abort());
    await open(page, '/log');
    const again = page.getByRole('button', { name: 'Try again' });
    await context.setOffline(true);
    await again.click();
    await expect(again).toBeVisible();
    await context.setOffline(false);
    await page.unroute(/LogScreen/);
    await again.click();
    await expect(page.getByTestId('log')).toBeVisible();
  });
});
