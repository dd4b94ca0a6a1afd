import type { Locator, Page, Route } from '@playwright/test';
import { ayahWords } from '@/core/quran/units';
import { drag, expect, LONDONER, open, test } from './kit';
import { hearSurah, holdRecitations, listenIn, openRecitation, sounding, wordLags } from './recitation';

const IKHLAS = 112;
const WORDS = [1, 2, 3, 4].reduce((sum, ayah) => sum + ayahWords(IKHLAS, ayah), 0);

for (const rate of [0.75, 1.5] as const) {
  test(`at speed ${rate} each word lights up as it is heard`, async ({ page, server }) => {
    await openRecitation(page, server.address);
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
  await expect(page.getByTestId('dock.chevronDown')).toBeFocused();
  await expect(line(page)).toHaveText('Idris Rovask');
  await page.getByTestId('dock.speed').click();
  await expect(page.getByTestId('dock.speed')).toHaveText('1.25×');
  await page.getByTestId('dock.nextAyah').dblclick();
  await expect(page.getByTestId('dock.wrap')).toContainText('Al-Ikhlaas · ayah 3 of 4');

  await page.getByTestId('reader.back').click();
  const mini = page.getByTestId('mini').filter({ visible: true });
  await expect(mini).toContainText('Al-Ikhlaas · ayah 4'); // by itself
  await mini.getByTestId('mini.toggle').click();
  await expect(mini).toBeHidden(); // it hides when paused
});

const ON_LISTEN = { quran: { ...LONDONER.quran, side: 'listen' } } as const;

test('on a slow network a playlist is heard within 3 seconds, and goes on into what comes later', async ({
  page,
}) => {
  await listenIn(page);
  await open(page, '/quran', { settings: ON_LISTEN });
  const list = page.getByRole('button', { name: 'Play After each prayer' });
  await expect(list).toBeVisible();
  // Waits for the texts that the browser app loads 1.5 s after its start. On a phone they need no network.
  await page.waitForFunction(() => {
    const ends = performance
      .getEntriesByType('resource')
      .map(({ startTime, duration }) => startTime + duration);
    return performance.now() - Math.max(...ends) > 2000;
  });
  const network = await page.context().newCDPSession(page);
  await network.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: 50,
    downloadThroughput: 500_000,
    uploadThroughput: 500_000,
  });
  const arrived: string[] = [];
  page.on('requestfinished', (file) => file.resourceType() === 'media' && arrived.push(file.url()));
  await list.click();
  await expect.poll(() => arrived.length, { timeout: 3000, intervals: [50] }).toBeGreaterThan(0);
  await expect.poll(() => sounding(page)).toHaveLength(1); // a busy machine is slow to begin a sound that is there
  await expect(page.getByTestId('listen.resume')).toHaveAccessibleName('Pause'); // during the opening words
  expect(await page.getByText('Playing After each prayer').count()).toBe(0); // nothing played yet when it was pressed
  const mini = page.getByTestId('mini').filter({ visible: true });
  await expect(mini).toContainText('After each prayer · 1 of 3');
  for (const _ of [2, 3, 4]) await mini.getByTestId('mini.nextAyah').click();
  await expect(mini).toContainText('After each prayer · 2 of 3', { timeout: 20_000 });
});

test('the ayah of the day can be stopped once it sounds, and waits for its sound until then', async ({
  page,
}) => {
  const send = await holdRecitations(page);
  await open(page, '/', { settings: { ambient: { ...LONDONER.ambient, stageMode: 'ayah' } } });
  const recite = page.getByTestId('home.ayah.recite');
  await recite.click();
  await expect(recite).toHaveAccessibleName('Getting the recitation…');
  await expect(recite).toHaveText('RECITE');
  send();
  await expect(recite).toHaveText('STOP');
});

