import { Pressable, StyleSheet, View } from 'react-native';
import { Text } from '@/src/platform/text';
import { IslandClear } from '@/src/ui/IslandClear';
import { text } from '@/src/ui/text-styles';
import { color, radius, restOfLine } from '@/src/ui/theme';
import { useAdhanStatus } from './use-adhan-status';

/** Warns if the adhan can't ring or may come late, else renders nothing. */
export function StatusCard() {
  const { card, allow } = useAdhanStatus();
  if (!card) return null;
  return (
    <IslandClear testID="settings.status.clear">
      <View testID="settings.status" style={styles.card}>
        <View style={styles.words}>
          <Text style={text.smallName}>{card.title}</Text>
          <Text style={text.detail}>{card.detail}</Text>
        </View>
        <Pressable
          role="button"
          aria-label={`${card.label}. ${card.a11y}`}
          hitSlop={6}
          onPress={allow}
          style={({ pressed }) => [styles.button, pressed && { opacity: 0.8 }]}
        >
          <Text style={[text.chip, { color: color.night }]}>{card.label}</Text>
        </Pressable>
      </View>
    </IslandClear>
  );
}

const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: 12,
    marginTop: 20,
    paddingVertical: 14,
    paddingHorizontal: 18,
    borderRadius: radius.strip,
    borderWidth: 1,
    borderColor: color.goldLine,
    backgroundColor: 'rgba(245, 194, 124, 0.10)',
  },
  /** In a narrow card the button wraps below these words. */
  words: { ...restOfLine, flexBasis: 170, gap: 2 },
  button: {
    minWidth: 64,
    minHeight: 44,
    paddingHorizontal: 16,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: color.gold,
  },
});
