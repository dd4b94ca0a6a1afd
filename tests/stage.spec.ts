import type { Page } from '@playwright/test';
import { defaultSettings, type Settings } from '@/core/document/document';
import type { StageKind } from '@/core/document/terms';
import { drag, expect, left, open, type Point, screenReaderLines, test, top } from './kit';

const AT = '2026-03-06T20:30:00Z';
const CHICAGO = { label: 'Chicago, Illinois', lat: 41.85, lng: -87.65, zone: 'America/Chicago' };

async function openStage(page: Page, stageMode: StageKind, settings: Partial<Settings> = {}) {
  const ambient = { ...defaultSettings().ambient, stageMode };
  await open(page, '/', { at: AT, settings: { ...settings, ambient }, stored: { 'velmo.hint.deck': '1' } });
  await expect(page.getByTestId(`home.world.${stageMode}`)).toBeVisible();
}

/** The falak's Earth from one of the two sets of pictures. */
const plate = (page: Page, set: 'phone' | 'tablet') =>
  page.getByTestId('home.falak.plate').locator(`img[src*="m1/${set}/earth"]`);
const world = (page: Page, kind: StageKind) => left(page.getByTestId(`home.world.${kind}`));

test('the stage turns through all its worlds and comes round', async ({ page }) => {
  await openStage(page, 'prayer');
  const onwards: Point[] = [
    [350, 700],
    [60, 700],
  ];
  for (const kind of ['season', 'ayah', 'names', 'falak', 'calendar', 'prayer'] as const) {
    await drag(page, kind === 'falak' ? 'mouse' : 'finger', onwards, 24);
    await expect.poll(() => world(page, kind)).toBe(0);
    expect(await screenReaderLines(page), 'pictures without a name').not.toContain('image ');
  }
  expect(await top(page.getByTestId('home.index')), 'the dots stand right below the usual bar').toBe(54);
  await expect(page.getByTestId('home.season')).toHaveAccessibleName(/of Ramadan\..* SUHOOR ENDS \d/);
});

test('the month turns, shows an evening’s Moon, and follows the sighting of the new one', async ({
  page,
}) => {
  await openStage(page, 'calendar');
  const calendar = page.getByTestId('home.world.calendar');
  await expect(calendar.getByRole('heading', { name: 'Ramadan' })).toBeVisible();
  await calendar.getByTestId('calendar.next').click();
  await expect(calendar.getByRole('heading', { name: 'Shawwal' })).toBeVisible();
  await expect(calendar.getByText('Eid al-Fitr · Fri, Mar 20')).toBeVisible();
  await calendar.getByRole('button', { name: /^Thursday, April 2/ }).click();
  await expect(page.getByText('MOON ON THU, APR 2')).toBeVisible();

  await calendar.getByTestId('calendar.sighting').click();
  await page.getByRole('radio', { name: 'Thu, Feb 19. A day later' }).click();
  await expect(calendar.getByText('Eid al-Fitr · Sat, Mar 21')).toBeVisible();
  await expect(page.getByTestId('home.world.calendar').getByTestId('calendar.sighting')).toContainText(
    'a day later',
  );
  await calendar.getByTestId('calendar.today').click();
  await expect(calendar.getByTestId('calendar.cell.2026-03-06')).toHaveAccessibleName(/16 Ramadan 1447 AH$/);
});

const TABLET = { width: 1280, height: 800 };

for (const [device, viewport] of [
  ['phone', { width: 390, height: 844 }],
  ['tablet', TABLET],
] as const) {
  test(`on a ${device} a tap on a prayer dives into its region, and one more comes back`, async ({
    page,
  }) => {
    await page.setViewportSize(viewport);
    await openStage(page, 'falak', { location: CHICAGO });
    await expect(plate(page, device)).toBeVisible();
    const words = page.getByTestId('home.falak.words');
    await expect(words).toContainText('DHUHR');
    const gem = await page.getByTestId('home.falak.gem.maghrib').boundingBox();
    await page.touchscreen.tap((gem?.x ?? 0) + 24, (gem?.y ?? 0) + 24);
    await expect(words).toContainText('MAGHRIB');
    await expect(page.getByTestId('home.ground.falak').getByText('Chicago', { exact: true })).toBeVisible({
      timeout: 20_000,
    });
    await page.touchscreen.tap(viewport.width / 2, 560);
    await expect(words).toContainText('DHUHR');
    await expect(page.getByTestId('home.falak.gem.maghrib')).toBeAttached();
  });
}

