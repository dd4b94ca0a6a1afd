import type { TextStyle, ViewStyle } from 'react-native';

export const color = {
  /** The ground of every screen, and dark text on light buttons. */
  night: '#061623',
  navy: '#0b2433',
  glass: 'rgba(6, 29, 43, 0.80)',
  /** Denser glass, for panels over busy content. */
  glassQuran: 'rgba(3, 14, 21, 0.96)',
  glassQuranSolid: '#030e15',
  glassEdge: 'rgba(246, 236, 216, 0.22)',
  glassHighlight: 'rgba(255, 255, 255, 0.08)',
  /** Main, secondary and muted text. */
  cream: '#f6ecd8',
  cream2: '#dcd3c1',
  cream3: '#b0a99b',
  gold: '#f5c27c',
  goldLine: '#c9a96e',
  /** The accent: what can be pressed, what is on, what runs. */
  aqua: '#6fe0ef',
  aquaGlow: 'rgba(111, 224, 239, 0.35)',
  /** Gregorian dates beside Hijri ones. */
  gregorian: '#8cb8ee',
  error: '#ef7a64',
  silentRose: '#e8a0a0',
  silentRoseEdge: 'rgba(232, 160, 160, 0.4)',
  /** The compass's north. */
  north: '#ff5f52',
} as const;

/** The keys under which the families are loaded at start. */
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
  /** Arabic outside of the mushaf's pages. */
  arabic: 'ScheherazadeNew_600SemiBold',
} as const;

/** All digits one width, so that a time doesn't shift as it changes. */
export const tabular: TextStyle = { fontVariant: ['lining-nums', 'tabular-nums'] };

/** For text over pictures. */
export const textEdge: TextStyle = {
  textShadowColor: 'rgba(0, 0, 0, 0.5)',
  textShadowOffset: { width: 0, height: 1 },
  textShadowRadius: 1.5,
};

/** Close and dark, for the words of the home's stage: small ones stay readable before a white dome at noon. */
export const stageEdge: TextStyle = {
  textShadowColor: 'rgb(3, 12, 20)',
  textShadowOffset: { width: 0, height: 0 },
  textShadowRadius: 3,
};

/** For the text of the home screen's bars, which have brighter sky behind them. */
export const chromeEdge: TextStyle = {
  textShadowColor: 'rgba(0, 0, 0, 0.7)',
  textShadowOffset: { width: 0, height: 1 },
  textShadowRadius: 3,
};

export const radius = { card: 28, strip: 20 } as const;

export const panel: ViewStyle = {
  backgroundColor: color.glass,
  borderWidth: 1,
  borderColor: color.glassEdge,
  borderRadius: radius.card,
};
