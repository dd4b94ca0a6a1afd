import { StyleSheet, View } from 'react-native';
import type { CountAction, CountDots, CountYesterday } from '@/core/companion/counting';
import type { CivilDate } from '@/core/prayer/civil-date';
import { actionButton, INK, type Tone } from '@/src/companion/parts';
import { Text } from '@/src/platform/text';
import { TextLink } from '@/src/ui/controls/TextLink';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

type CountProps = {
  /** Of today's fast. Null if there is nothing to count. */
  action: CountAction | null;
  yesterday: CountYesterday | null;
  tone: Tone;
  onCount: () => void;
  onUndo: () => void;
  onYesterday: (day: CivilDate) => void;
};

/** Counts today's fast, and takes it back as long as the day lasts. Below it yesterday's, for users who forgot it. */
export function Count({ action, yesterday, tone, onCount, onUndo, onYesterday }: CountProps) {
  const { t } = useI18n();
  if (!action && !yesterday) return null;
  return (
    <View>
      {action?.done && (
        <View testID="companion.counted" style={styles.counted}>
          <Icon name="check" size={18} color={INK[tone]} />
          <Text style={[text.chip, styles.thanks]}>{action.label}</Text>
          <TextLink label={t('undo.action')} onPress={onUndo} />
        </View>
      )}
      {action && !action.done && (
        <Tap
          aria-label={action.label}
          onPress={onCount}
          testID="companion.count"
          style={[actionButton, styles.count, { borderColor: INK[tone] }]}
          pressedStyle={styles.pressed}
        >
          <Text style={[text.chip, { color: INK[tone] }]}>{action.label}</Text>
        </Tap>
      )}
      {yesterday && <TextLink label={yesterday.label} onPress={() => onYesterday(yesterday.day)} />}
    </View>
  );
}

/** As many dots as there are days, the counted ones filled. */
export const Dots = ({ dots: { total, filled }, tone }: { dots: CountDots; tone: Tone }) => (
  <View aria-hidden style={styles.dots}>
    {Array.from({ length: total }, (_, index) => (
      <View
        // biome-ignore lint/suspicious/noArrayIndexKey: a dot is its place
        key={index}
        style={[styles.dot, { borderColor: INK[tone] }, index < filled && { backgroundColor: INK[tone] }]}
      />
    ))}
  </View>
);

const styles = StyleSheet.create({
  pressed: { opacity: 0.7 },
  count: { flexGrow: 0, flexShrink: 0, marginTop: 4 },
  counted: {
    minHeight: 44,
    marginTop: 4,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
  },
  thanks: { flexShrink: 1, color: color.cream2 },

  dots: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginVertical: 2 },
  dot: { width: 12, height: 12, borderRadius: 6, borderWidth: 1.5 },
});
