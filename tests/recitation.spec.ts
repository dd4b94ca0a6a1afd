import type { Page, Route } from '@playwright/test';
import { ayahWords } from '@/core/quran/units';
import { expect, open, test } from './kit';
import { hearSurah, openRecitation, wordLags } from './recitation';

const IKHLAS = 112;
const WORDS = [1, 2, 3, 4].reduce((sum, ayah) => sum + ayahWords(IKHLAS, ayah), 0);

for (const rate of [0.75, 1.5] as const) {
  test(`at speed ${rate} each word lights up as it is heard`, async ({ page, house }) => {
    await openRecitation(page, house.address);
    await hearSurah(page, IKHLAS, rate);
    const lags = await wordLags(page, IKHLAS);
    expect(lags).toHaveLength(WORDS);
    expect(Math.max(...lags.map(Math.abs))).toBeLessThan(100);
  });
}

const line = (page: Page) => page.getByTestId('dock.line');

test('what is heard in the reader goes on elsewhere, and is steered there', async ({ page }) => {
  await open(page, '/surah/112');
  await page.getByTestId('dock.play').click();
  await page.getByTestId('dock.chevronUp').click();
  await expect(line(page)).toHaveText('Idris Rovask');
  await page.getByTestId('dock.speed').click();
  await expect(page.getByTestId('dock.speed')).toHaveText('1.25×');
  await page.getByTestId('dock.nextAyah').dblclick();
  await expect(page.getByTestId('dock.wrap')).toContainText('Al-Ikhlaas · ayah 3 of 4');

  await page.getByTestId('reader.back').click();
  const mini = page.getByTestId('mini').filter({ visible: true });
  await expect(mini).toContainText('Al-Ikhlaas · ayah 4'); // by itself
  await mini.getByTestId('mini.toggle').click();
  await expect(mini).toBeHidden(); // paused, it leaves the picture free
});

test('of two tabs the one that began last is heard', async ({ page, context }) => {
  const play = (tab: Page) => tab.getByTestId('dock.play');
  await open(page, '/surah/112');
  await play(page).click();
  await expect(play(page)).toHaveAccessibleName('Pause');
  const other = await context.newPage();
  await other.goto('/surah/113');
  await play(other).click();
  await expect(play(page)).toHaveAccessibleName('Play');
  await expect(play(other)).toHaveAccessibleName('Pause');
});

test.describe('a bad network', () => {
  test.use({ expectedErrors: [/recitations/] });

  const broken: [string, (route: Route) => Promise<void>][] = [
    ['that is away', (route) => route.abort()],
    ['with an error page', (route) => route.fulfill({ body: '<h1>Welcome</h1>', contentType: 'text/html' })],
    ['with another file in its place', (route) => route.fulfill({ body: 'x'.repeat(77_184) })],
  ];
  for (const [what, answer] of broken) {
    test(`${what} costs a message and another try`, async ({ page }) => {
      await page.route('**/recitations/rovask/112.mp3', answer);
      await open(page, '/surah/112');
      await page.getByTestId('dock.play').click();
      await expect(page.getByTestId('dock.retry')).toBeVisible();
      await expect(line(page)).toContainText('Al-Ikhlaas');
      await page.unroute('**/recitations/rovask/112.mp3');
      await page.getByTestId('dock.retry').click();
      await expect(line(page)).toHaveText('Idris Rovask');
      await expect(page.getByTestId('dock.play')).toHaveAccessibleName('Pause');
    });
  }
});

test('a reciter who is being downloaded goes on coming after the app was closed', async ({ page }) => {
  await open(page, '/downloads');
  const row = page.getByTestId('downloads.delmir-kasvel');
  await row.getByText(/^Get/i).click();
  await expect(row).toContainText('tap to stop');
  await page.reload();
  await expect(row).toContainText('tap to stop');
  await row.getByText('tap to stop').click();
  await expect(row).not.toContainText('tap to stop');
  await page.reload();
  await expect(row).toContainText(/Get/i);
});
