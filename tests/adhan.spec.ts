import type { Page } from '@playwright/test';
import { defaultDeviceRecords, PERSON_DEVICE_KEY } from '@/core/document/records';
import { SETTINGS_KEY } from '@/core/document/split-store';
import { toCalcSettings } from '@/core/document/updaters';
import { dayEvents } from '@/core/prayer/day';
import { expect, LONDONER, open, test } from './kit';
import { holdRecitations } from './recitation';

const { maghrib } = dayEvents('2026-03-03', toCalcSettings(LONDONER));
const minutesBefore = (count: number) => new Date(Number(maghrib) - count * 60_000).toISOString();

/** The notices and sounds of the browser. */
declare const told: { notices: Notification[]; sounds: HTMLAudioElement[] };

test.beforeEach(async ({ page, context }) => {
  await context.grantPermissions(['notifications']);
  await page.addInitScript(() => {
    const told = { notices: [] as Notification[], sounds: [] as HTMLMediaElement[] };
    const { Notification } = window;
    const { play } = HTMLMediaElement.prototype;
    Object.assign(window, {
      told,
      Notification: class extends Notification {
        static permission: NotificationPermission = 'granted';
        constructor(title: string, options?: NotificationOptions) {
          super(title, options);
          told.notices.push(this);
        }
      },
    });
    HTMLMediaElement.prototype.play = function () {
      told.sounds.push(this);
      return play.call(this);
    };
  });
});

/** Waits until the app has planned the adhan. */
const armed = (page: Page) =>
  expect
    .poll(() => page.evaluate(() => localStorage.getItem('velmo-browser.notices')))
    .toContain('2026-03-03:maghrib');

const titles = (page: Page) => page.evaluate(() => told.notices.map(({ title }) => title));

/** Taps the adhan's notice after it has sounded for `ms`. */
async function tapAfter(page: Page, ms: number) {
  await open(page, '/', { at: minutesBefore(5) });
  await armed(page);
  await page.mouse.click(5, 5); // a page that was never touched may not sound
  await page.clock.fastForward('05:00');
  await expect.poll(() => titles(page)).toHaveLength(1);
  await page.clock.fastForward(ms);
  await page.evaluate(() => told.notices[0].onclick?.(new Event('click')));
}

/** The position of each playing sound. */
const heard = (page: Page) =>
  page.evaluate(() => told.sounds.filter(({ paused }) => !paused).map(({ currentTime }) => currentTime));

/** Whether each playing sound is an adhan. */
const areAdhans = (page: Page) =>
  page.evaluate(() => told.sounds.filter(({ paused }) => !paused).map(({ src }) => src.includes('adhan')));

test('the adhan comes on time and sounds, also after a reload', async ({ page }) => {
  await open(page, '/', { at: minutesBefore(5) });
  await armed(page);
  await page.reload();
  await page.mouse.click(5, 5); // a page that was never touched may not sound
  await page.clock.fastForward('01:00');
  expect(await titles(page)).toEqual([]);

  await page.clock.fastForward('04:00');
  expect(await titles(page)).toEqual([expect.stringMatching(/^Maghrib · 5:\d\d/)]);
  await expect
    .poll(() => page.evaluate(() => told.sounds.map(({ src, currentTime }) => [src, currentTime > 0])))
    .toEqual([[expect.stringMatching(/adhan_standard\.mp3$/), true]]);
});

test('settings that can no longer be read do not take the adhan away', async ({ page }) => {
  await open(page, '/', { at: minutesBefore(5) });
  await armed(page);
  await page.evaluate((key) => localStorage.setItem(`travels:${key}`, 'broken'), SETTINGS_KEY);
  await page.reload();
  await expect(page.getByTestId('firstRun.begin')).toBeVisible();
  await page.clock.fastForward('05:00');
  await expect.poll(() => titles(page)).toHaveLength(1);
});

test('after starting afresh the old adhans no longer sound', async ({ page }) => {
  await open(page, '/settings/backup', { at: minutesBefore(5) });
  await armed(page);
  await page.getByTestId('settings.door.afresh').click();
  await page.getByRole('button', { name: 'Start afresh', exact: true }).click();
  await expect(page.getByTestId('firstRun.begin')).toBeVisible();
  await page.clock.fastForward('05:00');
  expect(await titles(page)).toEqual([]);
});

test('during quiet time the notice appears without its sound', async ({ page }) => {
  const setAt = Number(maghrib) - 10 * 60_000;
  const quiet = { span: 'next', setAt, until: Number(maghrib) };
  const stored = { [PERSON_DEVICE_KEY]: { ...defaultDeviceRecords(), quiet } };
  await open(page, '/', { at: minutesBefore(5), stored });
  await armed(page);
  await page.clock.fastForward('05:00');
  expect(await page.evaluate(() => [told.notices.length, told.sounds.length])).toEqual([1, 0]);
});

