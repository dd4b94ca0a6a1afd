import type { Page } from '@playwright/test';
import { SETTINGS_KEY } from '@/core/document/split-store';
import { drag, expect, finger, LONDONER, open, test, top } from './kit';

test.use({ viewport: { width: 390, height: 844 }, hasTouch: true });

const ON = [
  [80, 400],
  [330, 405],
] as const;
const BACK = [ON[1], ON[0]] as const;
/** The same drag on a turned phone, and a drag down. */
const ACROSS = [
  [80, 200],
  [330, 205],
] as const;
const DOWN = [
  [400, 100],
  [405, 270],
] as const;

test('pages are turned by hand, and the place is kept through modes and a reload', async ({ page }) => {
  await open(page, '/surah/18?mode=page');
  const number = page.getByTestId('page.293').getByTestId('reader.page.number');
  await expect(number).toHaveText('٢٩٣');
  await expect(page.getByTestId('page.ayah.18:1')).toBeInViewport();

  const lies = (at: number) => expect(page.getByTestId(`page.${at}`)).toBeInViewport({ ratio: 1 });
  await drag(page, 'finger', ON);
  await lies(294);
  await drag(page, 'mouse', ON);
  await lies(295);
  await drag(page, 'finger', BACK);
  await lies(294);
  await drag(page, 'finger', [
    [200, 300],
    [230, 600],
  ]);
  await lies(294);

  // Turning back hasn't moved the user's place: it is still the start of the furthest page.
  await page.getByTestId('reader.mode.verse').click();
  await expect(page.getByTestId('verse.16')).toBeInViewport();
  await page.getByTestId('reader.mode.page').click();
  await expect(page.getByTestId('page.ayah.18:16')).toBeInViewport();

  await page.getByTestId('page.ayah.18:17').click();
  await page.reload();
  await expect(page.getByTestId('page.ayah.18:17')).toBeInViewport();
  await page.getByTestId('reader.mode.verse').click();
  await expect(page.getByTestId('verse.17')).toBeInViewport();
  await page.goto('/surah/18');
  await expect(page.getByTestId('verse.17')).toBeInViewport();
});

/** The saved place, where reading continues after the app was closed. */
const kept = (page: Page) =>
  page.evaluate((key) => {
    const { resume } = JSON.parse(localStorage.getItem(`travels:${key}`) ?? '{}').quran;
    return `${resume?.surah}:${resume?.ayah}`;
  }, SETTINGS_KEY);

const UNDER_THE_BAR = 72;

/** Finds verses in verse mode, and scrolls to them. */
function versesOf(page: Page) {
  const verse = (ayah: number) => page.getByTestId(`verse.${ayah}`);
  const scroll = async (by: number) => {
    await page.mouse.move(195, 300);
    await page.mouse.wheel(0, by);
  };
  return {
    verse,
    scroll,
    scrollTo: async (ayah: number) => scroll((await top(verse(ayah))) - UNDER_THE_BAR),
    goTo: async (place: string) => {
      await page.getByTestId('reader.title').click();
      await page.getByTestId('goto.search').fill(place);
      await page.keyboard.press('Enter');
    },
  };
}

test('the place is kept through reading, listening, jumps, other texts and a closed app', async ({
  page,
}) => {
  const { verse, scroll, scrollTo, goTo } = versesOf(page);
  await open(page, '/surah/74?ayah=1&mode=verse');
  await scrollTo(3);
  await expect.poll(() => kept(page)).toBe('74:3');

  // Listening begins at the user's place, and moves it.
  await page.getByTestId('dock.play').click();
  await expect.poll(() => kept(page), { timeout: 30_000 }).toBe('74:4');

  // After a jump the reader stays there, while the recitation continues elsewhere.
  await goTo('18:10');
  const back = page.getByTestId('reader.heard');
  await expect(back).toHaveAccessibleName('Back to Al-Muddaththir 5', { timeout: 30_000 });
  await expect(verse(10)).toBeInViewport();
  expect(await kept(page)).toBe('18:10');
  await back.click();
  await expect.poll(() => kept(page), { timeout: 30_000 }).toBe('74:6');

  // After a scroll ahead of the recitation and a pause, the place is the visible ayah.
  await scrollTo(10);
  await page.getByTestId('dock.play').click();
  await expect.poll(() => kept(page)).toBe('74:10');

  // Leaves the surah while the ayahs before this one are still loading.
  await goTo('2:270');
  await expect(verse(269)).toBeAttached();
  await goTo('2:150');
  await expect(verse(140)).toBeAttached();
  await page.getByTestId('reader.translation').click();
  await page.getByTestId('reader.text').click();
  for (let times = 0; times < 4; times++) await page.getByLabel('Larger: Arabic').click();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toBeHidden();
  expect(await top(verse(150))).toBeCloseTo(UNDER_THE_BAR, -1);
  expect(await kept(page)).toBe('2:150');

  // Switches to pages while the verses are still scrolling.
  await scrollTo(153);
  await page.getByTestId('reader.mode.page').click();
  await expect(page.getByTestId('page.ayah.2:153')).toBeInViewport();
  await page.getByTestId('reader.mode.verse').click();
  await expect.poll(() => kept(page)).toBe('2:153');

  // The last ayahs can't scroll to the top.
  await goTo('112:3');
  await expect(page.getByRole('button', { name: 'Next · Al-Falaq' })).toBeInViewport();
  await expect(verse(1)).toBeAttached();
  await expect.poll(() => kept(page)).toBe('112:3');
  await page.waitForTimeout(1500); // a place is written once a second at most
  expect(await kept(page)).toBe('112:3');
  await scroll(-40);
  await scroll(400);
  await expect.poll(() => kept(page)).toBe('112:4');
  await page.goto('/quran');
  await expect(page.getByTestId('quran.continue')).toContainText('4');
});

