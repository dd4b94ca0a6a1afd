import type { Page } from '@playwright/test';
import { createFriday } from '@/core/document/masjid-times';
import { SETTINGS_KEY } from '@/core/document/split-store';
import { perPrayer } from '@/core/prayer/terms';
import { faults } from './edges';
import { drag, expect, finger, LONDONER, left, open, type Point, test, top } from './kit';

const iqamah = perPrayer(() => ({ mode: 'after' as const, minutes: 20 }));
const masjid = { ...LONDONER.masjid, iqamah };

async function openHome(page: Page, start: Parameters<typeof open>[2] = {}, path = '/') {
  await open(page, path, { stored: { 'velmo.hint.deck': '1' }, ...start });
  await expect(page.getByTestId('home.hero.main')).toBeVisible();
}

const times = (page: Page) => page.getByTestId('home.times');
const day = (page: Page, name: string) => times(page).getByRole('heading', { name, exact: true });

const UP = 62;
const DOWN = 850;
const deck = (page: Page) => top(page.getByTestId('home.sheet'));

for (const by of ['finger', 'mouse'] as const) {
  test(`the deck comes up and falls back under the ${by}`, async ({ page }) => {
    await openHome(page);
    const pull = async (points: Point[], rests: number, speed?: number) => {
      await drag(page, by, points, speed);
      await expect.poll(() => deck(page)).toBe(rests);
    };
    const [low, high] = [700, 250];
    await pull(
      [
        [195, 500],
        [198, 430],
      ],
      DOWN,
      2,
    ); // too short and too slow
    await pull(
      [
        [195, low],
        [190, high],
      ],
      UP,
    );
    const ring = () => getComputedStyle(document.activeElement as Element).outlineStyle;
    expect(await page.evaluate(ring), 'a ring around the focus, which only keys need').toBe('none');
    await pull(
      [
        [95, 580],
        [95, 700],
        [95, 585],
      ],
      UP,
    ); // a fast drag back
    await expect(page).toHaveURL('/'); // and the card below wasn't pressed
    await pull(
      [
        [195, 300],
        [200, 760],
      ],
      DOWN,
    );
  });
}

test('the home screen shows one overlay at a time, and going back closes it', async ({ page }) => {
  await openHome(page, { at: '2026-03-06T12:30:00Z', settings: { masjid } }, '/?mode=prayer');
  await expect(page).toHaveURL(/\/$/); // so that the same link opens again
  await page.getByTestId('home.rail').click();
  await expect(day(page, 'Today')).toBeInViewport();
  await drag(page, 'finger', [
    [330, 500],
    [80, 510],
  ]);
  await expect(day(page, 'Tomorrow')).toBeInViewport();
  const method = times(page).getByTestId('home.times.method'); // each day has its own
  await expect(() => method.click({ timeout: 1000 })).toPass();
  await expect(page.getByTestId('home.calc')).toBeVisible();

  await page.keyboard.press('Escape');
  await expect(page.getByTestId('home.calc')).toBeHidden();
  await expect(day(page, 'Tomorrow')).toBeInViewport();
  await page.keyboard.press('Escape');
  await expect(times(page)).toBeHidden();

  await page.getByTestId('home.deck.handle').click();
  await expect.poll(() => deck(page)).toBe(UP);
  await page.keyboard.press('Escape');
  await expect.poll(() => deck(page)).toBe(DOWN);
});

/** The positions of deck, panel and shown day at the same moment. Null for what isn't visible. */
const stand = (page: Page) =>
  page.evaluate(() => {
    const box = (id: string) => document.querySelector(`[data-testid="${id}"]`)?.getBoundingClientRect();
    return {
      sheet: Math.round(box('home.sheet')?.y ?? 0),
      panel: box('home.times')?.y ?? null,
      list: box('home.times.list')?.x ?? null,
    };
  });

/** Random drags, the same in each run. */
function restless(count: number) {
  let seed = 20;
  const random = (most: number) => {
    seed = (seed * 16807) % 2147483647;
    return seed % most;
  };
  const point = (): Point => [20 + random(350), 90 + random(640)];
  return Array.from({ length: count }, () => ({
    by: random(2) ? ('finger' as const) : ('mouse' as const),
    points: Array.from({ length: 2 + random(3) }, point),
    speed: 20 + random(120),
  }));
}

