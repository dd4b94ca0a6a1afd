// Photographs the app as last built, for the README: npx tsx art/screens.mts
import { writeFileSync } from 'node:fs';
import { chromium } from '@playwright/test';
import { createFriday } from '@/core/document/masjid-times';
import { perPrayer } from '@/core/prayer/terms';
import { startServer } from '@/services/server';
import { LONDONER, now, open } from '@/tests/kit';
import { findChromium } from '@/tools/chromium.mjs';

const SCREENS = ['/?mode=prayer', '/surah/18?mode=page', '/?mode=falak'];
const AT = '2026-05-05T17:20:00Z';
const iqamah = perPrayer(() => ({ mode: 'after' as const, minutes: 20 }));
const settings = { masjid: { ...LONDONER.masjid, iqamah }, friday: createFriday('Orchard Road Masjid', []) };

const server = await startServer({ now });
const browser = await chromium.launch({ executablePath: findChromium() });
const phone = await browser.newContext({
  baseURL: server.address,
  viewport: { width: 390, height: 844 },
  deviceScaleFactor: 2,
  timezoneId: 'Europe/London',
});
await phone.addInitScript(() => Object.defineProperty(Notification, 'permission', { value: 'granted' }));

const photos: string[] = [];
for (const path of SCREENS) {
  const page = await phone.newPage();
  await open(page, path, { at: AT, settings, stored: { 'velmo.hint.deck': '1' } });
  await page.waitForTimeout(10_000); // until all pictures have come, and the hints are gone
  photos.push((await page.screenshot()).toString('base64'));
}

const row = await browser.newPage({ viewport: { width: 1200, height: 820 } });
await row.setContent(
  photos.map((photo) => `<img src="data:image/png;base64,${photo}">`).join('') +
    `<style>
      body { margin: 0; height: 100vh; display: flex; justify-content: center; align-items: center; gap: 32px; background: #0d2433 }
      img { height: 756px; border-radius: 28px }
    </style>`,
);
writeFileSync('art/screens.jpg', await row.screenshot({ type: 'jpeg', quality: 85 }));
await browser.close();
await server.close();
