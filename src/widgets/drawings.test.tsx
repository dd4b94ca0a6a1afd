import { mkdirSync, readFileSync } from 'node:fs';
import { chromium } from '@playwright/test';
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test } from 'vitest';
import { defaultSettings } from '@/core/document/document';
import { type DeviceRecords, defaultDeviceRecords } from '@/core/document/records';
import { bundledText } from '@/core/quran/bundled-text';
import { collectionVerses, curatedVerses } from '@/core/quran/verses';
import { createI18n } from '@/core/text/i18n';
import { ayahWidget } from '@/core/widgets/ayah';
import { prayerWidget } from '@/core/widgets/prayer';
import { tasbihWidget } from '@/core/widgets/tasbih';
import { WIDGETS } from '@/src/platform/widgets.types';
import app from '../../app.json';
import { findChromium } from '../../tools/chromium.mjs';
import { AyahDrawing, PrayerDrawing, TasbihDrawing } from './drawings';

const [, options] = app.expo.plugins.find(([name]) => name === 'react-native-android-widget') as [
  string,
  { fonts: string[]; widgets: { name: string }[] },
];

/** The fonts as the phone gets them: each under the name of its file. */
const fonts = options.fonts.map((file) => {
  const name = /([^/]+)\.ttf$/.exec(file)?.[1];
  const data = readFileSync(file).toString('base64');
  return `@font-face { font-family: ${name}; src: url(data:font/ttf;base64,${data}) }`;
});

const i18n = createI18n();
const settings = {
  ...defaultSettings(),
  setupComplete: true,
  location: { label: 'Stoke-on-Trent, Staffordshire', lat: 53, lng: -2.18, zone: 'Europe/London' },
  companion: { ...defaultSettings().companion, asked: true, level: 'full' as const },
};
const text = bundledText('ar-madinah');

const SIZES = [
  { width: 250, height: 110 },
  { width: 350, height: 180 },
  { width: 350, height: 290 },
];

/** Each widget in each size, with short texts and long ones. */
function pictures(): string[] {
  const device = defaultDeviceRecords();
  const counted: DeviceRecords = { ...device, tasbih: { window: '2026-05-10:dhuhr', counts: [33, 12, 0] } };
  const verses = collectionVerses(curatedVerses(), 'all').sort(
    (a, b) => a.arabic.join().length - b.arabic.join().length,
  );
  const some = [0, 0.5, 0.9, 1].map((part) => verses[Math.floor(part * (verses.length - 1))]);
  const at = (moment: string) => new Date(`2026-${moment}Z`);
  const quiet = { ...settings, companion: { ...settings.companion, level: 'quiet' as const } };
  const question = ayahWidget(at('05-10T08:00'), settings, i18n, { verses, text });
  const answer = ayahWidget(at('05-10T17:30'), settings, i18n, { verses, text });
  const ayahs = [
    answer,
    ...some.map((verse) => ayahWidget(at('05-10T17:30'), quiet, i18n, { verses: [verse], text })),
  ];
  return SIZES.flatMap((size) => [
    ...['05-10T12:20', '03-01T15:00'].map((moment) =>
      PrayerDrawing({ view: prayerWidget(at(moment), settings, i18n), size }),
    ),
    ...[...ayahs, question].map((view) => AyahDrawing({ view, size })),
    ...['05-10T12:20', '05-10T14:30'].map((moment) =>
      TasbihDrawing({ view: tasbihWidget(at(moment), settings, counted, i18n), size }),
    ),
  ]).map((drawing, n) => {
    const { width, height } = SIZES[Math.floor(n / 10)];
    return `<div class="widget" style="width: ${width}px; height: ${height}px">${renderToStaticMarkup(drawing)}</div>`;
  });
}

test('every widget fits into its place, with long names and long verses', async () => {
  expect(options.widgets.map(({ name }) => name)).toEqual([...WIDGETS]);
  const browser = await chromium.launch({ executablePath: findChromium() });
  try {
    const page = await browser.newPage({ viewport: { width: 1500, height: 900 } });
    const style = `${fonts.join('')} body { display: flex; flex-wrap: wrap; gap: 16px; background: #567 }`;
    await page.setContent(`<style>${style}</style>${pictures().join('')}`);
    await page.evaluate(() => document.fonts.ready);
    mkdirSync('test-results', { recursive: true });
    await page.screenshot({ path: 'test-results/widgets.png', fullPage: true });
    const outside = await page.evaluate(() =>
      Array.from(document.querySelectorAll('.widget')).flatMap((widget) => {
        const frame = widget.getBoundingClientRect();
        return Array.from(widget.querySelectorAll('span')).flatMap((words) => {
          const { left, right, top, bottom } = words.getBoundingClientRect();
          const isIn =
            left >= frame.left && right <= frame.right && top >= frame.top && bottom <= frame.bottom;
          return isIn ? [] : `${frame.width} × ${frame.height}: ${words.textContent}`;
        });
      }),
    );
    expect(outside).toEqual([]);
  } finally {
    await browser.close();
  }
});