test('random drags never leave anything half open', async ({ page }) => {
  test.slow();
  await openHome(page);
  for (const [at, { by, points, speed }] of restless(21).entries()) {
    await drag(page, by, points, speed);
    if (at % 3) continue; // the next drag begins while everything still moves
    const rests = async () => {
      const { sheet, panel, list } = await stand(page);
      return panel === null ? sheet === UP || sheet === DOWN : panel === 8 && list === 9;
    };
    await expect.poll(rests, `after the drag ${at}, ${by} ${points.join(' to ')}`).toBe(true);
    const { sheet, panel } = await stand(page);
    const rail = page.getByTestId('home.rail');
    const isInFront = (await left(rail)) === 14; // a fast drag may have turned to another world
    if (sheet === DOWN && panel === null && isInFront) await rail.click();
  }
});

test('looking up the phone’s location says the result, also when the new place can not be saved', async ({
  page,
  context,
}) => {
  await context.grantPermissions(['geolocation']);
  await context.setGeolocation({ latitude: 24.86, longitude: 67.01 });
  await openHome(page);
  await page.getByTestId('home.rail').click();
  const hold = (name: string) =>
    times(page).getByRole('button', { name, exact: true }).click({ delay: 1500 });

  await page.evaluate((key) => {
    const { setItem } = Storage.prototype;
    Storage.prototype.setItem = function (name, text) {
      if (!name.endsWith(key)) return setItem.call(this, name, text);
      Storage.prototype.setItem = setItem;
      throw new Error('The store is full');
    };
  }, SETTINGS_KEY);
  await hold('London');
  const refused = 'Your settings could not be saved on this phone. Try again.';
  await expect(times(page).getByText(refused)).toBeVisible();
  await expect(page.getByTestId('home.hero.place')).toHaveText('London');
  await hold(refused);
  await expect(times(page).getByText('Moved to Karachi, Sindh')).toBeVisible();
  await expect(page.getByTestId('home.hero.place')).toHaveText('Karachi, Sindh');
});

test('the home asks for another place where there are no prayer times', async ({ page }) => {
  const location = { label: 'South Pole', lat: -90, lng: 0, zone: 'Antarctica/McMurdo' };
  await open(page, '/', { at: '2026-06-21T12:00:00Z', settings: { location } });
  await expect(page.getByTestId('home.setup')).toContainText('Prayer times can’t be calculated');
  await page.getByRole('button', { name: 'Choose city' }).click();
  await page.getByRole('button', { name: 'Leeds, England · GB' }).click();
  await expect(page.getByTestId('home.hero.place')).toHaveText('Leeds, England');
});

test('the focus moves into the opened day and the deck, and back', async ({ page }) => {
  await open(page, '/', { at: '2026-05-03T12:30:00Z', stored: { 'velmo.hint.deck': '1' } });
  for (const [door, place] of [
    ['home.rail', 'home.times'],
    ['home.deck.handle', 'home.deck'],
  ]) {
    await page.getByTestId(door).focus();
    await page.keyboard.press('Enter');
    const focused = page.getByTestId(place).locator(':focus');
    await expect(focused).toHaveCount(1);
    await expect(focused).toHaveCSS('outline-style', 'solid');
    await page.keyboard.press('Escape');
    await expect(page.getByTestId(door)).toBeFocused();
  }
});

test('the day opens also while a newcomer is shown how the deck is pulled up', async ({ page }) => {
  await open(page, '/');
  // In the page, since the deck is up for less than a second.
  await page.evaluate(
    (down) =>
      new Promise<void>((done) => {
        const look = () => {
          const find = (id: string) => document.querySelector<HTMLElement>(`[data-testid="${id}"]`);
          const isUp = (find('home.sheet')?.getBoundingClientRect().y ?? down) < down - 40;
          if (!isUp) return requestAnimationFrame(look);
          find('home.rail')?.click();
          done();
        };
        look();
      }),
    DOWN,
  );
  await expect(day(page, 'Today')).toBeInViewport();
  await expect.poll(() => deck(page)).toBe(DOWN);
});

test('a newcomer is shown how the deck is pulled up once no question hides it', async ({ page }) => {
  const fasting = { optIn: false, askedYear: null };
  await open(page, '/', { at: '2026-02-20T12:00:00Z', settings: { fasting } });
  await expect(page.getByTestId('companion.ask.fasting')).toBeVisible();
  const isShown = () => page.evaluate(() => localStorage.getItem('device:velmo.hint.deck'));
  await page.clock.runFor(2000);
  expect(await isShown()).toBeNull();
  await page.getByTestId('companion.choice.no').click();
  await page.getByTestId('capsule.settings').click();
  await page.getByTestId('capsule.index').click();
  await page.clock.runFor(2000);
  expect(await isShown()).toBe('1');
});

