import { useEffect, useSyncExternalStore } from 'react';
import { log } from '@/core/document/log';
import type { PageInk } from '@/core/reader/page-font-files';
import { type PageFontState, PageFonts } from '@/core/reader/page-fonts';
import { PACK_SERVER } from '@/core/text/addresses';
import { bytesSha256 } from '@/src/platform/digests';
import { openDocument, readDocument } from '@/src/platform/documents';
import { fetchBytes } from '@/src/platform/fetch-bytes';
import { files } from '@/src/platform/files';
import { fontFaces } from '@/src/platform/font-faces';

/** No page has a larger font. */
const FONT_MAX_BYTES = 1_000_000;

/** The fonts of the printed pages. */
export const pageFonts = new PageFonts({
  get: (path) => fetchBytes(PACK_SERVER + path, FONT_MAX_BYTES),
  digestOf: async (page) => {
    await openDocument('mushaf-pages');
    const table = readDocument('mushaf-pages');
    if (!table) throw new Error('no table of the pages');
    return table.pages[page - 1].font;
  },
  sha256: bytesSha256,
  files,
  ...fontFaces,
  register: (family, file) => fontFaces.register(family, files.address(file)),
  log,
});

/**
 * The state of a page's own font, or null if it isn't `wanted`. A wanted font is downloaded. Its family is
 * `pageFontFamily(page, ink)`.
 */
export function usePageFont(page: number, ink: PageInk, wanted = true): PageFontState | null {
  const state = useSyncExternalStore(pageFonts.subscribe, () => pageFonts.state(page, ink));
  useEffect(() => {
    if (wanted) void pageFonts.ensurePageFont(page, ink);
  }, [page, ink, wanted]);
  return wanted ? (state ?? 'loading') : null;
}

/** Whether the font of a page is ready. Never downloads it. */
export const usePageFontReady = (page: number, ink: PageInk): boolean =>
  useSyncExternalStore(pageFonts.subscribe, () => pageFonts.state(page, ink) === 'ready');

export const useAllPages = () => useSyncExternalStore(pageFonts.subscribe, pageFonts.allPagesState);
