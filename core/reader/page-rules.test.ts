import { expect, test } from 'vitest';
import type { MushafPageView } from '@/core/quran/page-view';
import type { MushafPageTable } from '@/core/quran/printed-page';
import { isTextLine, setPage } from '@/core/quran/printed-page';
import { type FitSearch, fitNext, fitSize, fitStart } from './fit-search';
import { pageFace } from './page-face';
import { type FitPage, PageFits } from './page-fits';
import { lineSpan } from './page-line';
import { pageBox, pageFit, pageFrame, pageScrolls, scrollingPaper } from './page-room';
import { isPageDrag, keepPageCovered, NOT_ZOOMED, turnAfterDrag, zoomedBy } from './page-touch';
import { lineView } from './printed-line';

const { pages } = require('../../data/built/mushaf-pages.json') as MushafPageTable;

const WINDOWS = [
  { name: 'small phone', width: 320, height: 568 },
  { name: 'phone', width: 390, height: 844 },
  { name: 'turned phone', width: 844, height: 390 },
  { name: 'split screen', width: 390, height: 500 },
  { name: 'tablet, two pages', width: 1280, height: 800, two: true },
  { name: 'upright tablet', width: 800, height: 1280 },
];

test.each(WINDOWS)(
  'each page can be read and stays within its frame: $name',
  ({ two = false, ...window }) => {
    const { width, height } = window;
    const tablet = Math.min(width, height) >= 700;
    const free = pageScrolls(window) ? { top: 62, bottom: 88 } : { top: 14, bottom: 0 };
    const paper = pageScrolls(window)
      ? scrollingPaper(width, free)
      : { height, ...pageFrame(width, height, two) };
    const { text } = pageBox({ ...paper, ...free, tablet, half: two ? 'left' : null });
    expect(text.width).toBeGreaterThan(280);
    for (const [at, page] of pages.entries()) {
      const setting = setPage(page, text.width, text.height, 3);
      expect(setting.pitch * page.lines.length, `page ${at + 1}`).toBeLessThanOrEqual(text.height + 0.01);
      for (const line of page.lines.filter(isTextLine)) {
        const { runs, total } = lineView(line, page, setting, text.width, 3);
        expect(total).toBeLessThanOrEqual(text.width);
        // The runs lie side by side from right to left and hold every word.
        expect(runs.flatMap(({ words }) => words)).toHaveLength(line[0].split('|').length);
        for (const [i, run] of runs.entries())
          if (i > 0) expect(run.left + run.width).toBeCloseTo(runs[i - 1].left, 3);
      }
    }
  },
);

test('finds the line on which an ayah begins, and the one with the playing word', () => {
  const box = pageBox({ width: 500, height: 1000, top: 0, bottom: 0, tablet: false, half: null });
  const cueTokens = Array.from({ length: 50 }, (_, at) => at + 1);
  const view = { portions: [{ surah: 2, ayahs: [{ ayah: 255, cueTokens }] }] } as unknown as MushafPageView;
  const at = (ayah: number, cue: number) => lineSpan(pages[41], view, { surah: 2, ayah }, cue, box)?.top;
  const pitch = box.text.height / 15;
  const [begins, middle, ends] = [0, 25, 50].map((cue) => at(255, cue) ?? Number.NaN);
  expect(at(255, 1)).toBe(begins);
  expect((middle - begins) / pitch).toBeCloseTo(2);
  expect((ends - begins) / pitch).toBeCloseTo(5);
  expect(at(260, 0)).toBeUndefined();
});

test.each([
  ['stands clear of the bars already', { top: 60, bottom: 700 }, { k: 1, y: 0 }],
  ['moves down below the bar', { top: 20, bottom: 600 }, { k: 1, y: 30 }],
  ['shrinks between the bars', { top: 14, bottom: 832 }, { k: 0.855, y: 38.03 }],
])('a page %s', (_, page, fit) => {
  const seen = pageFit(page, { barFoot: 56, dockTop: 757.5, slimTop: 757.5 });
  expect(seen.k).toBeCloseTo(fit.k, 2);
  expect(seen.y).toBeCloseTo(fit.y, 1);
});