test('one sound is heard at a time, and none that can’t be stopped where one is', async ({ page }) => {
  await listenIn(page);
  const ambient = { ...LONDONER.ambient, stageMode: 'ayah' } as const;
  await open(page, '/', { settings: { ambient, ...ON_LISTEN } });
  const recite = page.getByTestId('home.ayah.recite');
  await recite.click();
  await expect.poll(() => sounding(page)).toHaveLength(1);
  await page.getByTestId('capsule.quran').click();
  await expect.poll(() => sounding(page)).toEqual([]);

  await page.getByRole('button', { name: 'Play After each prayer' }).click();
  await expect.poll(() => sounding(page)).toHaveLength(1);
  await page.getByTestId('capsule.index').click();
  const paused = page.getByTestId('mini').filter({ visible: true });
  await expect(paused).toBeVisible();
  await recite.click();
  await expect(paused).toBeHidden();
  await expect.poll(() => sounding(page)).toHaveLength(1);
});

test('after a pause and reading elsewhere, steps and repeats start there', async ({ page }) => {
  await open(page, '/surah/112');
  const play = page.getByTestId('dock.play');
  await play.click();
  await expect(play).toHaveAccessibleName('Pause');
  await page.getByTestId('dock.chevronUp').click();
  await play.click();
  await expect(play).toHaveAccessibleName('Play');
  await page.getByTestId('dock.prevSurah').click();
  const dock = page.getByTestId('dock.wrap');
  await expect(dock).toContainText('Al-Masad · ayah 1 of 5');
  await page.getByTestId('dock.nextAyah').dblclick();
  await expect(dock).toContainText('Al-Masad · ayah 3 of 5');

  // A drag that begins on the scrub bar only moves the bar, wherever it goes.
  const scrub = await page.getByTestId('dock.scrub').boundingBox();
  const { x = 0, y = 0 } = scrub ?? {};
  await drag(page, 'mouse', [
    [x + 50, y + 8],
    [x + 60, y + 90],
  ]);
  await expect(page.getByTestId('dock.repeat')).toBeVisible();

  await page.getByTestId('dock.repeat').click();
  await expect(page.getByTestId('repeat.save')).toBeInViewport({ ratio: 1 });
  await expect(page.getByRole('radio', { name: '3', exact: true })).toBeChecked();
  await page.getByRole('radio', { name: 'A range' }).click();
  await page.getByTestId('repeat.save').click();
  await expect(dock).toContainText('Al-Masad · ayah 3 of 5');
  await expect(page.getByTestId('dock.repeat')).toHaveAccessibleName('Repeat, 3 left');

  await page.setViewportSize({ width: 320, height: 640 });
  const rowOf = async (name: string) => (await page.getByTestId(`dock.${name}`).boundingBox())?.y;
  expect(await rowOf('nextSurah')).toBe(await rowOf('prevSurah'));
});

test('after a pause the player’s bar follows the reader, and shows its place in full on a narrow phone', async ({
  page,
}) => {
  await listenIn(page);
  await page.setViewportSize({ width: 320, height: 640 });
  await open(page, '/surah/63');
  const play = page.getByTestId('dock.play');
  await play.click();
  await expect.poll(() => sounding(page)).toHaveLength(1);
  const isWhole = (text: Locator) => text.evaluate((node) => node.scrollWidth <= node.clientWidth);
  expect(await isWhole(line(page))).toBe(true); // also while the surah is still coming
  await page.waitForTimeout(600); // a second tap right away would be ignored
  await play.click();
  await expect(play).toHaveAccessibleName('Play');
  const title = page.getByTestId('dock.wrap').getByText('Al-Munaafiqoon · ayah ');
  const ayah = async () => Number((await title.innerText()).split(' ').at(-1));
  await page.mouse.move(150, 300);
  await page.mouse.wheel(0, 1500);
  await expect.poll(ayah).toBeGreaterThan(1);
  const read = await ayah();
  await page.getByTestId('dock.nextAyah').click();
  await expect.poll(ayah).toBe(read + 1);
  expect(await isWhole(title)).toBe(true);
});

