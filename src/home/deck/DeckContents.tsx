import { router } from 'expo-router';
import { memo, useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import type { StageKind } from '@/core/document/terms';
import { comingCards } from '@/core/home/coming-up';
import { comingUpShows, forNowLive } from '@/core/home/deck';
import { UpdateRow } from '@/src/content/UpdateRow';
import { PlanDeckRow, usePlanDeck } from '@/src/plans/PlanDeckRow';
import { ForNowRow } from '@/src/player/ForNowRow';
import { useForNow } from '@/src/player/use-for-now';
import { openPlace, openReader } from '@/src/state/openers';
import { useView } from '@/src/state/use-view';
import { useI18n } from '@/src/ui/i18n';
import { useLayout } from '@/src/ui/layout';
import { ComingShelf } from './ComingShelf';
import { Section } from './Section';
import { CardSlots } from './slots';
import { TopCards } from './TopCards';

/** All that the deck holds: in one column, or in two of which an empty one leaves its room to the other. */
export const DeckContents = memo(function DeckContents({ onStage }: { onStage: StageKind }) {
  const { wide } = useLayout();
  const { t } = useI18n();
  const column = wide && styles.column;
  const plan = usePlanDeck();
  const forNow = forNowLive(useForNow().now.why) && !plan;
  const quran = plan || forNow;
  const coming = comingUpShows(onStage);
  return (
    <>
      <View style={wide && styles.columns}>
        <TopCards slots={useContext(CardSlots)} style={column} />
        {(quran || coming) && (
          <View style={column}>
            {quran && (
              <View>
                <Section first={wide} label={t('deck.yourQuran')} />
                {plan ? <PlanDeckRow {...plan} /> : <ForNowRow />}
              </View>
            )}
            {coming && <ComingUp first={wide && !quran} />}
          </View>
        )}
      </View>
      <UpdateRow />
    </>
  );
});

const KAHF = { n: '18', ayah: '1', from: 'kahf' } as const;

function ComingUp({ first }: { first: boolean }) {
  const { t } = useI18n();
  const cards = useView(comingCards);
  const kahfActions = [
    { icon: 'book', label: t('home.jumuah.read'), onPress: () => openReader(KAHF) },
    { icon: 'play', label: t('home.jumuah.listen'), onPress: () => openReader({ ...KAHF, play: '1' }) },
  ] as const;
  return (
    <View testID="home.deck.comingUp">
      <Section first={first} label={t('deck.comingUp')} />
      <ComingShelf
        items={cards.map(({ opens, kahf, ...card }) => ({
          ...card,
          actions: kahf ? kahfActions : undefined,
          onPress: () => (opens === '/masjid' ? openPlace(opens) : router.push(opens)),
        }))}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  columns: { flexDirection: 'row', gap: 28 },
  column: { flex: 1, minWidth: 0 },
});
