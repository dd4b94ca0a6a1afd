import type { Page } from '@playwright/test';
import { dayEvents } from '@/core/prayer/day';
import { defaultDeviceRecords, PERSON_DEVICE_KEY } from '@/core/settings/records';
import { toCalcSettings } from '@/core/settings/updaters';
import { expect, LONDONER, open, test } from './kit';

const { maghrib } = dayEvents('2026-03-03', toCalcSettings(LONDONER));
const SECOND = 1000;
const secondsBefore = (count: number) => new Date(Number(maghrib) - count * SECOND).toISOString();

/** What the browser has shown and what it plays. */
declare const told: { notices: string[]; sounds: HTMLAudioElement[] };

test.beforeEach(async ({ page, context }) => {
  await context.grantPermissions(['notifications']);
  await page.addInitScript(() => {
    const told = { notices: [] as string[], sounds: [] as HTMLMediaElement[] };
    const { Notification } = window;
    const { play } = HTMLMediaElement.prototype;
    Object.assign(window, {
      told,
      Notification: class extends Notification {
        static permission: NotificationPermission = 'granted';
        constructor(title: string, options?: NotificationOptions) {
          super(title, options);
          told.notices.push(title);
        }
      },
    });
    HTMLMediaElement.prototype.play = function () {
      told.sounds.push(this);
      return play.call(this);
    };
  });
});

/** The app is ready once it has left the adhan with the browser. */
const armed = (page: Page) =>
  expect
    .poll(() => page.evaluate(() => localStorage.getItem('velmo-browser.notices')))
    .toContain('2026-03-03:maghrib');

test('the adhan comes on time and sounds, also after a reload', async ({ page }) => {
  await open(page, '/', { at: secondsBefore(20) });
  await armed(page);
  await page.reload();
  await page.mouse.click(5, 5); // a page that was never touched may not sound
  await page.clock.runFor(5 * SECOND);
  expect(await page.evaluate(() => told.notices)).toEqual([]);

  await page.clock.runFor(20 * SECOND);
  expect(await page.evaluate(() => told.notices)).toEqual([expect.stringMatching(/^Maghrib · 5:\d\d/)]);
  await expect
    .poll(() => page.evaluate(() => told.sounds.map(({ src, currentTime }) => [src, currentTime > 0])))
    .toEqual([[expect.stringMatching(/adhan_standard\.mp3$/), true]]);
});

test('in a quiet span the notice comes without its sound', async ({ page }) => {
  const setAt = Number(maghrib) - 60 * SECOND;
  const quiet = { span: 'next', setAt, until: Number(maghrib) };
  const stored = { [PERSON_DEVICE_KEY]: { ...defaultDeviceRecords(), quiet } };
  await open(page, '/', { at: secondsBefore(20), stored });
  await armed(page);
  await page.clock.runFor(30 * SECOND);
  expect(await page.evaluate(() => [told.notices.length, told.sounds.length])).toEqual([1, 0]);
});
