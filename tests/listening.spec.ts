import { resolve } from 'node:path';
import type { Page } from '@playwright/test';
import { newInvite } from '@/services/contributions';
import { expect, LONDONER, now, open, pairTv, test } from './kit';
import { getModel, hearing } from './microphone';

test.use(hearing(resolve('recognition/testing/recordings/ikhlas.wav')));

/** Counts the microphones that are on. */
async function watchMicrophones(page: Page) {
  await page.addInitScript(() => {
    const tracks: MediaStreamTrack[] = [];
    const { mediaDevices } = navigator;
    const ask = mediaDevices.getUserMedia.bind(mediaDevices);
    mediaDevices.getUserMedia = async (wanted) => {
      const stream = await ask(wanted);
      tracks.push(...stream.getTracks());
      return stream;
    };
    Object.assign(globalThis, {
      microphonesOn: () => tracks.filter(({ readyState }) => readyState === 'live').length,
      unplug: () => {
        for (const track of tracks) {
          track.stop();
          track.dispatchEvent(new Event('ended'));
        }
      },
    });
  });
  return () => page.evaluate(() => (globalThis as unknown as { microphonesOn(): number }).microphonesOn());
}

/** Damages files of the app, and returns the paths of all its files. */
const spoilFiles = (page: Page, ...paths: string[]) =>
  page.evaluate(async (paths) => {
    const answer = <Value>(asked: IDBRequest<Value>) =>
      new Promise<Value>((done) => {
        asked.onsuccess = () => done(asked.result);
      });
    const database = await answer(indexedDB.open('velmo-files'));
    const files = database.transaction('files', 'readwrite').objectStore('files');
    for (const path of paths) await answer(files.put(new Blob([new Uint8Array(2_000_000)]), path));
    return answer(files.getAllKeys());
  }, paths);

