import type { PageFontState } from './page-fonts';

/** After this long, a page on the screen stops waiting for its own font and draws its text in another. */
export const PAGE_FONT_WAIT_MS = 4000;
/** After this long, a waiting page says that it is loading. */
export const PAGE_FONT_SAY_MS = 400;

type PageFace = 'printed' | 'flowing' | 'waiting' | 'blank';

type Facts = {
  /** The app knows the lines of the printed page. */
  isPrinted: boolean;
  font: PageFontState | null;
  /** `PAGE_FONT_WAIT_MS` and `PAGE_FONT_SAY_MS` are over. */
  waited: boolean;
  says: boolean;
};

/** How to draw a page of the mushaf, depending on whether its own font has loaded. */
export function pageFace({ isPrinted, font, waited, says }: Facts): PageFace {
  if (!isPrinted || font === 'failed' || waited) return 'flowing';
  if (font === 'ready') return 'printed';
  return says ? 'waiting' : 'blank';
}