test('an ayah’s menu repeats it once “Start repeating” was pressed, and not before', async ({ page }) => {
  await open(page, '/surah/112');
  await page.getByTestId('dock.chevronUp').click();
  const repeat = page.getByTestId('dock.repeat');
  const choose = async () => {
    await page.getByTestId('verse.3').getByRole('button').last().click();
    await page.getByTestId('ayah.repeat').click();
    await expect(page.getByRole('radio', { name: 'This ayah' })).toBeChecked();
  };
  await choose();
  await page.keyboard.press('Escape');
  await expect(page.getByTestId('repeat')).toBeHidden();
  await expect(repeat).toHaveAccessibleName('Repeat');
  await choose();
  await page.getByTestId('repeat.save').click();
  await expect(repeat).toHaveAccessibleName('Repeat, 3 left');
  await expect(page.getByTestId('dock.wrap')).toContainText('Al-Ikhlaas · ayah 3 of 4');
});

test('another reciter goes on at the ayah that is heard', async ({ page }) => {
  await open(page, '/surah/112?ayah=3');
  await page.getByTestId('dock.play').click();
  await page.getByTestId('dock.chevronUp').click();
  await page.getByRole('button', { name: /^Reciter: / }).click();
  await page
    .getByTestId('reciters')
    .getByRole('radio', { name: /^Recite with Delmir/ })
    .click();
  await page.keyboard.press('Escape');
  await expect(page.getByTestId('dock.play')).toHaveAccessibleName('Pause');
  await expect(page.getByTestId('dock.wrap')).toContainText('Delmir & Kasvel');
  await expect(page.getByTestId('dock.wrap')).toContainText('Al-Ikhlaas · ayah 3 of 4');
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
  test('shows a message while the bars are hidden', async ({ page }) => {
    await page.route('**/recitations/**', (route) => route.abort());
    await open(page, '/surah/112');
    const verse = page.getByTestId('verse.1');
    const dock = page.getByTestId('reader.dock');
    await verse.click({ position: { x: 200, y: 100 } });
    await expect(dock).toHaveCSS('opacity', '0');
    await verse.getByRole('button', { name: 'Play' }).click();
    await expect(page.getByTestId('dock.retry')).toBeVisible();
    await expect(dock).toHaveCSS('opacity', '1');
  });

  test('shows a message on the home screen', async ({ page }) => {
    await page.route('**/recitations/**', (route) => route.abort());
    await open(page, '/', { settings: { ambient: { ...LONDONER.ambient, stageMode: 'ayah' } } });
    await page.getByTestId('home.ayah.recite').click();
    await expect(page.getByText('The recitation could not be played.')).toBeVisible();
  });

  for (const [what, answer] of broken) {
    test(`${what} costs a message and another try`, async ({ page }) => {
      await page.route('**/recitations/rovask/112.mp3', answer);
      await open(page, '/surah/112');
      await page.getByTestId('dock.chevronUp').click();
      await page.getByTestId('dock.chevronDown').click();
      await page.getByTestId('dock.play').click();
      await expect(page.getByTestId('dock.retry')).toBeVisible();
      await expect(line(page)).toContainText('Al-Ikhlaas');
      await page.unroute('**/recitations/rovask/112.mp3');
      await page.getByTestId('dock.retry').click();
      await expect(line(page)).toHaveText('Idris Rovask');
      await expect(page.getByTestId('dock.play')).toHaveAccessibleName('Pause');
      await expect(page.getByTestId('dock.chevronUp')).not.toBeFocused(); // it has only come back
    });
  }
});

test('the sound of the translation stops coming when its row is pressed, and stays chosen', async ({
  page,
}) => {
  await open(page, '/surah/112');
  await page.getByTestId('dock.chevronUp').click();
  await page.getByRole('button', { name: /^Reciter: / }).click();
  const row = page.getByTestId('reciters').getByRole('radio', { name: /^Urdu, after each ayah/ });
  await row.click();
  await expect(row).toContainText(/Downloading [2-9]/); // a second tap right away is ignored
  await row.click();
  await expect(row).not.toContainText('tap to stop', { timeout: 2000 });
  await expect(row).toBeChecked();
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
