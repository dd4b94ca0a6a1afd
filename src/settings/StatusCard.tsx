import { Pressable, StyleSheet, View } from 'react-native';
import { Text } from '@/src/platform/text';
import { useAdhanStatus } from '@/src/settings/use-adhan-status';
import { IslandClear } from '@/src/ui/IslandClear';
import { color, font, radius } from '@/src/ui/theme';

/** Tells when the adhan can't ring or may come late. Otherwise there is nothing to see. */
export function StatusCard() {
  const { card, allow } = useAdhanStatus();
  if (!card) return null;
  return (
    <IslandClear testID="settings.status.clear">
      <View testID="settings.status" style={styles.card}>
        <View style={styles.words}>
          <Text style={styles.title}>{card.title}</Text>
          <Text style={styles.detail}>{card.detail}</Text>
        </View>
        <Pressable
          role="button"
          aria-label={`${card.label}. ${card.a11y}`}
          hitSlop={6}
          onPress={allow}
          style={({ pressed }) => [styles.button, pressed && { opacity: 0.8 }]}
        >
          <Text style={styles.label}>{card.label}</Text>
        </Pressable>
      </View>
    </IslandClear>
  );
}

const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    marginTop: 20,
    paddingVertical: 14,
    paddingHorizontal: 18,
    borderRadius: radius.strip,
    borderWidth: 1,
    borderColor: color.goldLine,
    backgroundColor: 'rgba(245, 194, 124, 0.10)',
  },
  words: { flex: 1, gap: 2 },
  title: { fontFamily: font.textStrong, fontSize: 18, lineHeight: 23, color: color.cream },
  detail: { fontFamily: font.text, fontSize: 15, lineHeight: 20, color: color.cream2 },
  button: {
    minWidth: 64,
    minHeight: 44,
    paddingHorizontal: 16,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: color.gold,
  },
  label: { fontFamily: font.ui, fontSize: 15, lineHeight: 19, color: color.night },
});
