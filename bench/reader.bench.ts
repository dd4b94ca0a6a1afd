import { type CDPSession, chromium, type Page } from '@playwright/test';
import { openHouse } from '../services/server';
import { drag, open, type Point } from '../tests/kit';
import { findChromium } from '../tools/chromium.mjs';
import { figure } from './figure';
import { framesOf } from './frames';

const SLOWNESS = 4;
const GLIDE_MS = 260;
const ACROSS: Point[] = [
  [60, 400],
  [340, 405],
];
const PAGES = 604;
const WARM = 100;

const wait = (ms: number) => new Promise((done) => setTimeout(done, ms));

/** The pages follow the finger, and then glide on by themselves. */
async function turnOn(page: Page) {
  await drag(page, 'finger', ACROSS, 18);
  await wait(GLIDE_MS);
}

/** What the page's script holds on to, in MB, and how many elements stand. */
async function heldBy(devtools: CDPSession) {
  await devtools.send('HeapProfiler.collectGarbage');
  const { metrics } = await devtools.send('Performance.getMetrics');
  const read = (of: string) => metrics.find(({ name }) => name === of)?.value ?? 0;
  return { heap: read('JSHeapUsedSize') / 1e6, nodes: read('Nodes') };
}

async function measure() {
  const house = await openHouse();
  const browser = await chromium.launch({ executablePath: findChromium() });
  const viewport = { width: 390, height: 844 };
  const context = await browser.newContext({ baseURL: house.address, viewport, hasTouch: true });
  const page = await context.newPage();
  const devtools = await context.newCDPSession(page);
  await devtools.send('Performance.enable');
  const printed = (number: number) =>
    page.locator(`[data-testid="page.${number}"] [data-testid^="page.ayah."]`).first().waitFor();

  await open(page, '/surah/1?mode=page');
  await printed(1);
  await page.getByTestId('reader.page.turner').focus();
  let early = { heap: 0, nodes: 0 };
  for (let number = 2; number <= PAGES; number++) {
    await page.keyboard.press('ArrowRight');
    await printed(number);
    if (number === WARM) early = await heldBy(devtools);
  }
  const late = await heldBy(devtools);
  figure(`script memory after ${WARM} pages`, early.heap, 'MB');
  figure(`more after all ${PAGES}`, late.heap - early.heap, 'MB', 15);
  figure('more elements', late.nodes - early.nodes, '', 2000);

  // The fonts of these pages are there by now, as for someone who reads on.
  await page.goto('/surah/18?mode=page');
  await printed(293);
  await wait(1500);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWNESS });
  figure('turning pages, slow phone', await framesOf(page, turnOn), 'fps', Infinity, 57);
  await browser.close();
  await house.close();
}

measure();
