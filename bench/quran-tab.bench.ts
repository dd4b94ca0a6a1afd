import { chromium } from '@playwright/test';
import { fullSettings } from '../core/document/sample';
import type { QuranSeg, QuranSide } from '../core/document/terms';
import { startServer } from '../services/server';
import { drag, open, type Point } from '../tests/kit';
import { findChromium } from '../tools/chromium.mjs';
import { figure } from './figure';
import { framesOf } from './frames';

// Measures the Quran tab with every list full, on a phone four times slower than this machine.

const LOW: Point = [195, 700];
const HIGH: Point = [195, 250];

async function measure() {
  const server = await startServer();
  const browser = await chromium.launch({ executablePath: findChromium() });

  async function scroll(name: string, side: QuranSide, seg: QuranSeg, playlist = false) {
    const context = await browser.newContext({
      baseURL: server.address,
      viewport: { width: 390, height: 844 },
      deviceScaleFactor: 2, // below that a browser repaints a list at each step
      hasTouch: true,
    });
    const page = await context.newPage();
    const devtools = await context.newCDPSession(page);
    const settings = fullSettings();
    await open(page, '/quran', { settings: { ...settings, quran: { ...settings.quran, side, seg } } });
    await page.getByTestId(`quran.side.${side}`).waitFor();
    if (playlist) await page.getByRole('button', { name: /^Open Before sleep 0\./ }).click();
    await page.waitForTimeout(3000);
    await devtools.send('Emulation.setCPUThrottlingRate', { rate: 4 });
    const frames = await framesOf(page, () => drag(page, 'finger', [LOW, HIGH, LOW, HIGH, LOW], 18));
    figure(name, frames, 'fps', Infinity, 57);
    await context.close();
  }
  await scroll('114 surahs', 'read', 'surah');
  await scroll('100 bookmarks and 500 notes', 'read', 'saved');
  await scroll('24 playlists', 'listen', 'surah');
  await scroll('a playlist of 120 parts', 'listen', 'surah', true);

  await browser.close();
  await server.close();
}

measure();
