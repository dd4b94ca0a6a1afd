import { StyleSheet, type TextStyle } from 'react-native';
import { color, font, tabular } from './theme';

const style = (fontFamily: string, fontSize: number, lineHeight: number, tint: string): TextStyle => ({
  fontFamily,
  fontSize,
  lineHeight,
  color: tint,
});

/** The app's text styles. Screens may only change their colour and margins. */
export const text = StyleSheet.create({
  /** The title of a tab. */
  tab: style(font.title, 34, 41, color.cream),
  /** The title in a screen's top bar. */
  bar: style(font.title, 24, 30, color.cream),
  /** The title of a screen. */
  heading: style(font.title, 30, 36, color.cream),
  /** The title of a sheet, or a question on a screen. */
  title: style(font.title, 27, 33, color.cream),
  /** The title of a card, or of a part of a screen. */
  cardTitle: style(font.title, 21, 25, color.cream),
  /** Small capitals above a group of rows or beside a value. */
  label: {
    ...style(font.caps, 12, 16, color.cream3),
    letterSpacing: 1.5,
    textTransform: 'uppercase',
  },
  /** A few words in capitals for the current state. */
  sign: {
    ...style(font.caps, 16, 22, color.cream),
    letterSpacing: 2,
    textTransform: 'uppercase',
  },

  /** The title of a row. */
  name: style(font.textStrong, 18, 23, color.cream),
  /** The title in a small card or a dense list. */
  smallName: style(font.textStrong, 17, 21, color.cream),

  /** The main text of a screen or sheet. */
  lead: style(font.text, 18, 25, color.cream2),
  body: style(font.text, 16, 22, color.cream2),
  /** The second line of a card or row. */
  detail: { ...tabular, ...style(font.text, 15, 20, color.cream2) },
  /** Explains a row, a choice or a field. */
  help: style(font.text, 15, 20, color.cream3),
  /** Sources and notes at the end. */
  fine: style(font.text, 14, 19, color.cream3),

  /** A time or count in a row. */
  figure: { ...tabular, ...style(font.numeral, 18, 23, color.cream) },
  bigFigure: { ...tabular, ...style(font.numeral, 27, 33, color.cream) },

  /** The label of a button. */
  button: style(font.ui, 17, 22, color.cream),
  /** A pressable text. */
  link: style(font.ui, 16, 22, color.aqua),
  /** On chips, segments and small buttons. */
  chip: style(font.ui, 15, 19, color.cream),
});
