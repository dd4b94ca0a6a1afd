// Draws the app's icons and the compass out of their vectors: node art/icons.mjs
import { readFileSync } from 'node:fs';
import { chromium } from '@playwright/test';
import { findChromium } from '../tools/chromium.mjs';

const mark = readFileSync('public/mark.svg', 'utf8');
const white = mark.replace(/fill="[^"]+"/g, 'fill="#fff"');

/** The mark's share of the side; Android shows only the middle two thirds of an adaptive icon. */
const ICONS = [
  { file: 'icon.png', side: 1024, share: 0.62, ground: '#061623', picture: mark },
  { file: 'icon-front.png', side: 1024, share: 0.42, ground: 'transparent', picture: mark },
  { file: 'notice.png', side: 96, share: 0.9, ground: 'transparent', picture: white },
  { file: 'velmo-mark.png', side: 960, share: 1, ground: 'transparent', picture: mark },
  ...['dial', 'needle', 'kaaba'].map((name) => ({
    file: `../qibla/${name}.png`,
    side: name === 'kaaba' ? 320 : 1200,
    share: 1,
    ground: 'transparent',
    picture: readFileSync(`art/qibla/${name}.svg`, 'utf8'),
  })),
];

const browser = await chromium.launch({ executablePath: findChromium() });
const page = await browser.newPage();
for (const { file, side, share, ground, picture } of ICONS) {
  await page.setViewportSize({ width: side, height: side });
  await page.setContent(`<style>
    body { margin: 0; height: 100vh; display: grid; place-items: center; background: ${ground} }
    svg { width: ${share * 100}% }
  </style>${picture}`);
  await page.screenshot({ path: `src/assets/app/${file}`, omitBackground: true });
}
await browser.close();