test('with little room above the full dock, the page reaches down behind it', () => {
  const bars = { barFoot: 56, dockTop: 162, slimTop: 302 };
  const { k, y } = pageFit({ top: 14, bottom: 378 }, bars);
  expect(378 * k + y).toBeCloseTo(294);
});

test.each([
  ['a long drag', 90, 0.1, 1],
  ['a short one', 60, 0.1, 0],
  ['a flick', 30, 0.5, 1],
  ['a flick back', -30, -0.5, -1],
  ['a long drag thrown back', 120, -0.6, 1],
])('%s', (_, travel, speed, turn) => expect(turnAfterDrag(travel, speed, 390)).toBe(turn));

test('vertical drags don’t move a page that isn’t zoomed', () => {
  expect(isPageDrag({ x: 5, y: 7 }, false)).toBeNull();
  expect(isPageDrag({ x: 5, y: 20 }, false)).toBe(false);
  expect(isPageDrag({ x: 5, y: 20 }, true)).toBe(true);
});

test('a zoom keeps the point under the fingers, and the page covers its area', () => {
  const size = { width: 400, height: 800 };
  const at = { x: 100, y: 500 };
  const look = zoomedBy(NOT_ZOOMED, 2, at, at, size);
  expect(look).toEqual({ k: 2, x: -100, y: -500 });
  expect(zoomedBy(look, 9, at, at, size).k).toBe(3.5);
  expect(keepPageCovered({ k: 2, x: 50, y: -900 }, size)).toEqual({ k: 2, x: 0, y: -800 });
});

/** Searches as a page does that fits up to a size. */
function searched(start: FitSearch, fitsTo: number) {
  let search = start;
  let probes = 0;
  for (; !search.done; probes++) search = fitNext(search, fitSize(search) <= fitsTo);
  return { size: fitSize(search), probes };
}

test('the search ends at the largest size that fits, wherever it begins', () => {
  for (let fitsTo = 10; fitsTo < 40; fitsTo += 0.37)
    for (const guess of [undefined, 12.5, 20, 33]) {
      const { size, probes } = searched(fitStart(34, guess), fitsTo);
      const best = Math.min(34, Math.max(12, fitsTo));
      expect(size).toBeLessThanOrEqual(best);
      expect(best - size).toBeLessThanOrEqual(0.25);
      expect(probes).toBeLessThanOrEqual(13);
    }
});

test('a page’s size is searched once, and gives the next page a better first guess', () => {
  let kept: unknown = { v: 4, fitted: [['2|bad', 3], 'no pair'], fill: [] };
  const port = {
    read: () => kept,
    save: (fits: unknown) => {
      kept = JSON.parse(JSON.stringify(fits));
    },
    timers: { set: (run: () => void) => Number(run()), clear: () => undefined },
  };
  const looks = { short: false, tajweed: false, tablet: false, half: false, fontScale: 1 };
  const page: FitPage = { page: 3, width: 370, height: 700, length: 900, ...looks };
  const fits = new PageFits(port);
  const search = fits.search(page);
  expect(search).toMatchObject({ probe: 34, done: false });
  fits.found(page, { ...search, lo: 21, done: true });
  expect(kept).toMatchObject({ v: 4, fitted: [['3|370x700|m|100', 21]] });

  const later = new PageFits(port);
  expect(later.search(page)).toMatchObject({ lo: 21, done: true });
  expect(later.search({ ...page, page: 4 }).probe).toBe(20.75);
  expect(later.search({ ...page, page: 5, length: 1200 }).probe).toBeLessThan(19);
  expect(fitSize(later.shrink(page, 21))).toBe(20.5);
});

test.each([
  ['printed', { font: 'ready' }],
  ['blank', { font: 'loading' }],
  ['waiting', { font: 'loading', says: true }],
  ['flowing', { font: 'loading', waited: true }],
  ['flowing', { font: 'ready', waited: true }],
  ['flowing', { font: 'failed' }],
  ['flowing', { font: null, isPrinted: false }],
] as const)('a page is %s with %o', (face, facts) => {
  expect(pageFace({ isPrinted: true, waited: false, says: false, ...facts })).toBe(face);
});
