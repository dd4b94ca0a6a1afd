/**
 * Helpers for the journeys through the app.
 *
 * `npm test` runs everything. To run a single journey in the last build of the app:
 *
 *     npm run build                                  (once, and after each change of the app)
 *     npx playwright test tests/smoke.spec.ts        (add -g 'words of its title' for a single test)
 *     npx playwright test tests/smoke.spec.ts --headed --workers 1      (to watch it)
 *
 * Each worker starts the app and its services on a free port.
 */
import { existsSync } from 'node:fs';
import { test as base, expect, type Locator, type Page } from '@playwright/test';
import { defaultSettings, type Settings } from '@/core/document/document';
import { SETTINGS_KEY } from '@/core/document/split-store';
import { type Server, startServer } from '@/services/server';

export { expect };

type Options = {
  /** Console errors to ignore, such as those of requests that should fail. */
  expectedErrors: RegExp[];
};

/** Playwright's `test`, which also serves the app, and fails if the browser's console shows an error. */
export const test = base.extend<Options, { server: Server }>({
  expectedErrors: [[], { option: true }],
  server: [
    // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the needed fixtures from this pattern.
    async ({}, use) => {
      if (!existsSync('dist/index.html')) throw new Error('The app is not built yet: npm run build');
      const server = await startServer({ now });
      await use(server);
      await server.close();
    },
    { scope: 'worker' },
  ],
  baseURL: ({ server }, use) => use(server.address),
  page: async ({ page, expectedErrors }, use) => {
    const errors: string[] = [];
    const note = (text: string) => expectedErrors.some((each) => each.test(text)) || errors.push(text);
    page.on(
      'console',
      (message) => message.type() === 'error' && note(`${message.text()} ${message.location().url}`),
    );
    page.on('pageerror', (error) => note(String(error.stack)));
    await use(page);
    expect(errors, 'errors in the console').toEqual([]);
  },
});

type Start = {
  /**
   * The time at which the app opens; its clock runs on from there, and `page.clock` can move it. The default is
   * `PLAIN_DAY`.
   */
  at?: string;
  /** Changes to the settings of `LONDONER`. Null opens the app as on its first day. */
  settings?: Partial<Settings> | null;
  /** Other stored documents, by key. */
  stored?: Record<string, unknown>;
};

/** Settings of a user who has finished the first run and answered the app's questions. */
export const LONDONER: Settings = {
  ...defaultSettings(),
  setupComplete: true,
  schoolAsked: true,
  companion: { level: 'gentle', asked: true },
  fasting: { optIn: false, askedYear: 1447 },
  shawwal: { optIn: false, askedYear: 1447 },
  quran: { ...defaultSettings().quran, scriptAsked: true },
  location: { label: 'London', lat: 51.5074, lng: -0.1278, zone: 'Europe/London' },
};

/** Noon in London on a Tuesday without a feast, a fast or a seasonal question. */
const PLAIN_DAY = '2026-05-05T11:00:00Z';

const aheadAt = (time: string) => Date.parse(time) - Date.now();
/** How far the app's clock is ahead of the machine's. The services use the same clock. */
let ahead = aheadAt(PLAIN_DAY);
export const now = () => Date.now() + ahead;

/** Sets the clock of the app and the services. Returns how far it is ahead of the machine's. */
export function setClock(at = PLAIN_DAY): number {
  ahead = aheadAt(at);
  return ahead;
}

/** Changes the page's dates, but not its timers and animations. */
export function moveDates(by: number) {
  const page = window as { realDate?: DateConstructor };
  page.realDate ??= Date; // else a reopened page would be moved twice
  window.Date = new Proxy(page.realDate, {
    construct: (Real, given) => (given.length ? Reflect.construct(Real, given) : new Real(Real.now() + by)),
    get: (Real, name) => (name === 'now' ? () => Real.now() + by : Reflect.get(Real, name)),
  });
}

/** Opens an address of the app, at a fixed time and with stored settings. */
export async function open(page: Page, path = '/', { at, settings = {}, stored = {} }: Start = {}) {
  setClock(at);
  if (at) await page.clock.install({ time: at });
  else await page.addInitScript(moveDates, ahead);
  const records = settings ? { ...stored, [SETTINGS_KEY]: { ...LONDONER, ...settings } } : stored;
  const texts = Object.entries(records).map(
    ([key, value]) => [`device:${key}`, typeof value === 'string' ? value : JSON.stringify(value)] as const,
  );
  await page.addInitScript(
    ([opening, items]) => {
      if (sessionStorage.getItem(opening)) return; // a reload keeps what the app has saved
      sessionStorage.setItem(opening, 'prepared');
      for (const [key, value] of items) localStorage.setItem(key, value);
    },
    [crypto.randomUUID(), texts] as const,
  );
  await page.goto(path);
}

