import { readdirSync } from 'node:fs';
import { dirname } from 'node:path';
import { type Browser, chromium, type Page } from '@playwright/test';
import { perPrayer } from '../core/prayer/terms';
import { startServer } from '../services/server';
import { LONDONER, open } from '../tests/kit';
import { findChromium } from '../tools/chromium.mjs';
import { figure } from './figure';

// Measures the contrast of the home screen's texts against each picture that can be behind them.

const SIZES = ['390x844', '360x740', '844x390'];
/** The required contrast of small text. */
const ENOUGH = 4.5;
/** Ignores this share of the pixels behind a text, those with the least contrast. */
const SPARED = 0.1;

type Colour = readonly number[];
type Box = { x: number; y: number; width: number; height: number };
type Words = { text: string; ink: Colour; box: Box };

const wordsOf = (page: Page): Promise<Words[]> =>
  page.evaluate(() => {
    const found: Words[] = [];
    const texts = document.createTreeWalker(document.querySelector('[data-testid=home]') as Element, 4);
    while (texts.nextNode()) {
      const node = texts.currentNode;
      const element = node.parentElement as HTMLElement;
      const text = node.textContent?.trim();
      if (!text || !element.checkVisibility({ opacityProperty: true, visibilityProperty: true })) continue;
      const [r, g, b, alpha = 1] = (getComputedStyle(element).color.match(/[\d.]+/g) ?? []).map(Number);
      let opacity = alpha;
      for (let at: Element | null = element; at; at = at.parentElement)
        opacity *= Number(getComputedStyle(at).opacity);
      const range = document.createRange();
      range.selectNodeContents(node);
      const box = range.getBoundingClientRect();
      const inside = box.x >= 0 && box.y >= 0 && box.right <= innerWidth && box.bottom <= innerHeight;
      if (inside) found.push({ text, ink: [r, g, b, opacity], box: box.toJSON() });
    }
    return found;
  });

/** The pixels of each box in a screenshot. */
const pixelsOf = (eye: Page, boxes: Box[], picture: Buffer): Promise<Colour[][]> =>
  eye.evaluate(
    async ([boxes, picture]) => {
      const image = await createImageBitmap(await (await fetch(picture)).blob());
      const canvas = document.createElement('canvas');
      [canvas.width, canvas.height] = [image.width, image.height];
      const context = canvas.getContext('2d') as CanvasRenderingContext2D;
      context.drawImage(image, 0, 0);
      return boxes.map(({ x, y, width, height }) => {
        const { data } = context.getImageData(x, y, Math.ceil(width), Math.ceil(height));
        return Array.from({ length: data.length / 4 }, (_, at) => [...data.slice(4 * at, 4 * at + 3)]);
      });
    },
    [boxes, `data:image/png;base64,${picture.toString('base64')}`] as const,
  );

const apart = (one: Colour, other: Colour) =>
  one.reduce((sum, value, at) => sum + Math.abs(value - other[at]), 0);

function light(colour: Colour) {
  const [r, g, b] = colour.map((value) =>
    value <= 10 ? value / 255 / 12.92 : ((value / 255 + 0.055) / 1.055) ** 2.4,
  );
  return 0.2126 * r + 0.7152 * g + 0.0722 * b + 0.05;
}

function contrast([r, g, b, alpha]: Colour, ground: Colour) {
  const drawn = light([r, g, b].map((value, at) => value * alpha + ground[at] * (1 - alpha)));
  return Math.max(drawn, light(ground)) / Math.min(drawn, light(ground));
}

async function measure(browser: Browser, baseURL: string, size: string) {
  const [width, height] = size.split('x').map(Number);
  const context = await browser.newContext({
    baseURL,
    viewport: { width, height },
    timezoneId: 'Europe/London',
  });
  const [page, eye] = [await context.newPage(), await context.newPage()];
  const iqamah = perPrayer(() => ({ mode: 'after' as const, minutes: 20 }));
  await open(page, '/', {
    at: '2026-02-25T05:10:00Z', // in Ramadan the home screen has the most text
    settings: {
      masjid: { ...LONDONER.masjid, iqamah },
      ambient: { ...LONDONER.ambient, railIqamah: true },
    },
    stored: { 'velmo.hint.deck': '1' },
  });
  await page.getByTestId('home.rail').waitFor();
  await page.waitForTimeout(2000);
  await page.addStyleTag({ content: '* { animation: none !important } img { opacity: 1 !important }' });

  const words = await wordsOf(page);
  const boxes = words.map(({ box }) => box);
  const drawn = await pixelsOf(eye, boxes, await page.screenshot());
  // Hides the texts but not their shadows: pixels that change belong to letters.
  await page.addStyleTag({ content: '* { color: transparent !important }' });
  const bare = await pixelsOf(eye, boxes, await page.screenshot());
  const changes = drawn.map((pixels, word) => pixels.map((pixel, at) => apart(pixel, bare[word][at])));

  const worst = words.map(({ text }) => ({ text, seen: Infinity, file: '' }));
  // Upright phones have their own pictures, all in one folder.
  const shown = await page.getByTestId('scene.picture').locator('img').getAttribute('src');
  const folder = dirname(new URL(String(shown), baseURL).pathname);
  for (const file of readdirSync(`dist${folder}`).filter((name) => name.endsWith('.jpg'))) {
    await page.evaluate(async (src) => {
      const image = document.querySelector('[data-testid="scene.picture"] img') as HTMLImageElement;
      image.src = src;
      await image.decode();
    }, `${folder}/${file}`);
    for (const [word, grounds] of (await pixelsOf(eye, boxes, await page.screenshot())).entries()) {
      const most = Math.max(...changes[word]);
      const behind = grounds.filter((_, at) => changes[word][at] > most / 2);
      const seen = behind.map((ground) => contrast(words[word].ink, ground)).sort((a, b) => a - b);
      const least = seen[Math.floor(seen.length * SPARED)];
      if (least < worst[word].seen) Object.assign(worst[word], { seen: least, file: file.split('.')[0] });
    }
  }
  for (const { text, seen, file } of worst)
    if (seen < ENOUGH) console.log(`    ${seen.toFixed(1)} ${text}, ${file}`);
  figure(`least contrast, ${size}`, Math.min(...worst.map(({ seen }) => seen)), ':1', Infinity, ENOUGH);
  await context.close();
}

async function run() {
  const server = await startServer();
  const browser = await chromium.launch({ executablePath: findChromium() });
  for (const size of SIZES) await measure(browser, server.address, size);
  await browser.close();
  await server.close();
}

run();
