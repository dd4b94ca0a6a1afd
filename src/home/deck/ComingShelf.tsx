import { ScrollView, StyleSheet, View } from 'react-native';
import { Text } from '@/src/platform/text';
import { type IconName, PrayerIcon, type PrayerIconName } from '@/src/ui/icons/Icon';
import { text } from '@/src/ui/text-styles';
import { color, radius, tabular } from '@/src/ui/theme';
import { DECK_PAD } from './Deck';
import { PressCard } from './PressCard';
import { RoundButton } from './RoundButton';

type ComingItem = {
  icon: PrayerIconName;
  title: string;
  detail: string;
  gold: boolean;
  onPress: () => void;
  actions?: readonly { icon: IconName; label: string; onPress: () => void }[];
};

/** What is coming, side by side; it reaches to the deck's edges. */
export function ComingShelf({ items }: { items: readonly ComingItem[] }) {
  return (
    <ScrollView
      horizontal
      nestedScrollEnabled
      showsHorizontalScrollIndicator={false}
      style={styles.shelf}
      contentContainerStyle={styles.content}
    >
      {items.map(({ icon, title, detail, gold, onPress, actions }) => (
        <PressCard
          key={`${title} ${detail}`}
          label={`${title}. ${detail}`}
          onPress={onPress}
          style={[styles.card, gold && styles.gold]}
          actions={
            actions && (
              <View style={styles.actions}>
                {actions.map((action) => (
                  <RoundButton key={action.label} size={34} {...action} />
                ))}
              </View>
            )
          }
        >
          <PrayerIcon name={icon} width={30} color={color.gold} />
          <Text numberOfLines={3} style={[text.smallName, styles.title]}>
            {title}
          </Text>
          <Text numberOfLines={3} style={[text.fine, styles.detail]}>
            {detail}
          </Text>
        </PressCard>
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  shelf: { marginHorizontal: -DECK_PAD, flexGrow: 0 },
  content: { paddingHorizontal: DECK_PAD, gap: 12 },
  card: {
    width: 190,
    minHeight: 142,
    padding: 16,
    borderWidth: 1,
    borderRadius: radius.strip,
    borderColor: color.glassEdge,
    backgroundColor: 'rgba(3, 14, 21, 0.6)',
  },
  gold: { borderColor: 'rgba(245, 194, 124, 0.55)', backgroundColor: 'rgba(58, 40, 18, 0.7)' },
  actions: { position: 'absolute', top: 12, right: 12, flexDirection: 'row', gap: 8 },
  title: { marginTop: 12 },
  detail: { ...tabular, marginTop: 3, color: color.cream2 },
});
