/**
 * What the journeys through the app are written with.
 *
 * `npm test` runs everything. One journey alone, against the app as it was last built:
 *
 *     npm run build                                  (once, and after each change of the app)
 *     npx playwright test tests/smoke.spec.ts        (add -g 'words of its title' for a single test)
 *     npx playwright test tests/smoke.spec.ts --headed --workers 1      (to watch it)
 *
 * Each worker serves the app and the services for itself on a free port, so nothing has to be started before.
 */
import { existsSync } from 'node:fs';
import { test as base, expect, type Locator, type Page } from '@playwright/test';
import { defaultSettings, type Settings } from '@/core/document/document';
import { SETTINGS_KEY } from '@/core/document/split-store';
import { type Server, startServer } from '@/services/server';

export { expect };

type Options = {
  /** Console errors that belong to what is tested, such as a request that is meant to fail. */
  expectedErrors: RegExp[];
};

/** Playwright's `test`, with the app served, and failing when the browser's console showed an error. */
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
   * The moment at which the app opens. Its clock runs on from there, and `page.clock` moves it. Without one the app
   * opens on a plain day.
   */
  at?: string;
  /** What differs from the settings of `LONDONER`; null opens the app as on its first day. */
  settings?: Partial<Settings> | null;
  /** What else the app's store holds beforehand, by key. */
  stored?: Record<string, unknown>;
};

/** Someone who has been through the first run and the app's questions, and lives where the browser's clock says. */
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

/** Noon in London on a Tuesday without a feast, a fast or a question of the season. */
const PLAIN_DAY = '2026-05-05T11:00:00Z';

const aheadAt = (time: string) => Date.parse(time) - Date.now();
/** How far the app that was opened last is ahead of the machine. The services go by the same clock. */
let ahead = aheadAt(PLAIN_DAY);
export const now = () => Date.now() + ahead;

/** Sets the clock by which all goes, and tells how far it is ahead of the machine's. */
export function setClock(at = PLAIN_DAY): number {
  ahead = aheadAt(at);
  return ahead;
}

/** Moves the dates that the page is told, and leaves its timers and animations as they are. */
export function moveDates(by: number) {
  const page = window as { realDate?: DateConstructor };
  page.realDate ??= Date; // a page that is opened again is moved anew, not further
  window.Date = new Proxy(page.realDate, {
    construct: (Real, given) => (given.length ? Reflect.construct(Real, given) : new Real(Real.now() + by)),
    get: (Real, name) => (name === 'now' ? () => Real.now() + by : Reflect.get(Real, name)),
  });
}

/** Opens the app on one of its addresses, at a fixed time, with what a person left on the device. */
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
      if (sessionStorage.getItem(opening)) return; // a reload keeps what the app has saved since
      sessionStorage.setItem(opening, 'prepared');
      for (const [key, value] of items) localStorage.setItem(key, value);
    },
    [crypto.randomUUID(), texts] as const,
  );
  await page.goto(path);
}

/** Pairs with the TV that stands beside the services, by the link it shows. */
export async function pairTv(page: Page) {
  await page.goto('/tv');
  const link = (await page.locator('#pair').getAttribute('href')) ?? '';
  await open(page, link);
  await expect(page.getByTestId('pair.confirm.name')).toHaveText('Living room');
  await page.getByTestId('pair.confirm.yes').click();
  await expect(page.getByTestId('tv.said')).toHaveText('Paired with Living room.');
}

export type By = 'finger' | 'mouse';
export type Point = readonly [x: number, y: number];

/** A drag through the points, at `speed` px a frame. */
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

/** Real touches, several if need be, which the browser may take for its own scrolling. */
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
  /** The phone takes all touches away, as for a call that comes in. */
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
 * What a screen reader is told, in order: role, name, value and states, such as 'switch Vibrate checked=true'.
 * Unlike `getByRole` it leaves out what is asleep behind a sheet.
 */
export async function said(page: Page): Promise<string[]> {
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
