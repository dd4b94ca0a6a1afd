import { type RefObject, useEffect } from 'react';
import type { VerticalSpan } from '@/core/reader/verse-list';
import { screenRect } from './use-rows';

/** Reports the screen position of the line with the playing word: `line` of `lines`, or -1. */
export function useHighlightedLine(
  box: RefObject<unknown>,
  line: number,
  lines: number,
  onLit?: (span: VerticalSpan) => void,
) {
  useEffect(() => {
    const place = screenRect(box.current);
    if (line < 0 || !place?.height) return;
    const height = place.height / lines;
    onLit?.({ top: place.top + line * height, bottom: place.top + (line + 1) * height });
  }, [box, line, lines, onLit]);
}