test('any recitation is found and followed, and closing the screen turns the microphone off', async ({
  page,
}) => {
  test.setTimeout(90_000);
  const microphonesOn = await watchMicrophones(page);
  await open(page, '/listen');
  await getModel(page);

  await page.getByTestId('listen.toggle').click();
  await expect(page.getByTestId('listen.place')).toContainText('112:', { timeout: 40_000 });
  await expect(page.getByTestId('listen.words')).toBeVisible();
  expect(await microphonesOn()).toBe(1);
  for (const [state, on] of [
    ['hidden', 0],
    ['visible', 1],
  ] as const) {
    await page.evaluate((visibilityState) => {
      Object.defineProperty(document, 'visibilityState', { value: visibilityState, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    }, state);
    await expect.poll(microphonesOn).toBe(on);
  }
  await page.getByRole('button', { name: /^Open 112:/ }).click();
  await expect(page).toHaveURL(/surah\/112/);
  expect(await microphonesOn()).toBe(0);

  await page.goBack();
  await page.getByTestId('listen.toggle').click();
  await page.getByText('Listener settings').click(); // while it is starting
  await page.waitForTimeout(3000);
  expect(await microphonesOn()).toBe(0);
  await page.getByTestId('listen.toggle').dispatchEvent('click'); // a start behind the other screen
  await page.waitForTimeout(1000);
  expect(await microphonesOn()).toBe(0);
  await page.goBack();
  await expect(page.getByTestId('listen.toggle')).toBeEnabled();
});

test('a surah recited from memory is shown on the TV, and its report is saved in the lessons', async ({
  page,
}) => {
  test.setTimeout(90_000);
  const microphonesOn = await watchMicrophones(page);
  await pairTv(page);
  await page.goto('/hifz/tasmi?surah=112&from=1&to=4');
  await getModel(page);
  await page.getByRole('checkbox', { name: 'On the TV' }).click();
  await page.getByTestId('check.start').click();
  const tv = await page.context().newPage();
  await tv.goto('/tv');
  await expect(tv.getByTestId('recitation')).toContainText('Ayah 2 clean', { timeout: 40_000 });
  await expect(page.getByText('Shown on Living room')).toBeVisible();
  await expect(page.getByTestId('report')).toContainText('Every ayah clean.', { timeout: 30_000 });
  await expect(tv.getByTestId('recitation')).toContainText('Report');
  expect(await microphonesOn()).toBe(0);
  await page.reload();
  await expect(page.getByTestId('check.start')).toBeEnabled();
  const kept = await page.evaluate(() => JSON.stringify(localStorage));
  expect(kept).toContain('reached');
});

test('the browser’s Back and a lost microphone end a check with its report', async ({ page }) => {
  test.setTimeout(90_000);
  await watchMicrophones(page);
  const last = { surah: 112, from: 1, to: 4, clean: 0, prompted: 0, corrected: 0, at: 0 };
  await open(page, '/hifz/portion', { settings: { hifz: { ...LONDONER.hifz, last } } });
  await page.getByTestId('hifz.portion.start').click();
  await getModel(page);
  const reciteUpTo = async (ayah: string) => {
    await page.getByTestId('check.start').click();
    await expect(page.getByTestId('check.ayah')).toHaveText('1'); // no longer the ayah of the check before
    await expect(page.getByTestId('check.ayah')).toHaveText(ayah, { timeout: 40_000 });
  };
  await reciteUpTo('3');
  await page.evaluate(() => history.back());
  await expect(page.getByTestId('report')).toContainText(/Clean up to ayah [23]/);
  await page.getByRole('button', { name: 'Again' }).click();
  await reciteUpTo('3');
  await page.evaluate(() => (globalThis as unknown as { unplug(): void }).unplug());
  await expect(page.getByRole('alert')).toHaveText(/^The microphone stopped answering/);
  await expect(page.getByTestId('report')).toContainText(/Clean up to ayah [23]/);
  await page.evaluate(() => history.back());
  await expect(page.getByTestId('hifz.portion')).toBeVisible();
});

test('with a broken model or a full phone the user can go on, and no report is lost', async ({ page }) => {
  test.setTimeout(90_000);
  await page.addInitScript(() => {
    const set = Storage.prototype.setItem;
    Storage.prototype.setItem = function (...item) {
      if ('full' in globalThis) throw new DOMException('no room', 'QuotaExceededError');
      set.apply(this, item);
    };
  });
  await open(page, '/hifz/tasmi?surah=112&from=1&to=4');
  await getModel(page);
  const ofBefore = 'documents/listener/sorune-1/listener.int8.onnx';
  await spoilFiles(page, ofBefore, 'documents/listener/sorune-2/listener.int8.onnx');
  await page.reload();
  await page.getByTestId('check.start').click();
  await expect(page.getByRole('alert')).toHaveText('The listening model could not be opened.');
  await page.getByText('Download the model again').click();
  await expect(page.getByRole('alert')).toBeHidden();
  await expect(page.getByTestId('check.start')).toBeEnabled({ timeout: 30_000 });
  await page.getByTestId('check.start').click();
  await expect(page.getByTestId('check.card')).toContainText('Listening', { timeout: 30_000 });
  expect(await spoilFiles(page)).not.toContain(ofBefore);

  await page.evaluate(() => Object.assign(globalThis, { full: true }));
  await page.getByTestId('check.stop').click();
  await expect(page.getByRole('alert')).toContainText('This report is not saved');
  await page.evaluate(() => Reflect.deleteProperty(globalThis, 'full'));
  await page.getByRole('button', { name: 'Save the report' }).click();
  await expect(page.getByRole('alert')).toBeHidden();
  expect(await page.evaluate(() => JSON.stringify(localStorage))).toContain('reached');
});

test('ayahs recited while the place is searched count in the check', async ({ page }) => {
  test.setTimeout(90_000);
  await open(page, '/hifz/tasmi?find=1');
  await getModel(page);
  await page.getByTestId('check.start').click();
  await page.getByTestId('check.found').click({ timeout: 40_000 });
  await expect(page.getByTestId('tasmi')).toContainText('Al-Ikhlaas');
  await page.getByTestId('check.stop').click();
  await expect(page.getByTestId('report')).toBeVisible();
  await page.getByRole('button', { name: 'Again' }).click();
  await expect(page.getByTestId('check.card')).toBeVisible();
});

test('only users who agreed can record, send and delete recordings', async ({ page }) => {
  test.setTimeout(90_000);
  const button = (name: string) => page.getByRole('button', { name });
  await open(page, '/hifz/contribute');
  await page.getByLabel('Invite code').fill('VL-HELLO');
  await button('Use this code').click();
  await expect(page.getByRole('alert')).toContainText('That is not an invite code');
  await page.getByLabel('Invite code').fill(newInvite(3, now()));
  await button('Use this code').click();
  await page.getByRole('checkbox', { name: 'I am 18 or older' }).click();
  await expect(button('I agree and continue')).toBeDisabled();
  await page.getByRole('checkbox', { name: 'The voice recorded will be my own' }).click();
  await button('I agree and continue').click();
  await expect(page.getByText('Your next tasmi’ will be recorded')).toBeVisible();

  await page.goto('/hifz/tasmi?surah=112&from=1&to=4');
  await getModel(page);
  await page.getByTestId('check.start').click();
  await button('Record this session').click();
  await expect(page.getByTestId('recording-mark')).toContainText('Recording', { timeout: 30_000 });
  await expect(page.getByTestId('recording')).toContainText('On this phone', { timeout: 40_000 });
  await button('Send to Velmo').click();
  await expect(page.getByTestId('recording')).toContainText('Sent · receipt');
  await button('Withdraw').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Withdraw' }).click();
  await expect(page.getByTestId('recording')).toBeHidden();
  await expect(page.getByText('Withdrawn.')).toBeVisible();

  const cutOff = 'documents/contributions/0a1b2c3d4e5f/audio-0';
  expect(await spoilFiles(page, cutOff)).toContain(cutOff);
  await page.goto('/');
  await expect.poll(() => spoilFiles(page), { timeout: 20_000 }).not.toContain(cutOff);
});
