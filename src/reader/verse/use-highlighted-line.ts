import { type RefObject, useEffect } from 'react';
import type { VerticalSpan } from '@/core/reader/verse-list';
import { screenRect } from './use-rows';

/** Tells where on the screen the line with the heard word stands: `line` of all `lines`, or -1. */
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
