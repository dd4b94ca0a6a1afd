import { Pressable, StyleSheet } from 'react-native';
import type { ListedCity } from '@/core/places/cities';
import { Text } from '@/src/platform/text';
import { useI18n } from '@/src/ui/i18n';
import { color, font } from '@/src/ui/theme';

export function CityRow({ city, onPress }: { city: ListedCity; onPress: () => void }) {
  const i18n = useI18n();
  const { name, region, country } = city;
  const around = region ? i18n.t('city.region', { region, country }) : country;
  return (
    <Pressable
      role="button"
      aria-label={`${name}, ${around}`}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <Text style={styles.name}>{name}</Text>
      <Text style={styles.around}>{around}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 60,
    justifyContent: 'center',
    paddingVertical: 10,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: color.glassEdge,
  },
  pressed: { backgroundColor: color.glassHighlight },
  name: { fontFamily: font.textStrong, fontSize: 19, lineHeight: 24, color: color.cream },
  around: { fontFamily: font.text, fontSize: 15, lineHeight: 20, color: color.cream3 },
});