test('the opened day looks as before once the phone is turned back', async ({ page }) => {
  await open(page, '/', { settings: { masjid } });
  await page.getByTestId('home.rail').click();
  const foot = page.getByTestId('home.times.method');
  await expect(foot).toBeInViewport({ ratio: 1 });
  await page.waitForTimeout(600);
  const upright = await top(foot);
  await page.setViewportSize({ width: 844, height: 390 });
  await expect(foot).not.toBeInViewport();
  await page.setViewportSize({ width: 390, height: 844 });
  await expect.poll(() => top(foot)).toBe(upright);
});

test('a deck that is held while the phone is turned stays shut', async ({ page }) => {
  await open(page, '/', { at: '2026-05-03T12:30:00Z', stored: { 'velmo.hint.deck': '1' } });
  await page.getByTestId('home').waitFor();
  const hand = await finger(page);
  await hand.down([195, 600]);
  for (let y = 590; y > 300; y -= 10) await hand.move([195, y]);
  await page.setViewportSize({ width: 844, height: 390 });
  await expect(page.getByTestId('home.rail')).toBeInViewport();
  for (let y = 290; y > 100; y -= 10) await hand.move([195, y]);
  await hand.up();
  await page.waitForTimeout(600);
  await expect(page.getByTestId('home.deck')).not.toBeInViewport();
});

test('in Ramadan the opened day shows isha without a scroll, as on other days', async ({ page }) => {
  await openHome(page, { at: '2026-03-06T12:30:00Z', settings: { masjid } });
  await page.getByTestId('home.rail').click();
  const isha = times(page).getByTestId('home.times.list').getByTestId('home.times.sign.isha');
  await expect(isha).toBeInViewport({ ratio: 1 });

  // The last day before it has fewer rows, which fit without the first of Ramadan's.
  await page.setViewportSize({ width: 390, height: 808 });
  await openHome(page, { at: '2026-02-17T12:30:00Z', settings: { masjid } });
  await page.getByTestId('home.rail').click();
  await times(page).getByRole('button', { name: /next/i }).first().click();
  await expect(day(page, 'Tomorrow')).toBeInViewport();
  await expect(isha).toBeInViewport({ ratio: 1 });
});

for (const rootSize of [16, 18.4]) {
  test(`on a small phone with texts of ${rootSize} px the opened day shows each prayer on one line`, async ({
    page,
  }) => {
    await page.setViewportSize({ width: 360, height: 740 });
    await page.addInitScript((size) => {
      document.addEventListener('readystatechange', () => {
        document.documentElement.style.fontSize = `${size}px`;
      });
    }, rootSize);
    const display = { ...LONDONER.display, textSize: 'larger' as const };
    await openHome(page, { at: '2026-05-03T12:30:00Z', settings: { masjid, display } });
    await page.getByTestId('home.rail').click();
    const list = times(page).getByTestId('home.times.list');
    for (const prayer of ['fajr', 'dhuhr', 'asr', 'maghrib', 'isha'])
      await expect(list.getByTestId(`home.times.sign.${prayer}`)).toBeInViewport({ ratio: 1 });
    for (const text of ['Maghrib', '12:58 PM', '10:04 PM']) {
      const line = list.getByText(text, { exact: true });
      const whole = await line.evaluate((box) => box.scrollWidth <= box.clientWidth && box.clientHeight < 35);
      expect(whole, text).toBe(true);
    }
  });
}

test('on its side, a long masjid name and the place are whole beside the chips', async ({ page }) => {
  await page.setViewportSize({ width: 844, height: 390 });
  const name = 'East London Mosque & London Muslim';
  const settings = { masjid, friday: createFriday(name, []) };
  await openHome(page, { at: '2026-02-25T10:20:00Z', settings });
  await expect(page.getByTestId('home.chip.quiet')).toBeInViewport({ ratio: 1 });
  for (const words of [page.getByText(`${name} ›`), page.getByTestId('home.hero.place')])
    expect(await words.evaluate((box) => box.scrollWidth <= box.clientWidth)).toBe(true);
});

/** The positions of the hero's lines, in px. */
const lines = (page: Page) =>
  Promise.all(
    ['place', 'label', 'name', 'times', 'line'].map((line) => top(page.getByTestId(`home.hero.${line}`))),
  );

