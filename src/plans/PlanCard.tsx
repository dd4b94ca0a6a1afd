import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { planDayOf, planTick } from '@/core/document/plan';
import { withActiveReading } from '@/core/document/updaters';
import {
  type OwnBody,
  type PacedBody,
  type PlanBody,
  planCardView,
  type SittingRow,
} from '@/core/plans/card';
import { withPlanChange } from '@/core/plans/list';
import { planToday } from '@/core/plans/paced';
import { feel } from '@/src/platform/haptics';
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
import { openAyah } from './open';
import { PLAN_GREEN, PlanMiniRow, RemindRow } from './parts';
import { changePlans } from './progress';
import { openLogSheet, openPlanSheet } from './sheets';

/** The reading plan of the active reading, and the plans of the others under it. */
export function PlanCard() {
  const { t } = useI18n();
  const { reading, kicker, color: own, body, remind, others, another } = useView(planCardView);
  const ink = own ? READING_INK[own] : color.gold;

  const pressRemind = () => {
    if (!remind?.can) return openPlanSheet(reading);
    const saved = changePlans((now) =>
      withPlanChange(now, reading, (plan) => ({ ...plan, remind: !remind.on })),
    );
    if (saved) toast(t(remind.on ? 'plan.toast.remindOff' : 'plan.toast.remindOn'));
  };
  return (
    <View testID="plan.card" style={styles.all}>
      {body.state === 'none' ? (
        <Prompt {...body} onPress={() => openPlanSheet(reading)} />
      ) : (
        <Glass strip style={[styles.card, own && { borderColor: `${ink}66` }]}>
          <Head
            kicker={kicker}
            title={body.title}
            beside={body.state === 'paced' && <Standing {...body.standing} />}
            onChange={body.state === 'complete' ? undefined : () => openPlanSheet(reading)}
          />
          {(body.state === 'complete' || body.state === 'waiting') && body.text !== '' && (
            <Text style={text.lead}>{body.text}</Text>
          )}
          {body.state === 'complete' && (
            <Button label={t('plan.khatmah.again')} onPress={() => openPlanSheet(reading)} />
          )}
          {body.state === 'paced' && <Paced body={body} ink={ink} reading={reading} />}
          {body.state === 'own' && <Own body={body} ink={ink} reading={reading} />}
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
          onPress={() => openPlanSheet(another)}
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

const Bar = ({ progress, place, ink }: { progress: number; place: string; ink: string }) => (
  <View style={styles.place}>
    <View
      testID="plan.bar"
      role="progressbar"
      aria-label={place}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={Math.round(progress * 100)}
      style={styles.bar}
    >
      <View
        style={[styles.read, { width: `${(progress * 100).toFixed(1)}%` as '1%', backgroundColor: ink }]}
      />
    </View>
    <Text style={text.help}>{place}</Text>
  </View>
);

type BodyProps<Body> = { body: Body; ink: string; reading: string };

function Paced({ body, ink, reading }: BodyProps<PacedBody>) {
  const { progress, place, share, sittings, note, week } = body;
  const tick = (index: number) => {
    void feel('tick');
    const today = planDayOf(new Date());
    changePlans((now) =>
      withPlanChange(now, reading, (plan) =>
        plan.kind === 'paced' ? planTick(planToday(plan, today), index).plan : plan,
      ),
    );
  };
  return (
    <>
      <Bar progress={progress} place={place} ink={ink} />
      {share && (
        <View style={styles.share}>
          <Text style={text.label}>{share.label}</Text>
          <Text style={[text.detail, styles.end]}>{share.text}</Text>
        </View>
      )}
      <View>
        {sittings.map((sitting, index) => (
          <Sitting key={sitting.prayer} {...sitting} onTick={() => tick(index)} />
        ))}
      </View>
      {note && <Note {...note} />}
      <View style={styles.week}>
        {week.map(({ day, letter, label, read, today }) => (
          <View key={day} accessible role="img" aria-label={label} style={styles.day}>
            <View style={[styles.dot, today && styles.today, read && styles.dayRead]}>
              {read && <Icon name="check" size={14} color={color.night} />}
            </View>
            <Text aria-hidden style={[text.fine, today && { color: color.cream }]}>
              {letter}
            </Text>
          </View>
        ))}
      </View>
    </>
  );
}

function Sitting({
  title,
  time,
  next,
  detail,
  done,
  tick,
  opens,
  onTick,
}: SittingRow & { onTick: () => void }) {
  return (
    <View style={styles.sitting}>
      <Pressable
        role="checkbox"
        aria-checked={done}
        aria-label={`${tick}, ${title}`}
        onPress={onTick}
        hitSlop={8}
        style={[styles.tick, next !== '' && styles.tickNext, done && styles.ticked]}
      >
        {done && <Icon name="check" size={18} color={color.night} />}
      </Pressable>
      <Pressable
        role="button"
        aria-label={[title, time, next, detail].filter(Boolean).join(', ')}
        onPress={() => openAyah(opens)}
        style={({ pressed }) => [styles.sittingWords, pressed && styles.pressed]}
      >
        <View style={styles.grows}>
          <View style={styles.title}>
            <Text style={[text.name, done && styles.struck]}>{title}</Text>
            {time !== '' && <Text style={text.detail}>{time}</Text>}
            {next !== '' && <Text style={[text.label, { color: color.aqua }]}>{next}</Text>}
          </View>
          <Text style={text.help}>{detail}</Text>
        </View>
        <Text aria-hidden style={text.link}>
          ›
        </Text>
      </Pressable>
    </View>
  );
}

const Note = ({ done, text: words }: { done: boolean; text: string }) => (
  <View style={styles.note}>
    {done && <Icon name="check" size={20} color={PLAN_GREEN} />}
    <Text style={[text.body, styles.grows]}>{words}</Text>
  </View>
);

function Own({ body, ink, reading }: BodyProps<OwnBody>) {
  const { t } = useI18n();
  const { progress, place, read, opens, count, log, none } = body;
  return (
    <>
      <Bar progress={progress} place={place} ink={ink} />
      {read !== '' && <Note done text={read} />}
      <View style={styles.buttons}>
        <Button label={t('plan.own.go')} icon="book" onPress={() => openAyah(opens)} style={styles.half} />
        <Button
          ghost
          label={t('plan.own.log')}
          icon="edit"
          onPress={() => openLogSheet(reading)}
          testID="plan.own.log"
          style={styles.half}
        />
      </View>
      <View style={styles.share}>
        <Text style={text.label}>{t('plan.own.read')}</Text>
        <Text style={[text.detail, styles.end]}>{count}</Text>
      </View>
      {none !== '' && <Text style={text.help}>{none}</Text>}
      {log.map(({ key, when, range }) => (
        <View key={key} accessible role="group" aria-label={`${when}, ${range}`} style={styles.share}>
          <Text style={text.help}>{when}</Text>
          <Text style={[text.detail, styles.end]}>{range}</Text>
        </View>
      ))}
    </>
  );
}

const styles = StyleSheet.create({
  all: { gap: 12 },
  card: { gap: 14, padding: 18 },
  grows: { flex: 1 },
  end: { flex: 1, textAlign: 'right' },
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

  place: { gap: 8 },
  bar: { height: 5, borderRadius: 2.5, overflow: 'hidden', backgroundColor: color.glassEdge },
  read: { height: 5 },
  share: { flexDirection: 'row', alignItems: 'center', gap: 14 },

  sitting: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  sittingWords: { flex: 1, minHeight: 60, flexDirection: 'row', alignItems: 'center', gap: 10 },
  tick: {
    width: 32,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1.5,
    borderRadius: 16,
    borderColor: color.cream3,
  },
  tickNext: { borderColor: color.aqua, boxShadow: `0 0 0 4px ${color.aquaGlow}` },
  ticked: { borderColor: PLAN_GREEN, backgroundColor: PLAN_GREEN },
  struck: { color: color.cream3, textDecorationLine: 'line-through' },
  note: { flexDirection: 'row', alignItems: 'center', gap: 10 },

  week: { flexDirection: 'row', justifyContent: 'space-between' },
  day: { alignItems: 'center', gap: 4 },
  dot: {
    width: 26,
    height: 26,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 13,
    borderColor: color.glassEdge,
  },
  today: { borderColor: color.cream },
  dayRead: { borderColor: color.gold, backgroundColor: color.gold },

  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  half: { flexGrow: 1, flexBasis: 140, alignSelf: 'auto', paddingHorizontal: 12 },
});
