import { type Browser, type CDPSession, chromium, type Page } from '@playwright/test';
import { startServer } from '../services/server';
import { drag, open, type Point } from '../tests/kit';
import { findChromium } from '../tools/chromium.mjs';
import { figure } from './figure';
import { framesOf } from './frames';

const PHONE = { width: 390, height: 844 };
const SLOWNESS = 4;
const GLIDE_MS = 260;
const ACROSS: Point[] = [
  [60, 400],
  [340, 405],
];
const PAGES = 604;
const WARM = 100;

const wait = (ms: number) => new Promise((done) => setTimeout(done, ms));

/** Swipes to the next page. */
async function turnOn(page: Page) {
  await drag(page, 'finger', ACROSS, 18);
  await wait(GLIDE_MS);
}

/** The page's memory in MB, and its number of elements. */
async function heldBy(devtools: CDPSession) {
  await devtools.send('HeapProfiler.collectGarbage');
  const { metrics } = await devtools.send('Performance.getMetrics');
  const read = (of: string) => metrics.find(({ name }) => name === of)?.value ?? 0;
  return { heap: read('JSHeapUsedSize') / 1e6, nodes: read('Nodes') };
}

const OPENS = `new Promise((stands) => {
  const began = performance.now();
  const look = () => {
    const there = document.querySelector('[data-testid="verse.1"]');
    requestAnimationFrame(there ? () => stands(performance.now() - began) : look);
  };
  surah.click();
  look();
})`;

/** Times from the tap on a surah until its text shows: the first after a reload, and later ones. */
async function openings(browser: Browser, baseURL: string) {
  const spans: number[][] = [];
  for (let run = 0; run < 5; run++) {
    const context = await browser.newContext({ baseURL, viewport: PHONE });
    const page = await context.newPage();
    const devtools = await context.newCDPSession(page);
    await open(page, '/quran');
    await wait(6000); // the idle tab preloads the reader
    await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWNESS });
    const span = [];
    for (let time = 0; time < 3; time++) {
      const row = page.getByRole('button', { name: /Al-Baqara/ }).last();
      await row.evaluate((surah) => void Object.assign(window, { surah }));
      span.push(await page.evaluate<number>(OPENS));
      await page.getByTestId('reader.back').click();
      await wait(1000);
    }
    spans.push(span);
    await context.close();
  }
  const [first, ...later] = [0, 1, 2].map((time) => Math.min(...spans.map((span) => span[time])));
  figure('Al-Baqara opens, slow phone', first, 'ms', 300);
  figure('and again', Math.min(...later), 'ms', 300);
}

async function measure() {
  const server = await startServer();
  const browser = await chromium.launch({ executablePath: findChromium() });
  await openings(browser, server.address);
  const context = await browser.newContext({ baseURL: server.address, viewport: PHONE, hasTouch: true });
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

  // The fonts of these pages are loaded by now, as while reading on.
  await page.goto('/surah/18?mode=page');
  await printed(293);
  await wait(1500);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWNESS });
  figure('turning pages, slow phone', await framesOf(page, turnOn), 'fps', Infinity, 57);
  await browser.close();
  await server.close();
}

measure();
