import type { Page } from '@playwright/test';
import { readCatalog, signedCatalog } from '@/services/catalog';
import { expect, open, test } from './kit';

const AT = '2026-03-03T12:30:00Z';
const row = (page: Page, id: string) => page.getByTestId(`downloads.${id}`);

test('a reciter whom the server adds shows up by itself, and stays without it', async ({ page }) => {
  const catalog = await readCatalog('data/built/packs');
  const packs = [...catalog.packs, { ...catalog.packs[0], id: 'umar-tesnim', voice: 'Umar Tesnim' }];
  const good = JSON.stringify(signedCatalog({ ...catalog, packs }));
  let served = good.replace('Umar', 'Omar');
  await page.route('**/catalog/v1/quran.json?*', (route) => route.fulfill({ body: served }));
  await page.route('**/umar-tesnim/manifest.json', (route) => route.fulfill({ json: { files: [] } }));

  await open(page, '/downloads', { at: AT });
  await expect(row(page, 'delmir-kasvel')).toBeVisible();
  await expect
    .poll(() => page.evaluate(() => localStorage.getItem('device:velmo.catalog.live.stamps')))
    .toBeTruthy();
  await expect(row(page, 'umar-tesnim')).toHaveCount(0);

  for (served of [good, '<html>Log in to the Wi-Fi</html>']) {
    await page.clock.fastForward('25:00:00');
    await page.reload();
    await expect(row(page, 'umar-tesnim')).toHaveAccessibleName(/^Umar Tesnim, All 114 surahs/);
    await expect(row(page, 'sahl-marouni')).toBeVisible();
  }
});

test('a download goes on after the app was closed, and what is on the phone can be removed', async ({
  page,
}) => {
  test.slow(); // downloads and digests tens of megabytes
  await open(page, '/downloads');
  const voice = row(page, 'delmir-kasvel');
  await voice.dblclick(); // the second tap must not stop it
  await expect(voice).toHaveAccessibleName(/Downloading [1-9]\d* of 114/);
  const asked: string[] = [];
  page.on('request', (request) => asked.push(request.url()));
  await page.reload();
  await expect(voice).toHaveAccessibleName(/Downloading \d+ of 114/); // resumes by itself with the next surah
  await voice.click();
  await expect(voice).toHaveAccessibleName(/\d+ of 114 surahs on this phone · .+B, Get the other/);
  expect(asked.filter((url) => url.endsWith('/1.mp3'))).toEqual([]);

  const remove = page.getByTestId('downloads.delmir-kasvel.remove');
  await remove.click();
  await expect(remove).toHaveText(/Tap again to remove \d+ .B/i);
  await remove.click({ delay: 400 }); // no double tap
  await expect(voice).toHaveAccessibleName(/All 114 surahs · not on this phone, Get · 278 MB/);
});

test.describe('while the phone is put away', () => {
  test.use({ expectedErrors: [/ERR_FAILED/] });

  test('a download loses its connection, and goes on once the app is opened again', async ({ page }) => {
    await page.route('**/*.mp3', (file) => file.abort());
    await open(page, '/downloads');
    const voice = row(page, 'rovask');
    await voice.click();
    await expect(voice).toHaveAccessibleName(/Stopped: no connection/);
    await page.unroute('**/*.mp3');
    await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
    await expect(voice).toHaveAccessibleName(/Downloading/);
    await voice.click();
  });
});

test('on mobile data nothing starts unasked, and what waits starts with the Wi-Fi', async ({ page }) => {
  await page.addInitScript(() => {
    const connection = Object.assign(new EventTarget(), { type: 'cellular' });
    Object.defineProperty(navigator, 'connection', { value: connection });
  });
  const moveTo = (type: string) =>
    page.evaluate((next) => {
      const { connection } = navigator as unknown as { connection: EventTarget & { type: string } };
      connection.type = next;
      connection.dispatchEvent(new Event('change'));
    }, type);
  const asked: string[] = [];
  page.on('request', (request) => request.url().endsWith('.mp3') && asked.push(request.url()));

  await open(page, '/downloads');
  const voice = row(page, 'rovask');
  await voice.click();
  await expect(page.getByText('This phone is not on Wi-Fi. Download 349 MB anyway?')).toBeVisible();
  await page.getByRole('button', { name: 'Wait for Wi-Fi' }).click();
  await expect(voice).toHaveAccessibleName(/Waiting for Wi-Fi/);
  await page.reload();
  await expect(voice).toHaveAccessibleName(/Waiting for Wi-Fi/);
  expect(asked).toEqual([]);
  await moveTo('wifi');
  await expect(voice).toHaveAccessibleName(/Downloading/);
  await moveTo('cellular');
  await expect(voice).toHaveAccessibleName(/Waiting for Wi-Fi/);
  await page.getByTestId('downloads.wifi').click();
  await expect(voice).toHaveAccessibleName(/Downloading/);
  await voice.click();
});
