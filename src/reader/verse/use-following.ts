import { useCallback } from 'react';
import { followOffset, type VerticalSpan } from '@/core/reader/verse-list';
import { useOnChange } from '@/src/ui/use-on-change';
import type { Heard } from './AyahRows';
import type { MeasuredList } from './use-measured-list';
import { type Rows, screenRect } from './use-rows';

/**
 * Scrolls the list along with the recitation, unless the user scrolls it. Returns what to call with the screen position
 * of the line or translation that is playing.
 */
export function useFollowing(
  { elements, restartAt }: Rows,
  list: MeasuredList,
  { heard, following, reducedMotion }: { heard: Heard; following: boolean; reducedMotion: boolean },
) {
  const { userScroll } = list;
  const onLit = useCallback(
    (lit: VerticalSpan) => {
      if (!userScroll.isFree()) return;
      const to = followOffset(lit, list.band(), list.offset());
      if (to !== null) list.scrollTo(to, !reducedMotion);
    },
    [userScroll, list, reducedMotion],
  );
  useOnChange([following, heard.ayah], () => {
    if (!following || heard.ayah === 0 || userScroll.isInHand()) return;
    const row = screenRect(elements.get(heard.ayah));
    if (!row) restartAt(heard.ayah);
    else if (!heard.word) onLit(row);
  });
  return onLit;
}
