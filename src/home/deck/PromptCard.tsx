import { Pressable, StyleSheet, View } from 'react-native';
import { Text } from '@/src/platform/text';
import { Chevron } from '@/src/ui/Chevron';
import { Icon, PrayerIcon } from '@/src/ui/icons/Icon';
import { text } from '@/src/ui/text-styles';
import { color, radius } from '@/src/ui/theme';

type Props = { title: string; detail: string; onPress: () => void; icon?: 'masjid' | 'book' | 'pin' };

/** Asks for something that is still missing. */
export function PromptCard({ title, detail, onPress, icon = 'masjid' }: Props) {
  return (
    <Pressable
      role="button"
      aria-label={`${title}. ${detail}`}
      onPress={onPress}
      style={({ pressed }) => [styles.card, pressed && { opacity: 0.8 }]}
    >
      {icon === 'masjid' ? (
        <PrayerIcon name="taraweeh" width={28} color={color.aqua} />
      ) : (
        <Icon name={icon === 'book' ? 'book' : 'mapPin'} size={24} color={color.aqua} />
      )}
      <View style={styles.words}>
        <Text style={text.smallName}>{title}</Text>
        <Text style={text.help}>{detail}</Text>
      </View>
      <Chevron />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingVertical: 13,
    paddingHorizontal: 16,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: color.aqua,
    borderRadius: radius.strip,
  },
  words: { flex: 1, gap: 2 },
});
