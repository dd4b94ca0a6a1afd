import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import type { HomeChip } from '@/core/home/chips';
import { withLetterSpacing } from '@/src/platform/letter-spacing';
import { SoundSign } from '@/src/ui/SoundSign';
import { Tap } from '@/src/ui/Tap';
import { color, font } from '@/src/ui/theme';
import { StageText } from './pieces';

/**
 * The `flexShrink` of what shrinks first. Its neighbours then don't lose the fraction of a pixel that would cut off
 * their last word.
 */
export const SHRINKS_FIRST = 1e6;

type Props = {
  chips: readonly HomeChip[];
  /** A chip without a handler is plain text. */
  handlers: Partial<Record<HomeChip['id'], () => void>>;
  cap: number;
  style?: StyleProp<ViewStyle>;
};

/** The small labels under the place. */
export const HeroChips = ({ chips, handlers, cap, style }: Props) => (
  <View style={[styles.row, style]}>
    {chips.map(({ id, text }) => {
      const [open, testID] = [handlers[id], `home.chip.${id}`];
      const isQuestion = id !== 'day' && id !== 'quiet';
      const words = (
        <>
          {id === 'quiet' && <SoundSign sound="silent" size={15} />}
          <StageText
            numberOfLines={1}
            maxFontSizeMultiplier={cap}
            style={[styles.text, isQuestion && styles.question]}
          >
            {isQuestion ? `${text.toUpperCase()} ›` : text}
          </StageText>
        </>
      );
      const look = [styles.chip, id === 'day' && styles.day, id === 'quiet' && styles.quiet];
      return open ? (
        <Tap
          key={id}
          testID={testID}
          aria-label={text}
          hitSlop={8}
          onPress={open}
          style={look}
          pressedStyle={styles.pressed}
        >
          {words}
        </Tap>
      ) : (
        <View key={id} testID={testID} style={look}>
          {words}
        </View>
      );
    })}
  </View>
);

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'center',
    gap: 8,
    marginTop: 8,
  },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    flexShrink: 1,
    maxWidth: '100%',
    paddingHorizontal: 13,
    paddingVertical: 5,
    borderWidth: 1,
    borderColor: color.glassEdge,
    borderRadius: 99,
    backgroundColor: 'rgba(4, 16, 26, 0.55)',
  },
  day: { borderColor: 'rgba(245, 194, 124, 0.4)', backgroundColor: 'rgba(60, 42, 18, 0.5)' },
  // Shortened first, since the same icon stands beside the prayer's times.
  quiet: { flexShrink: SHRINKS_FIRST, minWidth: 96, borderColor: color.silentRoseEdge },
  pressed: { opacity: 0.7 },
  text: { flexShrink: 1, fontFamily: font.text, fontSize: 14, lineHeight: 17 },
  question: { ...withLetterSpacing(1.4), fontFamily: font.caps, fontSize: 11 },
});
