import { type ComponentProps, memo, useCallback, useState } from 'react';
import { StyleSheet, type TextLayoutEventData, View } from 'react-native';
import { fittedLineBox, lineRulesShow, lineWordsKey } from '@/core/home/hero-fit';
import type { TextPart } from '@/core/text/i18n';
import { FitText } from '@/src/platform/fit-text';
import { useFontScale } from '@/src/platform/font-scale';
import { LineText } from '@/src/platform/line-text';
import { Text } from '@/src/platform/text';
import { useTextScale } from '@/src/ui/display';
import { color, font, stageEdge, tabular } from '@/src/ui/theme';
import { Crossfade } from './Crossfade';
import { useHomeView } from './use-home-view';
import type { StageModel } from './use-stage';

type Props = {
  model: StageModel;
  width: number;
  tablet: boolean;
  /** One line of fixed height. */
  compact: boolean;
  cap: number;
};

/** Counts down to what comes next, between two lines if there is room for them. */
export function Countdown(props: Props) {
  const words = useHomeView(props.model, ({ hero }) => withoutTime(hero.line));
  return <Crossfade value={words}>{() => <CountdownLine {...props} />}</Crossfade>;
}

const withoutTime = (parts: readonly TextPart[]) =>
  parts.map(({ text }) => (/\d/.test(text) ? '' : text)).join('');

function CountdownLine({ model, width, tablet, compact, cap }: Props) {
  const fontScale = useFontScale();
  const textScale = useTextScale();
  const textSize = textScale(100) / 100;
  const words = useHomeView(model, ({ hero }) => lineWordsKey(hero.line));
  // A new minute keeps the layout. Other words or another width try again whether the lines at the sides fit.
  const key = [width, fontScale, textSize, words].join('|');
  const [wrappedKey, setWrappedKey] = useState('');
  const checkWrap = useCallback(
    ({ nativeEvent: { lines } }: { nativeEvent: TextLayoutEventData }) => {
      if (lines.length > 1) setWrappedKey(key);
    },
    [key],
  );
  const rule = lineRulesShow({ fontScale, textSize, wrapped: wrappedKey === key }) && RULE;
  const lineHeight = textScale(26);
  const size = { fontSize: textScale(tablet ? 23 : 19), lineHeight: tablet ? textScale(31) : lineHeight };
  return (
    <View testID="home.hero.line" style={styles.row}>
      {rule}
      {compact ? (
        <View style={[styles.words, { height: fittedLineBox(lineHeight, Math.min(fontScale, cap)) }]}>
          <FittedWords model={model} scaleCap={cap} style={[styles.text, size]} />
        </View>
      ) : (
        <LineText
          maxFontSizeMultiplier={cap}
          onTextLayout={checkWrap}
          style={[styles.words, styles.text, size]}
        >
          <CountdownWords model={model} />
        </LineText>
      )}
      {rule}
    </View>
  );
}

/** A component of its own, so that a new minute re-renders one word only. */
const CountdownWords = ({ model }: { model: StageModel }) =>
  useHomeView(model, ({ hero }) => hero.line).map((part, at) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: pieces of one text have no other name than their place
    <Word key={at} {...part} />
  ));

/** Re-renders with each new word, which may need another font size. */
function FittedWords({
  model,
  ...text
}: { model: StageModel } & Omit<ComponentProps<typeof FitText>, 'children'>) {
  useHomeView(model, ({ hero }) => hero.line);
  return (
    <FitText {...text}>
      <CountdownWords model={model} />
    </FitText>
  );
}

const Word = memo(({ text, value }: TextPart) => <Text style={value && styles.value}>{text}</Text>);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 12, maxWidth: '100%' },
  rule: { width: 26, height: 1, backgroundColor: color.goldLine, opacity: 0.8 },
  words: { flexShrink: 1 },
  text: { ...stageEdge, ...tabular, fontFamily: font.text, color: color.cream, textAlign: 'center' },
  value: { color: color.gold },
});

const RULE = <View style={styles.rule} />;
