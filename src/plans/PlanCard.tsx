import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { withActiveReading, withPlanChange } from '@/core/document/updaters';
import { type PlanBody, planCardView } from '@/core/plans/card';
import type { PacedBody } from '@/core/plans/paced-body';
import { Text } from '@/src/platform/text';
import { READING_INK } from '@/src/quran/inks';
import { settings } from '@/src/state/settings';
import { toast } from '@/src/state/toast';
import { useView } from '@/src/state/use-view';
import { Button } from '@/src/ui/controls/Button';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { text } from '@/src/ui/text-styles';
import { color, tabular } from '@/src/ui/theme';
import { Active } from './Active';
import { OwnActive } from './OwnActive';
import { PLAN_GREEN, PlanMiniRow, RemindRow } from './parts';
import { changePlans } from './progress';
import { requestPlanSheet } from './sheets';

/** The reading plan of the active reading, and the plans of the others under it. */
export function PlanCard() {
  const { t } = useI18n();
  const { reading, kicker, color: own, body, remind, others, another } = useView(planCardView);
  const tint = own ? READING_INK[own] : color.gold;

  const pressRemind = () => {
    if (!remind?.can) return requestPlanSheet(reading);
    const saved = changePlans((now) =>
      withPlanChange(now, reading, (plan) => ({ ...plan, remind: !remind.on })),
    );
    if (saved) toast(t(remind.on ? 'plan.toast.remindOff' : 'plan.toast.remindOn'));
  };
  return (
    <View testID="plan.card" style={styles.all}>
      {body.state === 'none' ? (
        <Prompt {...body} onPress={() => requestPlanSheet(reading)} />
      ) : (
        <Glass strip style={[styles.card, own && { borderColor: `${tint}66` }]}>
          <Head
            kicker={kicker}
            title={body.title}
            beside={body.state === 'paced' && <Standing {...body.standing} />}
            onChange={body.state === 'complete' ? undefined : () => requestPlanSheet(reading)}
          />
          {(body.state === 'complete' || body.state === 'waiting') && body.text !== '' && (
            <Text style={text.lead}>{body.text}</Text>
          )}
          {body.state === 'complete' && (
            <Button label={t('plan.khatmah.again')} onPress={() => requestPlanSheet(reading)} />
          )}
          {body.state === 'paced' && <Active body={body} tint={tint} reading={reading} />}
          {body.state === 'own' && <OwnActive body={body} tint={tint} reading={reading} />}
          {remind && <RemindRow remind={remind} onPress={pressRemind} testID="plan.remind" />}
        </Glass>
      )}
      {others.plans.length > 0 && (
        <View>
          <Text role="heading" aria-label={others.heading} style={[text.label, styles.others]}>
            {others.heading}
          </Text>
          {others.plans.map((plan) => (
            <PlanMiniRow
              key={plan.reading}
              plan={plan}
              onPress={() => settings.update((now) => withActiveReading(now, plan.reading))}
              testID={`plan.other.${plan.reading}`}
            />
          ))}
        </View>
      )}
      {another && (
        <Pressable
          role="button"
          onPress={() => requestPlanSheet(another)}
          style={({ pressed }) => [styles.dashed, styles.another, pressed && styles.pressed]}
        >
          <Text style={text.link}>{t('plan.another')}</Text>
        </Pressable>
      )}
    </View>
  );
}

type PromptProps = Extract<PlanBody, { state: 'none' }> & { onPress: () => void };

const Prompt = ({ title, text: words, label, onPress }: PromptProps) => (
  <Pressable
    role="button"
    aria-label={label}
    onPress={onPress}
    testID="plan.new"
    style={({ pressed }) => [styles.dashed, pressed && styles.pressed]}
  >
    <Icon name="flag" size={24} color={color.aqua} />
    <View style={styles.grows}>
      <Text style={text.cardTitle}>{title}</Text>
      <Text style={text.help}>{words}</Text>
    </View>
    <Text aria-hidden style={text.link}>
      ›
    </Text>
  </Pressable>
);

type HeadProps = { kicker: string; title: string; beside: ReactNode; onChange?: () => void };

function Head({ kicker, title, beside, onChange }: HeadProps) {
  const { t } = useI18n();
  return (
    <View style={styles.head}>
      <View style={styles.grows}>
        <Text style={text.label}>{kicker}</Text>
        <View style={styles.title}>
          <Text role="heading" style={[text.title, tabular]}>
            {title}
          </Text>
          {beside}
        </View>
      </View>
      {onChange && (
        <Pressable
          role="button"
          aria-label={t('plan.card.change')}
          onPress={onChange}
          hitSlop={4}
          style={({ pressed }) => [styles.gear, pressed && styles.pressed]}
        >
          <Icon name="gear" size={20} color={color.cream2} />
        </Pressable>
      )}
    </View>
  );
}

const STANDING_INK = { on: PLAN_GREEN, ahead: color.aqua, behind: color.gold };

const Standing = ({ state, text: words }: PacedBody['standing']) => (
  <View style={[styles.standing, { borderColor: STANDING_INK[state] }]}>
    <Text style={[text.fine, { color: STANDING_INK[state] }]}>{words}</Text>
  </View>
);

const styles = StyleSheet.create({
  all: { gap: 12 },
  card: { gap: 14, padding: 18 },
  grows: { flex: 1 },
  pressed: { opacity: 0.7 },
  others: { marginTop: 8, marginHorizontal: 4 },
  dashed: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingVertical: 14,
    paddingHorizontal: 16,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderRadius: 20,
    borderColor: color.aqua,
  },
  another: { minHeight: 48, justifyContent: 'center' },
  head: { flexDirection: 'row', gap: 12 },
  title: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 10 },
  gear: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 20,
    borderColor: color.glassEdge,
  },
  standing: { paddingVertical: 2, paddingHorizontal: 10, borderWidth: 1, borderRadius: 12 },
});
