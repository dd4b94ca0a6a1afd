import { Pressable, StyleSheet } from 'react-native';
import type { ListedCity } from '@/core/places/cities';
import { Text } from '@/src/platform/text';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

/** A city to choose in the place picker. */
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
      <Text style={text.smallName}>{name}</Text>
      <Text style={text.help}>{around}</Text>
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
});