for (const [way, width, height] of [
  ['upright', 360, 740],
  ['on its side', 844, 390],
] as const) {
  test(`${way}, the hero keeps its lines in their places from one prayer to the next`, async ({ page }) => {
    test.slow();
    await page.setViewportSize({ width, height });
    const adhan = { ...LONDONER.adhan, delayMinutes: perPrayer(() => 3) };
    const settings = {
      masjid: { ...masjid, iqamah: { ...iqamah, dhuhr: { mode: 'off' as const, minutes: 0 } } },
      adhan,
    };
    // In Ramadan: the night, the end of suhoor, its adhan, iqamah, sunrise, dhuhr, asr, iftar and what follows it.
    await openHome(page, { at: '2026-02-25T04:50:00Z', settings });
    await page.clock.runFor(3000);
    const rail = await page.getByTestId('home.rail').boundingBox();
    expect(await top(page.getByTestId('home.deck.handle'))).toBeGreaterThanOrEqual(
      (rail?.y ?? 0) + (rail?.height ?? 0) - 0.5,
    );
    const before = await lines(page);
    for (const clock of [
      '05:04',
      '05:10',
      '05:30',
      '06:55',
      '12:16',
      '15:43',
      '16:10',
      '17:35',
      '17:40',
      '18:00',
      '19:19',
    ]) {
      await page.clock.pauseAt(`2026-02-25T${clock}:00Z`);
      await page.clock.runFor(3000);
      expect(await lines(page), clock).toEqual(before);
    }
  });
}

const RAMADAN = '2026-03-03T16:00:00Z';
const BARS = { top: 24, bottom: 48 };

for (const { name, width, height, bars, at, playing = false } of [
  { name: 'a small phone with its own bars', width: 360, height: 640, bars: BARS },
  { name: 'a small phone with its own bars in Ramadan', width: 360, height: 640, bars: BARS, at: RAMADAN },
  { name: 'a small phone that recites', width: 360, height: 580, playing: true },
  { name: 'half a screen', width: 390, height: 500 },
  { name: 'half a screen in Ramadan', width: 390, height: 500, at: RAMADAN },
  { name: 'less than half a screen', width: 390, height: 440 },
])
  test(`on ${name} the home screen is without layout faults`, async ({ page }) => {
    await page.setViewportSize({ width, height });
    const devtools = await page.context().newCDPSession(page);
    await devtools.send('Emulation.setSafeAreaInsetsOverride', { insets: bars ?? {} });
    const source = { url: 'https://masjid.test', vendor: 'page', name: 'Masjid At-Taqwa of East London' };
    const named = { ...masjid, source: { ...source, fetchedAt: RAMADAN, confidence: 'page' as const } };
    for (const [followed, textSize] of [
      [masjid, 'standard'],
      [named, 'larger'],
      [LONDONER.masjid, 'standard'],
    ] as const) {
      const display = { ...LONDONER.display, textSize };
      await openHome(page, { at, settings: { masjid: followed, display } });
      if (playing) {
        await page.goto('/surah/2');
        await page.getByTestId('dock.play').click();
        await page.getByTestId('reader.back').click();
        await page.getByRole('tab', { name: 'Home' }).click();
        await expect(page.getByTestId('mini').filter({ visible: true })).toBeVisible();
      }
      await expect(page.getByTestId('home.hero.times')).toBeVisible();
      await expect.poll(() => faults(page)).toEqual([]);
      const begins = page
        .getByTestId('home.hero.times')
        .getByText(/^\d+:\d\d [AP]M$/)
        .first();
      const size = await begins.evaluate((time) => Number.parseFloat(getComputedStyle(time).fontSize));
      expect(size, 'a time to be read at a glance').toBeGreaterThan(22);
    }
  });

test.describe('on a small phone without a network', () => {
  test.use({ viewport: { width: 360, height: 640 }, expectedErrors: [/ERR_INTERNET_DISCONNECTED/] });

  test('the message about a surah that can not be played leaves the deck’s handle free', async ({
    page,
    context,
  }) => {
    await open(page, '/surah/20?ayah=5', { stored: { 'velmo.hint.deck': '1' } });
    await expect(page.getByTestId('verse.5')).toBeInViewport();
    await context.setOffline(true);
    await page.getByTestId('dock.play').click();
    await page.getByTestId('reader.back').click();
    await expect(page.getByTestId('mini')).toContainText('not on this phone');
    const handle = await page.getByTestId('home.deck.handle').boundingBox();
    expect(await top(page.getByTestId('mini'))).toBeGreaterThan((handle?.y ?? 0) + (handle?.height ?? 0));
  });
});
