import { createContext, Fragment, type ReactNode, useContext, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { type SheetCard, sheetCards } from '@/core/home/deck-cards';
import { Text } from '@/src/platform/text';
import { Chevron } from '@/src/ui/Chevron';
import { useI18n } from '@/src/ui/i18n';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';

/**
 * A card that an area may put on top of the deck. The hook runs at every render, may have state, and returns null for
 * no card.
 */
type CardSlot = { id: SheetCard; useCard: () => ReactNode };

/** The cards of all areas. The list must stay the same while the app runs, since its hooks are called in a loop. */
export const CardSlots = createContext<readonly CardSlot[]>([]);

/** What matters most today: two cards, and the others behind a row that unfolds them. */
export function TopCards() {
  const cards = useCards();
  const [all, setAll] = useState(false);
  const { top, folded, more } = sheetCards([...cards.keys()], useI18n());
  if (top.length === 0) return null;
  return (
    <View testID="home.sheet.top" style={styles.cards}>
      {[...top, ...(all ? folded : [])].map((id) => (
        <Fragment key={id}>{cards.get(id)}</Fragment>
      ))}
      {more && !all && (
        <Tap aria-label={more} onPress={() => setAll(true)} style={styles.more} pressedStyle={styles.pressed}>
          <Text style={text.body}>{more}</Text>
          <Chevron />
        </Tap>
      )}
    </View>
  );
}

/** Returns the cards that have something to show. Of two with the same id the first one counts. */
function useCards(): Map<SheetCard, ReactNode> {
  const slots = useContext(CardSlots);
  const cards = new Map<SheetCard, ReactNode>();
  for (const { id, useCard } of slots) {
    // biome-ignore lint/correctness/useHookAtTopLevel: the slots and their order never change
    const card = useCard();
    if (card && !cards.has(id)) cards.set(id, card);
  }
  return cards;
}

const styles = StyleSheet.create({
  cards: { marginTop: 28, gap: 20 },
  more: { minHeight: 44, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8 },
  pressed: { opacity: 0.7 },
});
