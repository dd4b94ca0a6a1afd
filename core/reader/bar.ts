/** The heights of the reader's bar below the top safe area, of the fade under it, and of the banner during a visit. */
export const READER_BAR = 54;
export const READER_BAR_FADE = 18;
export const VISIT_BANNER = 54;

export type BarItemId = 'meaning' | 'pageMark' | 'translation' | 'text' | 'heard';

/** The items that go into the bar's menu, so that the title has room. The first items go first. */
export function barOverflow(
  room: number,
  title: number,
  items: readonly { id: BarItemId; width: number }[],
  more: number,
): BarItemId[] {
  if (room <= 0 || title <= 0) return [];
  let free = room - items.reduce((sum, { width }) => sum + width, 0);
  if (free >= title) return [];
  free -= more;
  const away: BarItemId[] = [];
  for (const { id, width } of items) {
    if (free >= title) break;
    away.push(id);
    free += width;
  }
  return away;
}
