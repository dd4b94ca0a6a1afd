import { Pressable, StyleSheet, View } from 'react-native';
import { Text } from '@/src/platform/text';
import { Icon, PrayerIcon } from '@/src/ui/icons/Icon';
import { color, font, radius } from '@/src/ui/theme';

type Props = { title: string; detail: string; onPress: () => void; icon?: 'masjid' | 'book' | 'pin' };

/** Asks for something that is still missing. */
export const PromptCard = ({ title, detail, onPress, icon = 'masjid' }: Props) => (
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
      <Text style={styles.title}>{title}</Text>
      <Text style={styles.detail}>{detail}</Text>
    </View>
    <Text style={styles.chevron}>›</Text>
  </Pressable>
);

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
  title: { fontFamily: font.textStrong, fontSize: 17, lineHeight: 21, color: color.cream },
  detail: { fontFamily: font.text, fontSize: 15, lineHeight: 19, color: color.cream3 },
  chevron: { fontFamily: font.ui, fontSize: 24, lineHeight: 26, color: color.cream3 },
});
