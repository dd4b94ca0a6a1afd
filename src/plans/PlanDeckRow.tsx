import { StyleSheet, View } from 'react-native';
import { planDeckView, type PlanDeckRow as Row } from '@/core/plans/deck-row';
import { Text } from '@/src/platform/text';
import { READING_INK } from '@/src/quran/inks';
import { useView } from '@/src/state/use-view';
import { Icon } from '@/src/ui/icons/Icon';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color, panel, radius } from '@/src/ui/theme';
import { openPlanReading, openPlanTab } from './open-plan';
import { PLAN_GREEN, PlanMiniRow } from './parts';

export const usePlanDeck = () => useView(planDeckView);

/** Today's reading on the home's deck, with the plans of other readings under it. */
export function PlanDeckRow({ first, others }: NonNullable<ReturnType<typeof usePlanDeck>>) {
  return (
    <View testID="plan.deck" style={styles.rows}>
      <FirstRow {...first} />
      {others.map((plan) => (
        <PlanMiniRow
          key={plan.reading}
          plan={plan}
          onPress={() => openPlanReading(plan.reading)}
          testID={`plan.deck.${plan.reading}`}
        />
      ))}
    </View>
  );
}

function FirstRow({ reading, icon, color: own, title, detail, opens }: Row) {
  const tint = icon === 'check' ? PLAN_GREEN : own ? READING_INK[own] : color.aqua;
  return (
    <Tap
      aria-label={`${title}, ${detail}`}
      onPress={() => (opens === 'plan' ? openPlanTab(reading) : openPlanReading(reading))}
      style={styles.row}
      pressedStyle={{ opacity: 0.8 }}
    >
      <View style={[styles.badge, { borderColor: tint }, icon === 'check' && { backgroundColor: tint }]}>
        <Icon name={icon} size={20} color={icon === 'check' ? color.night : tint} />
      </View>
      <View style={styles.words}>
        <Text numberOfLines={2} style={text.smallName}>
          {title}
        </Text>
        <Text numberOfLines={2} style={text.detail}>
          {detail}
        </Text>
      </View>
      <Text aria-hidden style={text.link}>
        ›
      </Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  rows: { gap: 6 },
  row: {
    ...panel,
    borderRadius: radius.strip,
    minHeight: 70,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingVertical: 12,
    paddingHorizontal: 16,
  },
  badge: {
    width: 42,
    height: 42,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1.5,
    borderRadius: 21,
  },
  words: { flex: 1, gap: 1 },
});
