import { expect, test } from 'vitest';
import { createI18n } from '@/core/text/i18n';
import { sheetCards } from './deck-cards';

test.each([
  [[], [], [], null],
  [['travel', 'night'], ['night', 'travel'], [], null],
  [['travel', 'eid', 'unknown', 'night'], ['eid', 'night'], ['travel'], 'More for today'],
])('of the cards %j the weightiest two are open', (showing, top, folded, more) => {
  expect(sheetCards(showing, createI18n())).toEqual({ top, folded, more });
});
