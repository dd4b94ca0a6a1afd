import * as v from 'valibot';
import type { TimersPort } from '@/core/player/ports';
import { FIT_MIN, FIT_PRECISION, type FitSearch, fitFound, fitSize, fitStart } from './fit-search';

/** A flowing page in its box. */
export type FitPage = {
  page: number;
  width: number;
  height: number;
  /** All characters of its ayahs. */
  length: number;
  short: boolean;
  tajweed: boolean;
  tablet: boolean;
  half: boolean;
  fontScale: number;
};

type FitsPort = { read: () => unknown; save: (fits: unknown) => void; timers: TimersPort };

/** Rises with every change of the mushaf's font. */
const VERSION = 4;
const MAX_STORED = 1500;
const SAVE_MS = 1500;
const WIDE_BOX = 520;

const pairs = v.fallback(v.array(v.unknown()), []);
const stored = v.object({ v: v.literal(VERSION), fitted: pairs, fill: pairs });
const fittedPair = v.tuple([v.string(), v.pipe(v.number(), v.minValue(FIT_MIN), v.ltValue(200))]);
const fillPair = v.tuple([v.string(), v.pipe(v.number(), v.gtValue(0))]);

/**
 * Remembers the text size at which each flowing page fits its frame, so that it is searched only once. Stored on the
 * device.
 */
export class PageFits {
  private readonly fitted = new Map<string, number>();
  /** How much space text takes, for each kind of page. Gives a first guess for a page that was never fitted. */
  private readonly fill = new Map<string, number>();
  private readonly last = new Map<string, number>();
  private saving = false;

  constructor(private readonly port: FitsPort) {
    const { output, success } = v.safeParse(stored, port.read());
    if (!success) return;
    for (const pair of output.fitted) if (v.is(fittedPair, pair)) this.fitted.set(...pair);
    for (const pair of output.fill) if (v.is(fillPair, pair)) this.fill.set(...pair);
  }

  /** Starts the search for a page's size. It is already done if the page was fitted before. */
  search(page: FitPage): FitSearch {
    const known = this.fitted.get(fitKey(page));
    if (known !== undefined) return fitFound(known);
    return fitStart(pageCap(page), this.guess(page) ?? this.last.get(lengthKey(page)));
  }

  found(page: FitPage, search: FitSearch) {
    const size = fitSize(search);
    this.fitted.delete(fitKey(page)); // keeps the newest size last
    this.fitted.set(fitKey(page), size);
    if (!page.short || size < search.cap) this.last.set(lengthKey(page), size);
    if (!page.short && size > FIT_MIN && size < search.cap)
      this.fill.set(shapeKey(page), size * density(page));
    this.save();
  }

  /** Call this if a size that was found is a little too large after all. */
  shrink(page: FitPage, from: number): FitSearch {
    const size = Math.max(FIT_MIN, from - 0.5);
    this.fitted.set(fitKey(page), size);
    this.last.set(lengthKey(page), size);
    this.save();
    return fitFound(size);
  }

  private guess(page: FitPage): number | undefined {
    if (page.short) return undefined;
    const plain = this.fill.get(shapeKey({ ...page, tajweed: false }));
    const ratio = this.fill.get(shapeKey(page)) ?? (plain && 0.98 * plain);
    const size = ratio && (ratio / density(page)) * 0.99;
    return size && Math.floor(size / FIT_PRECISION) * FIT_PRECISION;
  }

  private save() {
    if (this.saving) return;
    this.saving = true;
    this.port.timers.set(() => {
      this.saving = false;
      this.port.save({ v: VERSION, fitted: [...this.fitted].slice(-MAX_STORED), fill: [...this.fill] });
    }, SAVE_MS);
  }
}

/** The height of a line in font sizes. */
export function pageLeading({ short, tablet, tajweed, half }: Omit<FitPage, 'page' | 'length'>): number {
  if (tajweed) return 1.86;
  if (short) return 2.3;
  return tablet && !half ? 2.25 : 2.02;
}

const pageCap = ({ width, short }: FitPage) => {
  const [shortest, long] = width > WIDE_BOX ? [38, 46] : [27, 34];
  return short ? shortest : long;
};

/** How dense a page is: its text in relation to its area. */
const density = (page: FitPage) =>
  Math.sqrt((Math.max(1, page.length) * pageLeading(page)) / Math.max(1, page.width * page.height));

const face = ({ tajweed }: FitPage) => (tajweed ? 't3' : 'm');
const boxKey = (page: FitPage) => {
  const { width, height, half, fontScale } = page;
  const box = `${Math.round(width)}x${Math.round(height)}`;
  return `${box}|${face(page)}${half ? 'h' : ''}|${Math.round(100 * fontScale)}`;
};
export const fitKey = (page: FitPage) => `${page.page}|${boxKey(page)}`;
const lengthKey = (page: FitPage) => `${boxKey(page)}|${page.short ? 's' : 'l'}`;
const shapeKey = (page: FitPage) =>
  `${face(page)}${page.short ? 's' : 'l'}${page.tablet && !page.half ? 'T' : ''}`;
