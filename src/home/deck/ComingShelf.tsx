import { ScrollView, StyleSheet, View } from 'react-native';
import { Text } from '@/src/platform/text';
import { type IconName, PrayerIcon, type PrayerIconName } from '@/src/ui/icons/Icon';
import { useSides } from '@/src/ui/layout';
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

/** The cards of "Coming up": in a row that scrolls, or all in sight where there is room. */
export function ComingShelf({ items, wraps }: { items: readonly ComingItem[]; wraps: boolean }) {
  const cards = items.map(({ icon, title, detail, gold, onPress, actions }) => (
    <PressCard
      key={`${title} ${detail}`}
      label={`${title}. ${detail}`}
      onPress={onPress}
      style={[styles.card, wraps && styles.wrapped, gold && styles.gold]}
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
      <Text style={[text.smallName, styles.title]}>{title}</Text>
      <Text numberOfLines={3} style={[text.fine, styles.detail]}>
        {detail}
      </Text>
    </PressCard>
  ));
  const { left, right } = useSides().column;
  if (wraps) return <View style={styles.cards}>{cards}</View>;
  // The cards run to the screen's edges, also where the deck's other contents keep clear of a bar there.
  const [start, end] = [DECK_PAD + left, DECK_PAD + right];
  return (
    <ScrollView
      horizontal
      nestedScrollEnabled
      showsHorizontalScrollIndicator={false}
      style={[styles.shelf, { marginLeft: -start, marginRight: -end }]}
      contentContainerStyle={[styles.content, { paddingLeft: start, paddingRight: end }]}
    >
      {cards}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  shelf: { flexGrow: 0 },
  content: { gap: 12 },
  card: {
    width: 190,
    minHeight: 142,
    padding: 16,
    borderWidth: 1,
    borderRadius: radius.strip,
    borderColor: color.glassEdge,
    backgroundColor: 'rgba(3, 14, 21, 0.6)',
  },
  cards: { flexDirection: 'row', flexWrap: 'wrap', gap: 12 },
  wrapped: { width: 'auto', flexGrow: 1, flexBasis: '40%' },
  gold: { borderColor: 'rgba(245, 194, 124, 0.55)', backgroundColor: 'rgba(58, 40, 18, 0.7)' },
  actions: { position: 'absolute', top: 12, right: 12, flexDirection: 'row', gap: 8 },
  title: { marginTop: 12 },
  detail: { ...tabular, marginTop: 3, color: color.cream2 },
});
