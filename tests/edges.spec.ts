import { readdirSync } from 'node:fs';
import type { Page } from '@playwright/test';
import { masjidKey } from '@/core/masjid/in-force';
import { perPrayer } from '@/core/prayer/terms';
import { faults } from './edges';
import { expect, LONDONER, open, pairTv, said, test } from './kit';

const masjid = { ...LONDONER.masjid, iqamah: perPrayer(() => ({ mode: 'after' as const, minutes: 20 })) };

/** For the addresses that name something. */
const samples = (tv: string): Record<string, string> => ({
  'surah/[n]': 'surah/18',
  'settings/[section]': 'settings/calendar',
  choose: 'choose?row=method',
  time: 'time?row=taraweeh',
  iqamah: 'iqamah?prayer=isha',
  verse: 'verse?ref=2:255',
  adhan: 'adhan?prayer=dhuhr',
  'masjid-page': `masjid-page?key=${encodeURIComponent(masjidKey(masjid, LONDONER.friday))}`,
  'tvs/[tv]': `tvs/${tv}`,
  'tvs/send': `tvs/send?tv=${tv}`,
  'tvs/settings': `tvs/settings?tv=${tv}`,
  'tvs/surah': `tvs/surah?tv=${tv}`,
});

const ROUTES = readdirSync('app', { recursive: true, encoding: 'utf8' })
  .filter((file) => file.endsWith('.tsx') && !/_layout|not-found|first-run/.test(file))
  .map((file) => file.replace('(tabs)/', '').replace(/(\/?index)?\.tsx$/, ''));

const BARS = { top: 24, bottom: 48 };

for (const { look, width, height, insets, large = false } of [
  { look: 'on a small phone', width: 360, height: 640, insets: BARS },
  { look: 'on its side', width: 844, height: 390, insets: { top: 24, left: 40, right: 48 } },
  { look: 'in the largest texts', width: 360, height: 640, insets: BARS, large: true },
])
  test.describe(look, () => {
    test.beforeEach(async ({ page }) => {
      await page.setViewportSize({ width, height });
      await page.emulateMedia({ reducedMotion: 'reduce' });
      const devtools = await page.context().newCDPSession(page);
      await devtools.send('Emulation.setSafeAreaInsetsOverride', { insets });
      await page.addInitScript(
        (size) => {
          document.addEventListener('readystatechange', () => {
            document.documentElement.style.fontSize = size;
          });
        },
        large ? '130%' : '',
      );
    });
    const calm = (page: Page, place: string) => expect.poll(() => faults(page), place).toEqual([]);

    test('each step of the first run is calm', async ({ page }) => {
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

    test('every address opens a calm screen', async ({ page }) => {
      test.slow();
      await open(page, '/', {
        settings: { masjid, display: { ...LONDONER.display, textSize: large ? 'larger' : 'standard' } },
      });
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
          await page.evaluate((path) => {
            history.pushState(null, '', path);
            dispatchEvent(new PopStateEvent('popstate'));
          }, `/${address}`);
          await page.waitForFunction(() => history.state?.id); // the router has taken the address
          await expect.poll(() => said(page), { intervals: [30] }).not.toEqual([]);
          await expect(page.getByTestId('nowhere')).toHaveCount(0);
          await calm(page, address);
        });
      }
    });
  });