test('a tap on the notice opens the adhan at the word that is being called, until it is stopped', async ({
  page,
}) => {
  await tapAfter(page, 64_000);
  await expect(page).toHaveURL(/\/adhan\?prayer=maghrib/);
  await expect(page.getByText('I bear witness that there is no god but Allah')).toBeVisible();
  await expect(page.getByText('2 of 2')).toBeVisible();
  await expect.poll(async () => (await heard(page)).map((time) => time > 63 && time < 100)).toEqual([true]);

  await page.getByRole('button', { name: 'Stop the adhan' }).click();
  await expect(page).toHaveURL('/');
  expect(await heard(page)).toEqual([]);
});

test('a recitation gives way to the adhan and its screen', async ({ page }) => {
  const settings = { quran: { ...LONDONER.quran, side: 'listen' } } as const;
  await open(page, '/quran', { at: minutesBefore(5), settings });
  await armed(page);
  await page.getByRole('button', { name: 'Play After each prayer' }).click();
  await expect.poll(() => heard(page)).toHaveLength(1);
  await page.clock.fastForward('05:00');
  await expect.poll(() => areAdhans(page)).toEqual([true]);
  await page.evaluate(() => told.notices[0].onclick?.(new Event('click')));
  await expect(page).toHaveURL(/\/adhan\?prayer=maghrib/);
  await expect.poll(() => areAdhans(page)).toEqual([true]);
});

test('the sound of a lesson that arrives during the adhan waits until its screen is closed', async ({
  page,
}) => {
  const send = await holdRecitations(page);
  const settings = { hifz: { ...LONDONER.hifz, setup: true } };
  await open(page, '/hifz', { at: minutesBefore(5), settings });
  await armed(page);
  await page.clock.fastForward('05:00');
  await page.getByRole('button', { name: 'Start the lesson' }).click();
  await expect(page.getByTestId('hifz.begin')).toBeVisible();
  await page.evaluate(() => told.notices[0].onclick?.(new Event('click')));
  await expect.poll(() => areAdhans(page)).toEqual([true]);
  const arrived = page.waitForEvent('requestfinished', (file) => file.url().endsWith('.mp3'));
  send();
  await arrived;
  await page.waitForTimeout(2000);
  expect(await areAdhans(page)).toEqual([true]);
  await page.getByRole('button', { name: 'Stop the adhan' }).click();
  await expect.poll(() => areAdhans(page)).toEqual([false]);
});

test('closing the adhan does not ask what to do with the form below it', async ({ page }) => {
  await open(page, '/masjid', { at: minutesBefore(5) });
  await armed(page);
  await page.getByRole('button', { name: /^Can’t find your masjid/ }).click();
  const name = page.getByRole('textbox', { name: 'Its name' });
  await name.fill('Reading room');
  const stop = page.getByRole('button', { name: 'Stop the adhan' });
  for (const [at, close] of [() => page.goBack(), () => stop.click()].entries()) {
    await page.clock.fastForward(at ? '02:00:00' : '05:00');
    await expect.poll(() => titles(page)).toHaveLength(at + 1);
    await page.evaluate((which) => told.notices[which].onclick?.(new Event('click')), at);
    await expect(stop).toBeVisible();
    await close();
    await expect(stop).toBeHidden();
    await page.waitForTimeout(500); // the browser goes back a moment later
    await expect(page).toHaveURL('/masjid-add');
    await expect(page.getByRole('dialog')).toBeHidden();
    await expect(name).toHaveValue('Reading room');
  }
});

test('after the adhan has ended its notice opens the home screen', async ({ page }) => {
  await tapAfter(page, 250_000);
  await expect(page).toHaveURL('/');
  await expect(page.getByRole('button', { name: 'Stop the adhan' })).toBeHidden();
});

test('the sheet silences what a quiet span covers, and sets the sound of each prayer', async ({ page }) => {
  const silent = () =>
    page.evaluate(() => {
      const waiting: { id: string; sound: string | null }[] = JSON.parse(
        localStorage.getItem('velmo-browser.notices') ?? '[]',
      );
      return waiting.flatMap(({ id, sound }) => (!sound && /^\d/.test(id) ? id : [])).sort();
    });
  await open(page, '/adhan-sound', { at: minutesBefore(5) });
  await armed(page);
  await page.getByRole('button', { name: '2 hours' }).click();
  await expect.poll(silent).toEqual(['2026-03-03:isha', '2026-03-03:maghrib']);
  await page.getByRole('button', { name: 'Undo' }).click();
  await expect.poll(silent).toEqual([]);

  await page.getByRole('radio', { name: 'Vibrate for Fajr' }).click();
  await expect(page.getByTestId('sound-sheet.said')).toHaveText('Fajr: Vibrate');
  await expect.poll(silent).toHaveLength(7);
  await page.keyboard.press('Escape');
  await expect(page).toHaveURL('/');
});
