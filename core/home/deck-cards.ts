import type { I18n } from '@/core/text/i18n';

/** The cards on top of the home's deck, the most important one first. A new card takes its place here. */
export const SHEET_CARD_ORDER = [
  'eid',
  'iftarLine',
  'night',
  'invitation',
  'tasbih',
  'shawwal',
  'fasts',
  'noIqamah',
  'travel',
] as const;
export type SheetCard = (typeof SHEET_CARD_ORDER)[number];

/** How many cards are open. The others are folded behind a row that says `more`. */
export const SHEET_TOP_MAX = 2;
export type SheetCardsView = { top: SheetCard[]; folded: SheetCard[]; more: string | null };

export function sheetCards(showing: readonly string[], { t }: I18n): SheetCardsView {
  const ordered = SHEET_CARD_ORDER.filter((card) => showing.includes(card));
  const folded = ordered.slice(SHEET_TOP_MAX);
  return {
    top: ordered.slice(0, SHEET_TOP_MAX),
    folded,
    more: folded.length > 0 ? t('home.sheet.more') : null,
  };
}
