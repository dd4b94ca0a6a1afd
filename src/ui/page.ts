import { StyleSheet, type ViewStyle } from 'react-native';

/** The greatest width of a single column. */
export const PAGE_WIDTH = 680;
/** The greatest width of two columns. */
export const WIDE_WIDTH = 1100;

/** The margin of a page at both sides. */
export const GUTTER = 18;

/** In lower windows the headers of lists and pages are more compact. */
export const COMPACT_HEIGHT = 720;

const centred = (maxWidth: number): ViewStyle => ({ width: '100%', maxWidth, alignSelf: 'center' });

/** Columns that are centred on a wide screen. */
export const { page, deck } = StyleSheet.create({
  /** Includes the gutters. */
  page: centred(PAGE_WIDTH + 2 * GUTTER),
  deck: centred(WIDE_WIDTH),
});
