import { Pressable, StyleSheet, View, type ViewStyle } from 'react-native';
import { Text } from '@/src/platform/text';
import { ink } from '@/src/quran/inks';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

// What the reader's sheets have in common.

export const Label = ({ children }: { children: string }) => (
  <Text role="heading" style={[text.label, styles.label]}>
    {children}
  </Text>
);

type RowProps = { icon: IconName; title: string; detail?: string; end?: string; onPress: () => void };

export const PlaceRow = ({ icon, title, detail, end, onPress }: RowProps) => (
  <Pressable role="button" onPress={onPress} style={({ pressed }) => [styles.row, pressed && styles.pressed]}>
    <View style={styles.badge}>
      <Icon name={icon} size={19} color={color.aqua} />
    </View>
    <View style={styles.words}>
      <Text style={text.smallName}>{title}</Text>
      {detail ? <Text style={text.help}>{detail}</Text> : null}
    </View>
    {end ? <Text style={[text.label, { color: color.aqua }]}>{end}</Text> : null}
  </Pressable>
);

type PillProps = {
  label: string;
  value?: string;
  /** For screen readers, if they should say more than the label. */
  said?: string;
  on?: boolean;
  style?: ViewStyle;
  onPress: () => void;
};

export const PlacePill = ({ label, value, said, on, style, onPress }: PillProps) => (
  <Pressable
    role="button"
    aria-label={said ?? [label, value].filter(Boolean).join(' ')}
    onPress={onPress}
    style={({ pressed }) => [styles.pill, style, on && styles.chosen, pressed && styles.pressed]}
  >
    <Text style={[text.chip, on && { color: color.gold }]}>{label}</Text>
    {value ? <Text style={[text.chip, { color: color.cream3 }]}>{value}</Text> : null}
  </Pressable>
);

export const pills = { flexDirection: 'row', flexWrap: 'wrap', gap: 8 } as const;

const styles = StyleSheet.create({
  label: { marginTop: 24, marginBottom: 10 },
  row: {
    minHeight: 58,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingVertical: 8,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: ink.rule,
  },
  pressed: { opacity: 0.7 },
  badge: {
    width: 38,
    height: 38,
    borderRadius: 19,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(111, 224, 239, 0.1)',
  },
  words: { flex: 1, minWidth: 0 },
  pill: {
    minHeight: 44,
    minWidth: 46,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    paddingHorizontal: 14,
    borderRadius: 22,
    borderWidth: 1,
    borderColor: color.glassEdge,
  },
  chosen: { borderColor: color.gold, backgroundColor: 'rgba(245, 194, 124, 0.1)' },
});
