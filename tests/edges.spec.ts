import type { Locator, Page } from '@playwright/test';
import { HIFZ_KEY } from '@/core/document/split-store';
import { faults } from './edges';
import { expect, LONDONER, open, pairTv, screenReaderLines, test } from './kit';
import { LEARNED, LIVED_IN, masjid, RAMADAN, ROUTES, samples } from './screens';

/** Opens another screen without reloading the app. */
async function go(page: Page, address: string) {
  await page.evaluate((path) => {
    history.pushState(null, '', path);
    dispatchEvent(new PopStateEvent('popstate'));
  }, address);
  await page.waitForFunction(() => history.state?.id); // the router has handled the address
}

const BARS = { top: 24, bottom: 48 };

for (const { look, width, height, insets, large = false, letters = large ? '130%' : '' } of [
  { look: 'on a small phone', width: 360, height: 640, insets: BARS },
  { look: 'on its side', width: 844, height: 390, insets: { top: 24, left: 40, right: 48 } },
  { look: 'in the largest texts', width: 360, height: 640, insets: BARS, large: true },
  { look: 'with letters twice as large', width: 390, height: 844, insets: BARS, letters: '200%' },
])
  test.describe(look, () => {
    test.beforeEach(async ({ page }) => {
      await page.setViewportSize({ width, height });
      await page.emulateMedia({ reducedMotion: 'reduce' });
      const devtools = await page.context().newCDPSession(page);
      await devtools.send('Emulation.setSafeAreaInsetsOverride', { insets });
      await page.addInitScript((size) => {
        document.addEventListener('readystatechange', () => {
          document.documentElement.style.fontSize = size;
        });
      }, letters);
    });
    const display = { ...LONDONER.display, textSize: large ? ('larger' as const) : ('standard' as const) };
    const calm = (page: Page, place: string) => expect.poll(() => faults(page), place).toEqual([]);

    test('each step of the first run is without layout faults', async ({ page }) => {
      await open(page, '/', { settings: null });
      await page.getByTestId('firstRun.begin').waitFor();
      await calm(page, 'welcome');
      await page.getByTestId('firstRun.begin').click();
      await page.getByRole('button', { name: 'London, England' }).waitFor();
      await calm(page, 'place');
      await page.getByRole('button', { name: 'London, England' }).click();
      await page.getByTestId('firstRun.notNow').waitFor();
      await calm(page, 'adhan');
      await page.getByTestId('firstRun.notNow').click();
      await page.getByTestId('firstRun.done').waitFor();
      await calm(page, 'times');
    });

    test('the screens are without layout faults after a year with the app', async ({ page }) => {
      test.slow();
      await open(page, '/', {
        at: RAMADAN,
        settings: { ...LIVED_IN, display },
        stored: { 'velmo.hint.deck': '1', [HIFZ_KEY]: LEARNED },
      });
      const spot = (id: string) => page.getByTestId(id);
      /** Opens a sheet, checks it, and closes it again. */
      const sheet = async (name: string, opener: Locator) => {
        await opener.click();
        await expect(spot('sheet.panel')).toContainText(name);
        await calm(page, name);
        await page.keyboard.press('Escape');
        await expect(spot('sheet.panel')).toHaveCount(0);
      };
      await spot('home.rail').click();
      await expect(spot('home.times')).toContainText('Today’s fast');
      await calm(page, 'times');
      await page.keyboard.press('Escape');
      await spot('home.deck.handle').click();
      await expect(spot('home.deck.quran')).toContainText('Al-Muminoon');
      await calm(page, 'deck');

      await go(page, '/quran');
      await expect(spot('quran.continue')).toBeInViewport();
      for (const list of ['Juz', 'Page', 'Saved', 'Surah']) {
        await page.getByRole('tab', { name: list, exact: true }).click();
        await calm(page, list);
      }
      await sheet('Your readings', page.getByRole('button', { name: 'Your readings' }));
      await page.getByRole('tab', { name: 'Listen' }).click();
      await expect(spot('listen')).toContainText('Al-Mumtahana');
      await calm(page, 'listen');
      await sheet('My revision', page.getByRole('button', { name: /^Open My revision/ }));
      await sheet('New playlist', spot('listen.new'));
      await page.getByRole('tab', { name: 'Hifz' }).click();
      await calm(page, 'hifz');
      await go(page, '/hifz/lesson?kind=new');
      await spot('hifz.begin').click();
      await expect(spot('hifz.text')).toBeVisible();
      await calm(page, 'lesson');

      await go(page, '/surah/18?ayah=46&mode=verse');
      await expect(spot('verse.46')).toBeVisible();
      await calm(page, 'reader');
      await sheet('Go to', spot('reader.title'));
      await spot('verse.46').click({ delay: 700, position: { x: 100, y: 90 } });
      await expect(spot('ayah.save')).toBeVisible();
      await calm(page, 'held ayah');
      await sheet('Share', spot('ayah.share'));
      await go(page, '/surah/18?ayah=1&from=saved');
      await expect(spot('reader.visit')).toBeVisible();
      await calm(page, 'visit');
    });

    test('every address opens a screen without layout faults', async ({ page }) => {
      test.slow();
      await open(page, '/', { settings: { masjid, display } });
      await expect(page.getByTestId('home.hero.main')).toBeVisible();
      for (const [door, place] of [
        ['home.rail', 'home.times'],
        ['home.deck.handle', 'home.deck'],
      ]) {
        await page.getByTestId(door).click();
        await expect(page.getByTestId(place)).toBeInViewport();
        await calm(page, place);
        await page.keyboard.press('Escape');
        await expect(page.getByTestId(place)).not.toBeInViewport();
      }
      await pairTv(page);
      const tv = new URL(page.url()).pathname.split('/').at(-1) ?? '';
      for (const route of ROUTES) {
        const address = samples(tv)[route] ?? route;
        await test.step(address, async () => {
          await go(page, `/${address}`);
          await expect.poll(() => screenReaderLines(page), { intervals: [30] }).not.toEqual([]);
          await expect(page.getByTestId('nowhere')).toHaveCount(0);
          await calm(page, address);
        });
      }
    });
  });
