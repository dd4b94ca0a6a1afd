import { StyleSheet, type ViewStyle } from 'react-native';

export const PAGE_WIDTH = 640;
export const READING_WIDTH = 760;
const DECK_WIDTH = 1100;

/** What a page keeps free on both sides of its text and cards. */
export const GUTTER = 18;

const centred = (maxWidth: number): ViewStyle => ({ width: '100%', maxWidth, alignSelf: 'center' });

/** Columns that stand in the middle of a wide screen. */
export const { page, reading, deck } = StyleSheet.create({
  page: centred(PAGE_WIDTH),
  reading: centred(READING_WIDTH),
  deck: centred(DECK_WIDTH),
});
