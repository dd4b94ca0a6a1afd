import { StyleSheet, type ViewStyle } from 'react-native';

/** Of everything that is one column … */
export const PAGE_WIDTH = 680;
/** … and of what stands side by side. */
export const WIDE_WIDTH = 1100;

/** What a page keeps free on both sides of its text and cards. */
export const GUTTER = 18;

/** In lower windows what stands over a list or a page draws together. */
export const LOW_HEIGHT = 720;

const centred = (maxWidth: number): ViewStyle => ({ width: '100%', maxWidth, alignSelf: 'center' });

/** Columns that stand in the middle of a wide screen. */
export const { page, deck } = StyleSheet.create({
  /** With the gutters that it holds. */
  page: centred(PAGE_WIDTH + 2 * GUTTER),
  deck: centred(WIDE_WIDTH),
});
