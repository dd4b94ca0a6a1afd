import type { Page } from '@playwright/test';
import { perPrayer } from '@/core/prayer/terms';
import { drag, expect, LONDONER, left, open, type Point, test, top } from './kit';

const iqamah = perPrayer(() => ({ mode: 'after' as const, minutes: 20 }));
const masjid = { ...LONDONER.masjid, iqamah };

async function openHome(page: Page, start: Parameters<typeof open>[2] = {}) {
  await open(page, '/', { stored: { 'velmo.hint.deck': '1' }, ...start });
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
    const pull = async (points: Point[], rests: number) => {
      await drag(page, by, points);
      await expect.poll(() => deck(page)).toBe(rests);
    };
    const [low, high] = [700, 250];
    await pull(
      [
        [195, 500],
        [198, 430],
      ],
      DOWN,
    ); // too little
    await pull(
      [
        [195, low],
        [190, high],
      ],
      UP,
    );
    await pull(
      [
        [195, 300],
        [195, 420],
        [195, 305],
      ],
      UP,
    ); // thrown back
    await pull(
      [
        [195, 300],
        [200, 760],
      ],
      DOWN,
    );
  });
}

test('one thing lies over the home at a time, and going back leaves it', async ({ page }) => {
  await openHome(page, { at: '2026-03-06T12:30:00Z', settings: { masjid } });
  await page.getByTestId('home.rail').click();
  await expect(day(page, 'Today')).toBeInViewport();
  await drag(page, 'finger', [
    [330, 500],
    [80, 510],
  ]);
  await expect(day(page, 'Tomorrow')).toBeInViewport();
  await times(page).getByTestId('home.times.method').click();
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

/** Drags without sense, the same ones at each run. */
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

test('whatever the hand does, nothing stays half way', async ({ page }) => {
  test.slow();
  await openHome(page);
  for (const [at, { by, points, speed }] of restless(30).entries()) {
    await drag(page, by, points, speed);
    if (at % 3) continue; // the next one comes while all still moves
    const rests = async () => {
      if (!(await times(page).isVisible())) return [UP, DOWN].includes(await deck(page));
      return (await top(times(page))) === 8 && (await left(page.getByTestId('home.times.list'))) === 9;
    };
    await expect.poll(rests, `after the drag ${at}, ${by} ${points.join(' to ')}`).toBe(true);
    if ((await deck(page)) === DOWN && !(await times(page).isVisible()))
      await page.getByTestId('home.rail').click();
  }
});
