import { chromium } from '@playwright/test';
import { startServer } from '../services/server';
import { hearSurah, openRecitation, wordLags } from '../tests/recitation';
import { findChromium } from '../tools/chromium.mjs';
import { figure } from './figure';

const IKHLAS = 112;

async function measure() {
  const server = await startServer();
  const browser = await chromium.launch({ executablePath: findChromium() });
  const page = await browser.newPage();
  await openRecitation(page, server.address);

  for (const rate of [0.75, 1, 1.5] as const) {
    await hearSurah(page, IKHLAS, rate);
    const lags = await wordLags(page, IKHLAS);
    figure(`furthest word at speed ${rate}`, Math.max(...lags.map(Math.abs)), 'ms', 100);
  }

  // Waits until both surahs are downloaded into the browser's database.
  await page.waitForFunction(
    (surah) => window.quran.hasAudio(surah) && window.quran.hasAudio(surah + 1),
    IKHLAS,
  );
  const starts: number[] = [];
  for (let round = 0; round < 5; round += 1) {
    await page.evaluate(() => window.quran.stop());
    await page.waitForTimeout(500);
    const asked = await page.evaluate((surah) => {
      window.heard.length = 0;
      window.quran.play(surah);
      return window.now();
    }, IKHLAS);
    await page.waitForFunction(() => window.heard.length > 0);
    starts.push((await page.evaluate(() => window.heard[0])) - asked);
  }
  figure('from play to sound', Math.min(...starts), 'ms', 300);

  await page.evaluate(() => window.quran.seek(0.97));
  await page.waitForFunction((next) => window.seen.at(-1)?.surah === next, IKHLAS + 1);
  const gap = await page.evaluate(async () => {
    const ended = window.seen.findLast((each) => each.surah === 113 && each.status === 'loading')?.at ?? 0;
    await new Promise((later) => setTimeout(later, 1000));
    return (window.heard.find((tone) => tone > ended) ?? Number.POSITIVE_INFINITY) - ended;
  });
  figure('from one surah to the next', gap, 'ms', 300);

  await browser.close();
  await server.close();
}

measure();
