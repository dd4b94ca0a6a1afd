/** How far the reader's bar reaches below the top safe edge, and the fade under it. */
export const READER_BAR = 54;
export const READER_BAR_FADE = 18;

export type BarItem = 'meaning' | 'pageMark' | 'translation' | 'text' | 'heard';

/** The items that leave the bar for its menu, the first ones first, until the title has its room. */
export function barOverflow(
  room: number,
  title: number,
  items: readonly { id: BarItem; width: number }[],
  more: number,
): BarItem[] {
  if (room <= 0 || title <= 0) return [];
  let free = room - items.reduce((sum, { width }) => sum + width, 0);
  if (free >= title) return [];
  free -= more;
  const away: BarItem[] = [];
  for (const { id, width } of items) {
    if (free >= title) break;
    away.push(id);
    free += width;
  }
  return away;
}
