import { Pressable, StyleSheet, View } from 'react-native';
import { FitText } from '@/src/platform/fit-text';
import { Text } from '@/src/platform/text';
import { Chevron } from './Chevron';
import { Glass } from './Glass';
import { Icon, MicIcon, PrayerIcon, type PrayerIconName, TabIcon, type TabIconName } from './icons/Icon';
import { text } from './text-styles';
import { color, tabular } from './theme';

type Action = { icon: 'book' | 'mic' | 'play'; label: string; onPress: () => void };

type Props = {
  icon: { prayer: PrayerIconName } | { tab: TabIconName };
  title: string;
  detail?: string;
  onPress?: () => void;
  actions?: readonly Action[];
  gold?: boolean;
};

/** A card with one row: an icon, texts, and a chevron or round buttons. */
export function RowCard({ icon, title, detail, onPress, actions, gold = false }: Props) {
  const tint = gold ? color.gold : color.aqua;
  const card = (
    <Glass strip style={styles.card}>
      <View style={styles.icon}>
        {'prayer' in icon ? (
          <PrayerIcon name={icon.prayer} width={30} color={tint} />
        ) : (
          <TabIcon name={icon.tab} size={24} color={tint} />
        )}
      </View>
      <View style={styles.words}>
        <FitText least={0.7} style={[text.cardTitle, tabular, gold && { color: color.gold }]}>
          {title}
        </FitText>
        {detail && (
          <Text numberOfLines={2} style={text.detail}>
            {detail}
          </Text>
        )}
      </View>
      {actions?.map((action) => (
        <RoundButton key={action.label} {...action} />
      ))}
      {onPress && !actions && <Chevron />}
    </Glass>
  );
  if (!onPress) return card;
  return (
    <Pressable
      role={actions ? undefined : 'button'}
      aria-label={detail ? `${title}. ${detail}` : title}
      onPress={onPress}
      style={({ pressed }) => pressed && { opacity: 0.85 }}
    >
      {card}
    </Pressable>
  );
}

const RoundButton = ({ icon, label, onPress }: Action) => (
  <Pressable
    role="button"
    aria-label={label}
    hitSlop={4}
    onPress={onPress}
    style={({ pressed }) => [styles.action, pressed && { opacity: 0.7 }]}
  >
    {icon === 'book' && <TabIcon name="quran" size={19} color={color.aqua} />}
    {icon === 'mic' && <MicIcon size={18} color={color.aqua} />}
    {icon === 'play' && <Icon name="play" size={15} color={color.aqua} />}
  </Pressable>
);

const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center', gap: 14, paddingVertical: 14, paddingHorizontal: 18 },
  icon: { width: 30, alignItems: 'center' },
  words: { flex: 1, gap: 2 },
  action: {
    width: 42,
    height: 42,
    borderRadius: 21,
    borderWidth: 1,
    borderColor: color.aqua,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
