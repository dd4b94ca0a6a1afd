import { type ComponentRef, memo, useMemo, useRef, useState } from 'react';
import {
  type NativeSyntheticEvent,
  Pressable,
  Text,
  type TextLayoutEventData,
  type TextStyle,
  type View,
} from 'react-native';
import { isWord } from '@/core/quran/words';
import type { VerticalSpan } from '@/core/reader/verse-list';
import type { VerseWord } from '@/core/reader/verse-words';
import { LineText } from '@/src/platform/line-text';
import { PressText } from '@/src/platform/press-text';
import { ARABIC_TEXT } from '@/src/quran/arabic-props';
import { TAJWEED_COLORS } from '@/src/quran/inks';
import { color } from '@/src/ui/theme';
import { useHighlightedLine } from './use-highlighted-line';

/** A sign before or after the words. A press shows what it means. */
export type Sign = { text: string; style: TextStyle; onPress?: () => void };

export type FlowProps = {
  words: readonly VerseWord[];
  /** The number of the playing word in recitations, or 0. */
  word: number;
  style: TextStyle;
  lead: readonly Sign[];
  tail: readonly Sign[];
  onPress: () => void;
  onLongPress: () => void;
  /** Called with the screen position of the line with the playing word. */
  onLit?: (span: VerticalSpan) => void;
};

/** The words of one ayah as a flowing text. */
export const ArabicFlow = memo(
  ({ words, word, style, lead, tail, onPress, onLongPress, onLit }: FlowProps) => {
    const lit = word > 0 ? words.findIndex(({ cue }) => cue === word) : -1;
    // If this script counts the words of the ayah differently, the whole ayah is highlighted.
    const isAllLit = word > 0 && words.every(({ cue }) => cue === 0);
    const box = useRef<ComponentRef<typeof View>>(null);
    const [lines, setLines] = useState<readonly string[]>([]);
    const onLines = useMemo(
      () =>
        onLit &&
        ((event: NativeSyntheticEvent<TextLayoutEventData>) =>
          setLines(event.nativeEvent.lines.map(({ text }) => text))),
      [onLit],
    );
    const before = () => [...lead, ...words.slice(0, lit)].flatMap(({ text }) => piecesOf(text)).length;
    const line = lit < 0 ? -1 : lineOf(lines, before());
    useHighlightedLine(box, line, lines.length, onLit);

    const pieces = useMemo(() => runsOf(words, lit), [words, lit]);
    return (
      <Pressable ref={box} onPress={onPress} onLongPress={onLongPress}>
        <LineText style={isAllLit ? [style, LIT] : style} onTextLayout={onLines} {...ARABIC_TEXT}>
          {lead.map(sign)}
          {pieces}
          {tail.map(sign)}
        </LineText>
      </Pressable>
    );
  },
);

const sign = ({ text, style, onPress }: Sign) =>
  onPress ? (
    <PressText key={text} style={style} onPress={onPress}>
      {text}
    </PressText>
  ) : (
    <Text key={text} style={style}>
      {text}
    </Text>
  );

/** Draws the words. Only coloured and highlighted ones get an element: there are thousands of words. */
export function runsOf(words: readonly VerseWord[], lit: number) {
  const coloured = words.some(({ runs }) => runs);
  // A number or a sign never begins a line.
  const space = (at: number) => (at === 0 ? '' : isWord(words[at].text) ? ' ' : '\u00a0');
  if (!coloured) {
    const part = (from: number, to?: number) =>
      words
        .slice(from, to)
        .map(({ text }, at) => space(from + at) + text)
        .join('');
    if (lit < 0) return part(0);
    return [
      part(0, lit) + space(lit),
      <Text key="lit" style={LIT}>
        {words[lit].text}
      </Text>,
      part(lit + 1),
    ];
  }
  return words.flatMap(({ text, runs = [] }, at) => [
    space(at),
    at === lit ? (
      <Text key="lit" style={LIT}>
        {text}
      </Text>
    ) : (
      runs.map((run, piece) =>
        run.group ? (
          // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of a word never change their order
          <Text key={`${at}.${piece}`} style={{ color: TAJWEED_COLORS[run.group] }}>
            {run.text}
          </Text>
        ) : (
          run.text
        ),
      )
    ),
  ]);
}

const LIT = { color: color.aqua };

/** A no-break space may separate signs from their word. */
const piecesOf = (text: string) => text.trim().split(/[ \u00a0]+/);

/** The line of a piece of the text, found by counting pieces. */
function lineOf(lines: readonly string[], piece: number): number {
  let seen = 0;
  return lines.findIndex((text) => {
    seen += piecesOf(text).length;
    return seen > piece;
  });
}
