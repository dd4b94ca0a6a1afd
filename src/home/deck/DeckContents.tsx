import { router } from 'expo-router';
import { memo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { isFastPaused } from '@/core/companion/fast-records';
import type { StageKind } from '@/core/document/terms';
import { comingCards } from '@/core/home/coming-up';
import { comingUpShows, forNowLive, quranRows, quranShows } from '@/core/home/deck';
import { UpdateRow } from '@/src/content/UpdateRow';
import { useHifzDay } from '@/src/hifz/hifz';
import { PlanDeckRow, usePlanDeck } from '@/src/plans/PlanDeckRow';
import { ForNowRow } from '@/src/player/ForNowRow';
import { useForNow } from '@/src/player/use-for-now';
import { openPlace, openReader } from '@/src/state/openers';
import { person } from '@/src/state/records';
import { useView } from '@/src/state/use-view';
import { useI18n } from '@/src/ui/i18n';
import { useLayout } from '@/src/ui/layout';
import { ComingShelf } from './ComingShelf';
import { ContinueRow, useContinuePlace } from './ContinueRow';
import { DeckHeading } from './DeckHeading';
import { DeckTvs } from './DeckTvs';
import { HifzDue } from './HifzDue';
import { TopCards } from './TopCards';

type Props = { onStage: StageKind; raised: boolean };

/** All cards of the deck, in one column or in two. Each part has its margin above it. */
export const DeckContents = memo(function DeckContents({ onStage, raised }: Props) {
  const { kind, wide } = useLayout();
  const two = wide || kind === 'tablet';
  const column = two && styles.column;
  const [isFirstEmpty, setFirstEmpty] = useState(false);
  return (
    <View style={[styles.parts, two && styles.columns]}>
      <View
        style={[column, two && isFirstEmpty && styles.empty]}
        onLayout={({ nativeEvent }) => setFirstEmpty(nativeEvent.layout.height === 0)}
      >
        <TopCards />
        <YourQuran />
      </View>
      <View style={column}>
        <DeckTvs raised={raised} />
        {comingUpShows(onStage) && <ComingUp wraps={two} />}
        <UpdateRow />
      </View>
    </View>
  );
});

function YourQuran() {
  const { t } = useI18n();
  const [due] = useHifzDay().due;
  const plan = usePlanDeck();
  const place = useContinuePlace(plan?.active ?? false);
  const rows = quranRows({
    resume: place !== null,
    hifzDue: due !== undefined,
    planLive: plan !== null,
    nowLive: forNowLive(useForNow().now.why),
  });
  if (!quranShows(rows)) return null;
  return (
    <View testID="home.deck.quran">
      <DeckHeading label={t('deck.yourQuran')} />
      <View style={styles.rows}>
        {place && <ContinueRow {...place} />}
        {due && <HifzDue due={due} />}
        {plan && <PlanDeckRow {...plan} />}
        {rows.now && <ForNowRow />}
      </View>
    </View>
  );
}

const KAHF = { n: '18', ayah: '1', from: 'kahf' } as const;

function ComingUp({ wraps }: { wraps: boolean }) {
  const { t } = useI18n();
  const records = person.use();
  const cards = useView(
    (now, settings, i18n) => comingCards(now, settings, i18n, isFastPaused(now, settings, records)),
    [records],
  );
  const kahfActions = [
    { icon: 'book', label: t('home.jumuah.read'), onPress: () => openReader(KAHF) },
    { icon: 'play', label: t('home.jumuah.listen'), onPress: () => openReader({ ...KAHF, play: '1' }) },
  ] as const;
  return (
    <View testID="home.deck.comingUp">
      <DeckHeading label={t('deck.comingUp')} />
      <ComingShelf
        wraps={wraps}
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
  /** The first parts need a smaller margin. */
  parts: { marginTop: -28 },
  columns: { flexDirection: 'row', justifyContent: 'center', alignItems: 'flex-start', gap: 28 },
  column: { flex: 1, minWidth: 0, maxWidth: '50%' },
  /** Leaves the middle to the other column. */
  empty: { position: 'absolute' },
  rows: { gap: 12 },
});
