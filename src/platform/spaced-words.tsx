import { StyleSheet, Text, View } from 'react-native';
import { useFontScale } from './font-scale';
import type { SpacedWords as Type } from './spaced-words.types';

/** Extra width, since a text that is slightly too wide for its box loses its last word. */
const OVER = 24;

export const EvenlySpacedWords = (({ words, family, size, color, height, left, width, gap }) => {
  // Views inside a text are enlarged by the phone's text size, also if its letters are not.
  const between = gap / useFontScale();
  return (
    // Android's text itself takes all touches, whatever its `pointerEvents`.
    <View style={[styles.line, { left: left - OVER, width: width + 2 * OVER, height }]}>
      <Text
        numberOfLines={1}
        ellipsizeMode="clip"
        allowFontScaling={false}
        importantForAccessibility="no-hide-descendants"
        style={[styles.words, { height, lineHeight: height, fontFamily: family, fontSize: size, color }]}
      >
        {gap === 0
          ? words.join('')
          : words.flatMap((word, at) =>
              at ? [<View key={word} style={{ width: between, height: 1 }} />, word] : word,
            )}
      </Text>
    </View>
  );
}) satisfies Type;

const styles = StyleSheet.create({
  line: { position: 'absolute', pointerEvents: 'none' },
  words: { textAlign: 'center', writingDirection: 'rtl' },
});
