import { StyleSheet, View } from 'react-native';
import { Text } from '@/src/platform/text';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color, tabular } from '@/src/ui/theme';
import { Badge, hifzStrip } from './parts';

type Props = { icon: IconName; name: string; detail: string; gold?: boolean; onPress: () => void };

/** A row that opens another screen. */
export const LinkRow = ({ icon, name, detail, gold = false, onPress }: Props) => (
  <Tap
    aria-label={`${name}. ${detail}`}
    onPress={onPress}
    style={[styles.row, gold && { borderColor: color.goldLine }]}
    pressedStyle={{ opacity: 0.7 }}
  >
    <Badge icon={icon} />
    <View style={styles.words}>
      <Text style={[text.name, tabular]}>{name}</Text>
      <Text style={text.detail}>{detail}</Text>
    </View>
    <Icon name="chevronRight" size={18} color={color.cream3} />
  </Tap>
);

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    ...hifzStrip,
  },
  words: { flex: 1, gap: 2 },
});
