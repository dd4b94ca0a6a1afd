import type { PageFontState } from './page-fonts';

/** How long a page that is looked at waits for its font before its text flows in another. */
export const PAGE_FONT_WAIT_MS = 4000;
/** How long it waits without a word. */
export const PAGE_FONT_SAY_MS = 400;

type PageFace = 'printed' | 'flowing' | 'waiting' | 'blank';

type Facts = {
  /** The table knows how the page is printed. */
  isPrinted: boolean;
  font: PageFontState | null;
  /** The two waits are over. */
  waited: boolean;
  says: boolean;
};

export function pageFace({ isPrinted, font, waited, says }: Facts): PageFace {
  if (!isPrinted || font === 'failed' || waited) return 'flowing';
  if (font === 'ready') return 'printed';
  return says ? 'waiting' : 'blank';
}