test('deep in an ayah its words stay when the translation goes or the phone is turned', async ({ page }) => {
  const { verse, scroll, goTo } = versesOf(page);
  await open(page, '/surah/2?mode=verse');
  await goTo('2:255');
  await expect(verse(254)).toBeAttached();
  await scroll(690); // into its translation
  await expect.poll(() => top(verse(255))).toBe(UNDER_THE_BAR - 690);

  // Turns the phone right after two scrolls in a row.
  await page.getByTestId('reader.verses.list').evaluate(async (list) => {
    for (const by of [-690, 700]) {
      list.scrollTop += by;
      await new Promise(requestAnimationFrame);
    }
  });
  await page.setViewportSize({ width: 844, height: 390 });
  await page.waitForTimeout(500);
  await page.setViewportSize({ width: 390, height: 844 });
  await expect.poll(() => top(verse(255))).toBeCloseTo(UNDER_THE_BAR - 700, -1);

  await page.getByTestId('reader.translation').click();
  await expect.poll(() => top(verse(255))).toBe(UNDER_THE_BAR);
  await page.setViewportSize({ width: 844, height: 390 });
  await expect.poll(() => top(verse(255))).toBe(UNDER_THE_BAR);
  await page.waitForTimeout(1500); // a place is written once a second at most
  expect(await kept(page)).toBe('2:255');
});

test('leaving in mid-scroll or a reload goes on where the user read last', async ({ page }) => {
  const { verse, scrollTo } = versesOf(page);
  const resume = { surah: 18, ayah: 46 };
  await open(page, '/quran', { settings: { quran: { ...LONDONER.quran, resume } } });
  const goOn = page.getByTestId('quran.continue.go');
  await goOn.click();
  await scrollTo(48);
  await page.getByTestId('reader.back').click();
  await expect(page.getByTestId('quran.continue')).toContainText('48');
  await goOn.click();
  await expect(verse(48)).toBeInViewport();
  await scrollTo(50);
  await expect(page).toHaveURL(/\/surah\/18$/);
  await page.reload();
  await expect.poll(() => top(verse(50))).toBe(UNDER_THE_BAR);
});

test('an ayah can be held while those before it are still on their way', async ({ page }) => {
  await open(page, '/surah/2?ayah=255&mode=verse');
  await expect(page.getByTestId('verse.249')).toBeAttached();
  await expect(page.getByTestId('verse.1')).not.toBeAttached();
  await page.getByTestId('verse.255').hover({ position: { x: 180, y: 90 } });
  await page.mouse.down();
  await expect(page.getByTestId('ayah.save')).toBeVisible();
  await page.mouse.up();
  await expect(page.getByRole('dialog')).toContainText('255');
});

test('a text that is drawn in another way stays at the ayah that is read', async ({ page }) => {
  await open(page, '/surah/2?mode=verse');
  const read = page.getByTestId('verse.40');
  await read.scrollIntoViewIfNeeded();
  await page.getByTestId('reader.text').click();
  await page.getByTestId('aa.translation.ur').click();
  await page.getByTestId('aa.tajweed').click();
  await expect(page.getByTestId('aa.tajweed.key')).toContainText('Qalqalah');
  await page.keyboard.press('Escape');
  await expect(page.getByTestId('reader.rail')).toBeVisible();
  await expect(read.getByText('بنی')).toBeVisible();
  await expect(read).toBeInViewport();
});

