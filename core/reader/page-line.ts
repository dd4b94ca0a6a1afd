import type { MushafPageView } from '@/core/quran/page-view';
import { isTextLine, type PrintedPage, wordsOf } from '@/core/quran/printed-page';
import type { AyahRef } from '@/core/quran/units';
import type { PageBox } from './page-room';
import type { VerticalSpan } from './verse-list';

/**
 * Where the line of an ayah is, from the top of the page: its first line, or the one with the word `cue`. Null if the
 * ayah isn't on the page.
 */
export function lineSpan(
  { lines }: PrintedPage,
  { portions }: MushafPageView,
  { surah, ayah }: AyahRef,
  cue: number,
  { frameTop, frameBottom, text }: PageBox,
): VerticalSpan | null {
  const cues = portions
    .find((each) => each.surah === surah)
    ?.ayahs.find((each) => each.ayah === ayah)?.cueTokens;
  const place = cue && cues ? cues.indexOf(cue) + 1 : 0;
  const line = lines.findIndex(
    (each) =>
      isTextLine(each) &&
      wordsOf(each).some((at) => at.surah === surah && at.ayah === ayah && at.place >= place),
  );
  if (line < 0) return null;
  const top = (frameTop + frameBottom - text.height) / 2;
  const pitch = text.height / lines.length;
  return { top: top + line * pitch, bottom: top + (line + 1) * pitch };
}