/** Pairs with the simulated TV of the services, by the link that it shows. */
export async function pairTv(page: Page) {
  await page.goto('/tv');
  const link = (await page.locator('#pair').getAttribute('href')) ?? '';
  await open(page, link);
  await expect(page.getByTestId('pair.confirm.name')).toHaveText('Living room');
  await page.getByTestId('pair.confirm.yes').click();
  await expect(page.getByTestId('tv.said')).toHaveText('Paired with Living room.');
}

const DOUBLE_TAP_S = 0.15;

/**
 * Taps a button twice in quick succession, by the touches' own time: on a busy machine the second one is sent late. Then
 * waits until all that follows would have happened.
 */
export async function doubleTap(button: Locator) {
  await button.waitFor();
  const page = button.page();
  await page.waitForTimeout(600); // what has just opened takes no tap yet
  const { x, y, width, height } = (await button.boundingBox()) as { [side: string]: number };
  const devtools = await page.context().newCDPSession(page);
  const begun = Date.now() / 1000;
  for (const timestamp of [begun, begun + DOUBLE_TAP_S]) {
    const point = { x: x + width / 2, y: y + height / 2 };
    await devtools.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [point], timestamp });
    await devtools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp });
    await page.waitForTimeout(1000 * DOUBLE_TAP_S);
    await page.evaluate(() => new Promise(requestAnimationFrame)); // it shows what the tap has opened
  }
  await page.waitForTimeout(600);
}

export type By = 'finger' | 'mouse';
export type Point = readonly [x: number, y: number];

/** Drags through the points, at `speed` px a frame. */
export async function drag(page: Page, by: By, points: readonly Point[], speed = 12) {
  const path = points.flatMap((to, at) => (at ? between(points[at - 1], to, speed) : [to]));
  const pointer = by === 'mouse' ? mouse(page) : await finger(page);
  await pointer.down(path[0]);
  for (const point of path.slice(1)) {
    await pointer.move(point);
    await new Promise((next) => setTimeout(next, 12));
  }
  await pointer.up();
}

function between(from: Point, to: Point, speed: number): Point[] {
  const steps = Math.max(1, Math.ceil(Math.hypot(to[0] - from[0], to[1] - from[1]) / speed));
  const part = (at: number, axis: 0 | 1) => from[axis] + ((to[axis] - from[axis]) * at) / steps;
  return Array.from({ length: steps }, (_, at) => [part(at + 1, 0), part(at + 1, 1)]);
}

function mouse(page: Page) {
  return {
    down: async ([x, y]: Point) => {
      await page.mouse.move(x, y);
      await page.mouse.down();
    },
    move: ([x, y]: Point) => page.mouse.move(x, y),
    up: () => page.mouse.up(),
  };
}

/** Real touches with one or more fingers. The browser may take them for scrolling. */
export async function finger(page: Page) {
  const devtools = await page.context().newCDPSession(page);
  const down = new Map<number, Point>();
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel') =>
    devtools.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: [...down].map(([id, [x, y]]) => ({ id, x, y })),
    });
  const put =
    (type: 'touchStart' | 'touchMove') =>
    (point: Point, id = 0) => {
      down.set(id, point);
      return send(type);
    };
  const up = (id = 0) => {
    down.delete(id);
    return send('touchEnd');
  };
  /** Cancels all touches, as a phone does for an incoming call. */
  const lose = () => {
    down.clear();
    return send('touchCancel');
  };
  return { down: put('touchStart'), move: put('touchMove'), up, lose };
}

export const left = async (spot: Locator) => Math.round((await spot.boundingBox())?.x ?? Number.NaN);
export const top = async (spot: Locator) => Math.round((await spot.boundingBox())?.y ?? Number.NaN);
export const scrolled = (list: Locator) => list.evaluate((node) => Math.round(node.scrollTop));

/**
 * What a screen reader reads, in order: role, name, value and states, such as 'switch Vibrate checked=true'. Unlike
 * `getByRole` it leaves out what is inert behind a sheet.
 */
export async function screenReaderLines(page: Page): Promise<string[]> {
  const devtools = await page.context().newCDPSession(page);
  const { nodes } = await devtools.send('Accessibility.getFullAXTree');
  const plain = /none|generic|StaticText|InlineTextBox|RootWebArea/;
  const states = /checked|selected|expanded|modal|valuemax/;
  return nodes
    .filter(({ ignored, role }) => !ignored && !plain.test(role?.value))
    .map(({ role, name, value, properties = [] }) =>
      [role, name, value]
        .flatMap((part) => part?.value ?? [])
        .concat(
          properties
            .filter((each) => states.test(each.name))
            .map((each) => `${each.name}=${each.value.value}`),
        )
        .join(' '),
    );
}
