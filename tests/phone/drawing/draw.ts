import { readFile } from 'node:fs/promises';
import { fileURLToPath } from 'node:url';
import { type Browser, chromium } from '@playwright/test';
import { findChromium } from '@/tools/chromium.mjs';
import { readPictures } from '../build';
import type { Device } from '../device';
import type { Screen } from '../screen';
import { pageOf } from './page';

const PAGE = 'http://phone/';

let browser: Promise<Browser> | undefined;
let pictures: Map<string, string> | undefined;

/** Draws what the phone's screen shows into a file. A browser paints it, since its styles are much the same. */
export async function drawScreen(screen: Screen, { look, services }: Device, file: string) {
  browser ??= chromium.launch({ executablePath: findChromium(), args: ['--font-render-hinting=none'] });
  pictures ??= readPictures();
  const [width, height] = look.size;
  const page = await (await browser).newPage({ viewport: { width, height }, deviceScaleFactor: 2 });
  const html = pageOf(screen, (address) => PAGE + encodeURIComponent(address));
  await page.route(`${PAGE}**`, async (route) => {
    const source = decodeURIComponent(route.request().url().slice(PAGE.length));
    if (!source) return route.fulfill({ contentType: 'text/html; charset=utf-8', body: html });
    const address = pictures?.get(source) ?? source.replace('https://velmo.example', services);
    try {
      const isRemote = address.startsWith('http');
      const path = address.startsWith('file:') ? fileURLToPath(address) : address;
      const body = isRemote ? Buffer.from(await (await fetch(address)).arrayBuffer()) : await readFile(path);
      await route.fulfill({ body });
    } catch {
      await route.abort(); // the page then shows what is missing
    }
  });
  await page.goto(PAGE);
  await page.evaluate(() => document.fonts.ready);
  await page.screenshot({ path: file });
  await page.close();
}
