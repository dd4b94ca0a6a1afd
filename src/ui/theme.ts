import type { TextStyle, ViewStyle } from 'react-native';

export const color = {
  /** The background of every screen, and dark text on light buttons. */
  night: '#061623',
  navy: '#0b2433',
  glass: 'rgba(6, 29, 43, 0.80)',
  /** Denser glass, for panels over busy content. */
  glassQuran: 'rgba(3, 14, 21, 0.96)',
  glassQuranSolid: '#030e15',
  glassEdge: 'rgba(246, 236, 216, 0.22)',
  glassHighlight: 'rgba(255, 255, 255, 0.08)',
  /** Between the rows of a list. In hex, which a phone reads faster for hundreds of rows. */
  hairline: '#f6ecd814',
  /** Main, secondary and muted text. */
  cream: '#f6ecd8',
  cream2: '#dcd3c1',
  cream3: '#b0a99b',
  gold: '#f5c27c',
  goldLine: '#c9a96e',
  /** The accent, for what is pressable, on, or running. */
  aqua: '#6fe0ef',
  aquaGlow: 'rgba(111, 224, 239, 0.35)',
  /** Gregorian dates beside Hijri ones. */
  gregorian: '#8cb8ee',
  error: '#ef7a64',
  silentRose: '#e8a0a0',
  silentRoseEdge: 'rgba(232, 160, 160, 0.4)',
  /** North on the compass. */
  north: '#ff5f52',
} as const;

/** The names under which the fonts are loaded. */
export const font = {
  /** Spaced capital labels and headings. */
  caps: 'Cinzel_500Medium',
  /** Times, counts and other figures. */
  numeral: 'EBGaramond_600SemiBold',
  text: 'EBGaramond_500Medium',
  textStrong: 'EBGaramond_600SemiBold',
  /** Titles of screens and cards. */
  title: 'CormorantGaramond_600SemiBold',
  /** The wordmark beside the app's mark. */
  word: 'Jost_400Regular',
  /** Controls, tab labels, buttons. */
  ui: 'Jost_400Regular',
  /** Arabic text outside of the mushaf's pages. */
  arabic: 'ScheherazadeNew_600SemiBold',
} as const;

/** Gives all digits the same width, so that a changing time doesn't move. */
export const tabular: TextStyle = { fontVariant: ['lining-nums', 'tabular-nums'] };

/** For text over pictures. */
export const textEdge: TextStyle = {
  textShadowColor: 'rgba(0, 0, 0, 0.5)',
  textShadowOffset: { width: 0, height: 1 },
  textShadowRadius: 1.5,
};

/** A tight dark shadow for text on the home stage: keeps small text readable in front of a white dome. */
export const stageEdge: TextStyle = {
  textShadowColor: 'rgb(3, 12, 20)',
  textShadowOffset: { width: 0, height: 0 },
  textShadowRadius: 3,
};

/** For text in the home screen's bars, which have brighter sky behind them. */
export const chromeEdge: TextStyle = {
  textShadowColor: 'rgba(0, 0, 0, 0.7)',
  textShadowOffset: { width: 0, height: 1 },
  textShadowRadius: 3,
};

export const radius = { card: 28, strip: 20 } as const;

/**
 * For the words of a row that wraps: what has no room beside them goes below. Not with `flexShrink`, since a phone then
 * keeps all on one line and breaks the words instead.
 */
export const restOfLine: ViewStyle = { flexGrow: 1, maxWidth: '100%' };

export const panel: ViewStyle = {
  backgroundColor: color.glass,
  borderWidth: 1,
  borderColor: color.glassEdge,
  borderRadius: radius.card,
};