test('with the translation hidden, a tap on an ayah’s words shows its own, until all are switched', async ({
  page,
}) => {
  await open(page, '/surah/67?mode=verse', {
    settings: { quran: { ...LONDONER.quran, translation: 'off' } },
  });
  const ayah = page.getByTestId('verse.2');
  await ayah.getByText('ٱلۡمَوۡتَ').click();
  await expect(ayah).toContainText('death and life');
  await page.getByTestId('reader.translation').click();
  await expect(page.getByTestId('verse.1')).toContainText('Blessed');
  await page.getByTestId('reader.translation').click();
  await expect(ayah).not.toContainText('death and life');
});

test('two fingers or a double tap enlarge a page, which is then moved and not turned', async ({ page }) => {
  await open(page, '/surah/2?ayah=6&mode=page');
  const ayah = page.getByTestId('page.ayah.2:8');
  await expect(ayah).toBeInViewport();
  const width = async () => (await ayah.boundingBox())?.width ?? 0;
  const plain = await width();

  const hand = await finger(page);
  await hand.down([150, 400], 0);
  await hand.down([240, 400], 1);
  for (let by = 0; by <= 60; by += 10) {
    await hand.move([150 - by, 400], 0);
    await hand.move([240 + by, 400], 1);
  }
  await hand.up(1);
  await hand.up(0);
  await expect.poll(width).toBeGreaterThan(2 * plain);
  await expect(page.getByTestId('reader.bar')).toHaveCSS('opacity', '0');

  const large = await width();
  await drag(page, 'finger', ON);
  expect(await width()).toBeCloseTo(large, 0);
  await expect(page.getByTestId('page.3')).toBeInViewport();

  await page.touchscreen.tap(200, 300);
  await page.touchscreen.tap(200, 300);
  await expect.poll(width).toBeLessThan(1.3 * plain);
  await drag(page, 'finger', ON);
  await expect(page.getByTestId('page.ayah.2:17')).toBeInViewport();

  // A second finger ends a drag: the one that stays turns nothing.
  await hand.down([80, 400], 0);
  await hand.move([200, 400], 0);
  await hand.down([300, 400], 1);
  await hand.up(1);
  for (const x of [240, 280, 330]) await hand.move([x, 400], 0);
  await hand.up(0);
  await page.waitForTimeout(500);
  await expect(page.getByTestId('page.4')).toBeInViewport({ ratio: 1 });

  // Turning the phone ends the zoom: the enlarged part may lie outside of the new window.
  await page.touchscreen.tap(200, 690);
  await page.touchscreen.tap(200, 690);
  await expect(page.getByTestId('reader.bar')).toHaveCSS('opacity', '0');
  await page.setViewportSize({ width: 844, height: 390 });
  await expect(page.getByTestId('reader.bar')).toHaveCSS('opacity', '1');
  await expect(page.getByTestId('page.ayah.2:24')).toBeInViewport();
});

test('an ayah of a page is held for what can be done with it, and its sign tells what it stands for', async ({
  page,
}) => {
  await open(page, '/surah/17?ayah=105&mode=page');
  const ayah = page.getByTestId('page.ayah.17:106');
  const box = await ayah.boundingBox();
  const at = [(box?.x ?? 0) + 60, (box?.y ?? 0) + 15] as const;
  const hand = await finger(page);
  await hand.down(at);
  await expect(page.getByRole('dialog')).toContainText('106');
  for (const by of [60, 120, 180]) await hand.move([at[0] + by, at[1]]); // slips, and turns no page behind the sheet
  await hand.up();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog')).toBeHidden();
  await expect(ayah).toBeInViewport();

  await page.getByTestId('reader.sign.17:109').click();
  await expect(page.getByText(/prostrat/i)).toBeVisible();
});

test('a note that was closed by a tap beside it comes back by Undo', async ({ page }) => {
  await open(page, '/surah/112');
  const openNote = async () => {
    await page.getByTestId('verse.1').getByRole('button', { name: 'More' }).click();
    await page.getByTestId('ayah.note').click();
  };
  await openNote();
  await page.getByTestId('note.field').fill('Ask about this word');
  await page.mouse.click(200, 60);
  await page.getByRole('button', { name: 'Undo' }).click();
  await expect(page.getByText('Put back')).toBeVisible();
  await openNote();
  await expect(page.getByTestId('note.field')).toHaveValue('Ask about this word');
});