test.describe(() => {
  test.use({ expectedErrors: [/m1\/tablet/] });
  test('a tablet without its wide pictures shows the upright ones', async ({ page }) => {
    await page.setViewportSize(TABLET);
    await page.route('**/m1/tablet/earth/**', (route) => route.abort());
    await openStage(page, 'falak');
    await expect(plate(page, 'phone')).toBeVisible();
  });
});

for (const by of ['finger', 'mouse'] as const) {
  test(`the ${by} turns the day around the ring, and the day turns back`, async ({ page }) => {
    await openStage(page, 'falak', { location: CHICAGO });
    const centre = async (prayer: string): Promise<Point> => {
      const gem = await page.getByTestId(`home.falak.gem.${prayer}`).boundingBox();
      return [(gem?.x ?? 0) + 24, (gem?.y ?? 0) + 24];
    };
    const words = page.getByTestId('home.falak.words');
    await expect(words).toContainText('DHUHR');
    const seen: string[] = [];
    await page.exposeFunction('seen', (text: string) => seen.push(text));
    await page.evaluate(() => {
      const words = document.querySelector('[data-testid="home.falak.words"]');
      const tell = () =>
        (window as unknown as { seen: (text?: string | null) => void }).seen(words?.textContent);
      if (words)
        new MutationObserver(tell).observe(words, { subtree: true, childList: true, characterData: true });
    });
    await drag(page, by, [await centre('asr'), await centre('maghrib'), await centre('isha')], 10);
    await expect(words).toContainText('DHUHR');
    expect(seen.some((text) => text.includes('Preview') && text.includes('MAGHRIB'))).toBe(true);
    expect(await world(page, 'falak')).toBe(0);
  });
}

test('a Name is written anew by a tap', async ({ page }) => {
  await openStage(page, 'names');
  const name = page.getByRole('img', { name: 'السَّمِيعُ' });
  await name.click();
  await expect(page.getByTestId('home.names.pen')).toBeAttached();
  await expect(page.getByTestId('home.names.burst')).toHaveCount(14);
});

test('the ayah of the day has one size, however late its font comes', async ({ page }) => {
  await page.setViewportSize({ width: 844, height: 366 });
  const ayah = page.getByTestId('home.ayah.arabic');
  const overhang = () =>
    page.getByTestId('home.ayah.words').evaluate((words) => {
      const stage = words.parentElement as HTMLElement;
      const { paddingTop, paddingBottom } = getComputedStyle(stage);
      const room = stage.clientHeight - Number.parseFloat(paddingTop) - Number.parseFloat(paddingBottom);
      return words.clientHeight - room;
    });
  const size = async () => {
    await expect(ayah).toHaveCSS('opacity', '1');
    await expect.poll(overhang).toBeLessThanOrEqual(1); // the words have shrunk to fit the stage
    return ayah.evaluate((node) => getComputedStyle(node).fontSize);
  };
  await open(page, '/', {
    at: '2026-05-05T11:00:00Z',
    settings: { ambient: { ...defaultSettings().ambient, stageMode: 'ayah' } },
  });
  const usual = await size();
  const mushaf = /mushaf.*ttf/;
  await page.route(mushaf, async (route) => {
    await expect(ayah).toHaveCSS('opacity', '0');
    await page.clock.runFor(2000);
    await route.continue();
  });
  const font = page.waitForResponse(mushaf);
  await page.reload();
  await font;
  expect(await size()).toBe(usual);
});
