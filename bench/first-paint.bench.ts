import { type Browser, chromium } from '@playwright/test';
import { startServer } from '../services/server';
import { findChromium } from '../tools/chromium.mjs';
import { figure, median } from './figure';

const RUNS = 5;

/** Measures how long a new visitor waits, and how much they load. */
async function firstVisit(browser: Browser, address: string, slowness: number) {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 } });
  const page = await context.newPage();
  const devtools = await context.newCDPSession(page);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: slowness });
  let bytes = 0;
  let scripts = 0;
  const isScript = new Set<string>();
  await devtools.send('Network.enable');
  devtools.on(
    'Network.responseReceived',
    ({ type, requestId }) => type === 'Script' && isScript.add(requestId),
  );
  devtools.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    bytes += encodedDataLength;
    if (isScript.has(requestId)) scripts += encodedDataLength;
  });
  await page.goto(address);
  await page.locator('#root :visible').first().waitFor();
  const times = await page.evaluate(() => ({
    paint: performance.getEntriesByName('first-contentful-paint')[0].startTime,
    screen: performance.now(),
  }));
  await context.close();
  return { ...times, bytes, scripts };
}

async function measure() {
  const server = await startServer();
  const browser = await chromium.launch({ executablePath: findChromium() });
  for (const [device, slowness] of [
    ['', 1],
    [', slow phone', 4],
  ] as const) {
    const visits = [];
    for (let run = 0; run < RUNS; run++) visits.push(await firstVisit(browser, server.address, slowness));
    figure(`first paint${device}`, median(visits.map(({ paint }) => paint)), 'ms', 2000);
    figure(`first screen${device}`, median(visits.map(({ screen }) => screen)), 'ms');
    if (slowness > 1) continue;
    figure('loaded', median(visits.map(({ bytes }) => bytes)) / 1000, 'kB');
    figure('of it scripts', median(visits.map(({ scripts }) => scripts)) / 1000, 'kB', 1000);
  }
  await browser.close();
  await server.close();
}

measure();
