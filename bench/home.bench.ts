import { type CDPSession, chromium, type Page } from '@playwright/test';
import { startServer } from '../services/server';
import { drag, open, type Point } from '../tests/kit';
import { findChromium } from '../tools/chromium.mjs';
import { figure } from './figure';
import { framesOf } from './frames';

const SLOWNESS = 4;
const ROUNDS = 4;
const MINUTES = 15;

const wait = (ms: number) => new Promise((done) => setTimeout(done, ms));

/** Adds `passMinute()`, which moves the page's clock on and runs the due timers, at no cost of its own. */
const HELD_CLOCK = `{
  const { Date: RealDate, setTimeout: soon } = window;
  const waiting = [];
  let ahead = RealDate.parse('2026-03-06T14:00:10Z') - RealDate.now();
  const now = () => RealDate.now() + ahead;
  window.Date = new Proxy(RealDate, {
    construct: (_, given) => new RealDate(...(given.length ? given : [now()])),
    get: (_, name) => (name === 'now' ? now : RealDate[name]),
  });
  window.setTimeout = (work, ms, ...given) => (ms > 5000 ? -waiting.push(work) : soon(work, ms, ...given));
  window.passMinute = () => {
    ahead += 60_000;
    for (const ring of waiting.splice(0)) ring();
  };
}`;

/** Milliseconds of script time that `work` takes in the page, without the machine's other work. */
async function scriptOf(page: Page, devtools: CDPSession, work: string) {
  const read = async () => {
    const { metrics } = await devtools.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'ScriptDuration')?.value ?? 0;
  };
  const before = await read();
  await page.evaluate(work);
  await wait(200);
  return ((await read()) - before) * 1000;
}

/** Pauses before it lets go, since a fast drag back would turn the stage to the previous world. */
const toAndFro = (from: Point, to: Point) => (page: Page) =>
  drag(page, 'finger', [from, to, from, to, from, ...Array<Point>(15).fill(from)], 18);

async function measure() {
  const server = await startServer();
  const browser = await chromium.launch({ executablePath: findChromium() });
  const context = await browser.newContext({
    baseURL: server.address,
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    timezoneId: 'Europe/London',
  });
  const page = await context.newPage();
  const devtools = await context.newCDPSession(page);
  await devtools.send('Performance.enable', { timeDomain: 'threadTicks' });
  await page.addInitScript(HELD_CLOCK);
  await open(page, '/', { stored: { 'velmo.hint.deck': '1' } });
  await page.getByTestId('home').waitFor();
  await wait(3000);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWNESS });

  const rounds: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    let script = 0;
    for (let minute = 0; minute < MINUTES; minute++) script += await scriptOf(page, devtools, 'passMinute()');
    rounds.push(script / MINUTES);
  }
  // Takes the best of several minutes, since other work on the machine only ever adds time.
  figure('a new minute, slow phone', Math.min(...rounds), 'ms', 4);

  const deck = await framesOf(page, toAndFro([195, 700], [195, 150]));
  figure('pulling the deck, slow phone', deck, 'fps', Infinity, 57);
  await page.keyboard.press('Escape');
  await wait(600);

  const across: [Point, Point] = [
    [350, 640],
    [60, 640],
  ];
  const turns: number[] = [];
  const worlds = await page.getByTestId(/^home\.world\./).count();
  while (turns.length < worlds) {
    turns.push(await framesOf(page, toAndFro(...across)));
    await drag(page, 'finger', across, 18); // to the next world
    await wait(1000);
  }
  figure('turning through all worlds, slow phone', Math.min(...turns), 'fps', Infinity, 57);

  await page.getByTestId('home.rail').click();
  await wait(1500);
  const days = await framesOf(page, toAndFro([350, 500], [30, 500]));
  figure('turning the days, slow phone', days, 'fps', Infinity, 57);

  await browser.close();
  await server.close();
}

measure();
