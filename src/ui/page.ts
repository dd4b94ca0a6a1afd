import { StyleSheet } from 'react-native';

/** The greatest width of a single column. */
export const PAGE_WIDTH = 680;
/** The greatest width of two columns. */
export const WIDE_WIDTH = 1100;

/** The margin of a page at both sides. */
export const GUTTER = 18;

/** In lower windows the headers of lists and pages are more compact. */
export const COMPACT_HEIGHT = 720;

/** A column with its gutters, centred on a wide screen. */
export const { page } = StyleSheet.create({
  page: { width: '100%', maxWidth: PAGE_WIDTH + 2 * GUTTER, alignSelf: 'center' },
});