test('the page turns with what is heard, and stays where the reader has turned away from it', async ({
  page,
}) => {
  await open(page, '/surah/111?ayah=5&mode=page');
  await expect(page.getByTestId('page.603')).toBeInViewport();
  await page.getByTestId('dock.play').click();
  await expect(page.getByTestId('page.word')).toBeInViewport({ timeout: 20_000 });
  await expect(page.getByTestId('page.604')).toBeInViewport({ timeout: 30_000 });

  await drag(page, 'finger', BACK);
  await expect(page.getByTestId('page.603')).toBeInViewport();
  await page.waitForTimeout(3000);
  await expect(page.getByTestId('page.603')).toBeInViewport();
});

test('on a phone on its side a page is wide enough to be read, and scrolls', async ({ page }) => {
  await page.setViewportSize({ width: 844, height: 390 });
  await open(page, '/surah/18?ayah=51&mode=page');
  const leaf = page.getByTestId('page.299');
  await expect(page.getByTestId('page.ayah.18:51')).toBeInViewport();
  expect((await leaf.getByTestId('reader.page.frame').boundingBox())?.width).toBeGreaterThan(400);

  const first = page.getByTestId('page.ayah.18:46');
  await expect(first).not.toBeInViewport();
  for (let times = 0; times < 3; times++) await drag(page, 'finger', DOWN);
  await expect(first).toBeInViewport();

  await page.getByTestId('dock.nextAyah').click(); // to 52
  await expect(page.getByTestId('page.ayah.18:52')).toBeInViewport();
  await drag(page, 'finger', ACROSS);
  await expect(page.getByTestId('page.ayah.18:54')).toBeInViewport();
});

test('in a narrow window the bar keeps its other buttons in a menu, over the banner of a visit', async ({
  page,
}) => {
  await page.setViewportSize({ width: 320, height: 640 });
  await open(page, '/surah/2?ayah=255&mode=page&from=saved');
  await expect(page.getByTestId('reader.visit')).toBeVisible();
  await page.getByTestId('reader.more').click();
  await page.getByRole('menuitem', { name: 'Meaning of this page' }).click();
  await expect(page.getByTestId('reader.menu')).toBeHidden();
  await expect(page.getByRole('dialog')).toContainText('2:255');
});

test('a wide window shows two pages, until the full player needs the room', async ({ page }) => {
  await page.setViewportSize({ width: 800, height: 1280 });
  await open(page, '/surah/18?mode=page');
  const [right, left] = [293, 294].map((at) => page.getByTestId(`page.${at}`));
  await expect(page.getByTestId('page.ayah.18:1')).toBeInViewport();
  await drag(page, 'finger', ON);
  await page.setViewportSize({ width: 1280, height: 800 }); // while the page still turns
  await expect(right).toBeInViewport({ ratio: 1 });
  await expect(left).toBeInViewport({ ratio: 1 });
  await page.getByTestId('reader.page.turner').focus();
  await page.keyboard.press('ArrowRight');
  await expect(page.getByTestId('page.296')).toBeInViewport({ ratio: 1 });
  await page.getByTestId('page.ayah.18:22').click();
  await page.getByTestId('dock.chevronUp').click();
  await expect(page.getByTestId('page.295')).not.toBeInViewport();
  await expect(page.getByTestId('page.ayah.18:22')).toBeInViewport();
});

test.describe('without the fonts of the pages', () => {
  test.use({ expectedErrors: [/Failed to load resource/] });

  test('their text flows, and fits its frame in every window', async ({ page }) => {
    await page.route('**/fonts/qcf4/**', (route) => route.abort());
    await open(page, '/surah/2?ayah=6&mode=page');
    const leaf = page.getByTestId('page.3');
    const text = leaf.getByTestId('reader.page.text');
    const frame = leaf.getByTestId('reader.page.frame');
    const sticksOut = async () => {
      const [inner, outer] = await Promise.all([text, frame].map((each) => each.boundingBox()));
      return inner && outer && Math.max(outer.y - inner.y, inner.y + inner.height - outer.y - outer.height);
    };
    await expect(text).toBeInViewport();
    for (const [width, height] of [
      [844, 390],
      [320, 568],
      [390, 844],
    ]) {
      await page.setViewportSize({ width, height });
      await expect.poll(sticksOut).toBeLessThanOrEqual(0);
    }
    await page.getByTestId('page.ayah.2:9').last().click();
    await expect(page.getByTestId('dock.wrap')).toContainText('ayah 9');
  });
});
