import { Pressable, StyleSheet, View } from 'react-native';
import { planDayOf, planTick } from '@/core/document/plan';
import { withPlanChange } from '@/core/document/updaters';
import { planToday } from '@/core/plans/paced';
import type { PacedBody, SittingRow } from '@/core/plans/paced-body';
import { playHaptic } from '@/src/platform/haptics';
import { Text } from '@/src/platform/text';
import { useOpenAyah } from '@/src/state/reader-pane';
import { Checkbox } from '@/src/ui/controls/Checkbox';
import { Icon } from '@/src/ui/icons/Icon';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { type BodyProps, Note, PlanProgress, SumLine } from './body-parts';
import { PLAN_GREEN } from './parts';
import { changePlans } from './progress';

/** Today's share, sitting by sitting, and the days that were read. */
export function Active({ body, tint, reading }: BodyProps<PacedBody>) {
  const { progress, place, share, sittings, note, week } = body;
  const tick = (index: number) => {
    void playHaptic('tick');
    const today = planDayOf(new Date());
    changePlans((now) =>
      withPlanChange(now, reading, (plan) =>
        plan.kind === 'paced' ? planTick(planToday(plan, today), index).plan : plan,
      ),
    );
  };
  return (
    <>
      <PlanProgress progress={progress} place={place} tint={tint} />
      {share && <SumLine label={share.label} value={share.text} />}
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
  const open = useOpenAyah();
  return (
    <View style={styles.sitting}>
      <Checkbox
        label={`${tick}, ${title}`}
        done={done}
        tint={PLAN_GREEN}
        onPress={onTick}
        style={next !== '' && styles.tickNext}
      />
      <Pressable
        role="button"
        aria-label={[title, time, next, detail].filter(Boolean).join(', ')}
        onPress={() => open(opens)}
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

const styles = StyleSheet.create({
  sitting: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  sittingWords: { flex: 1, minHeight: 60, flexDirection: 'row', alignItems: 'center', gap: 10 },
  grows: { flex: 1 },
  title: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 10 },
  pressed: { opacity: 0.7 },
  tickNext: { borderColor: color.aqua, boxShadow: `0 0 0 4px ${color.aquaGlow}` },
  struck: { color: color.cream3, textDecorationLine: 'line-through' },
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
});
