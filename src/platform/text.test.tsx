// @vitest-environment jsdom
import { render } from '@testing-library/react';
import type { TextProps, ViewProps } from 'react-native';
import { expect, test, vi } from 'vitest';

const FONT_SCALE = 2;
const drawn = vi.hoisted(() => ({ letters: 0, line: 0, gaps: [] as number[] }));

vi.mock('./font-scale', () => ({ useFontScale: () => FONT_SCALE }));
// Enlarges texts as Android does, which takes small ones a little further than it says.
vi.mock('react-native', async (original) => {
  const { StyleSheet, ...others } = await original<typeof import('react-native')>();
  return {
    ...others,
    StyleSheet,
    Text: ({ style, allowFontScaling, maxFontSizeMultiplier, children }: TextProps) => {
      const { fontSize = 14, lineHeight = 0 } = StyleSheet.flatten(style);
      const scale = allowFontScaling === false ? 1 : 1.05 * FONT_SCALE;
      drawn.letters = fontSize * Math.min(scale, maxFontSizeMultiplier ?? scale);
      drawn.line = lineHeight * scale;
      return children;
    },
    View: ({ style, children }: ViewProps) => {
      if (children) return children;
      drawn.gaps.push(Number(StyleSheet.flatten(style).width) * FONT_SCALE);
      return null;
    },
  };
});

test('the words of a printed line stay in their places when the phone’s text is enlarged', async () => {
  const { EvenlySpacedWords } = await vi.importActual<typeof import('./spaced-words')>('./spaced-words.tsx');
  const line = { family: 'page', size: 20, color: 'white', height: 40, left: 0, width: 66 };
  render(<EvenlySpacedWords words={['a', 'b', 'c']} gap={3} {...line} />);
  expect(drawn.gaps).toEqual([3, 3]);
});

test('the lines of a text grow no further than its letters', async () => {
  const { Text } = await vi.importActual<typeof import('./text')>('./text.tsx');
  render(
    <Text maxFontSizeMultiplier={1.5} style={{ fontSize: 10, lineHeight: 20 }}>
      Fajr
    </Text>,
  );
  expect(drawn).toMatchObject({ letters: 15, line: 30 });
});

test('letters keep to a limit that is the phone’s text size', async () => {
  const { Text } = await vi.importActual<typeof import('./text')>('./text.tsx');
  render(
    <Text maxFontSizeMultiplier={FONT_SCALE} style={{ fontSize: 10 }}>
      Fajr
    </Text>,
  );
  expect(drawn.letters).toBe(10 * FONT_SCALE);
});
