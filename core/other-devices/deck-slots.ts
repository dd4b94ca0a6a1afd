import { SHEET_CARD_ORDER } from '@/core/home/deck-cards';

/** Whether each slot is for a card that exists, and no card has two. */
export const validSlots = (slots: readonly { id: string }[]): boolean =>
  slots.every(
    ({ id }, at) =>
      SHEET_CARD_ORDER.some((card) => card === id) && slots.findIndex((slot) => slot.id === id) === at,
  );
