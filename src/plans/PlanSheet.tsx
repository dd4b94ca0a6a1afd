import { type ReactNode, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { planDayOf } from '@/core/document/plan';
import { choiceFor, withChosenPlan, withGoal, withKind, withPaced, withWhen } from '@/core/plans/choice';
import { planRemindCan } from '@/core/plans/lines';
import { planFor, planRemoval } from '@/core/plans/list';
import { type PlanSheetView, planSheetView } from '@/core/plans/sheet-view';
import { Text } from '@/src/platform/text';
import { READING_INK } from '@/src/quran/inks';
import { settings } from '@/src/state/settings';
import { toast, toastUndo } from '@/src/state/toast';
import { useView } from '@/src/state/use-view';
import { Button } from '@/src/ui/controls/Button';
import { Chips } from '@/src/ui/controls/Chips';
import { Segmented } from '@/src/ui/controls/Segmented';
import { TextLink } from '@/src/ui/controls/TextLink';
import { useI18n } from '@/src/ui/i18n';
import { Sheet } from '@/src/ui/Sheet';
import { text } from '@/src/ui/text-styles';
import { color, tabular } from '@/src/ui/theme';
import { RemindRow } from './parts';
import { changePlans } from './progress';

type Props = { reading: string; open: boolean; onClose: () => void; onGone: () => void };

/** Makes a reading's plan, changes it, moves it to another reading or ends it. */
export function PlanSheet({ reading, open, onClose, onGone }: Props) {
  const i18n = useI18n();
  const { t } = i18n;
  const [choice, setChoice] = useState(() =>
    choiceFor(planFor(settings.read(), reading), reading, planDayOf(new Date())),
  );
  const { today, view } = useView(
    (now, settings, i18n) => ({
      today: planDayOf(now),
      view: planSheetView(reading, choice, now, settings, i18n),
    }),
    [reading, choice],
  );
  const { kind, paced, when, remind } = choice;

  const save = () => {
    const moves = planFor(settings.read(), reading) !== null && choice.reading !== reading;
    if (!changePlans((now) => withChosenPlan(now, reading, choice, new Date(), i18n))) return;
    onClose();
    const name = view.readings.find(({ chosen }) => chosen)?.name ?? '';
    toast(moves ? t('plan.toast.moved', { name }) : t('plan.toast.set'));
  };
  const end = () => {
    const removal = planRemoval(settings.read(), reading);
    if (removal && !changePlans(removal.apply)) return;
    onClose();
    if (removal) toastUndo(t('plan.toast.ended'), () => changePlans(removal.undo));
  };
  const pressRemind = () => {
    if (planRemindCan(choice)) setChoice({ ...choice, remind: !remind, remindTouched: true });
    else toast(t('plan.remind.firstTime'));
  };

  return (
    <Sheet
      open={open}
      onClose={onClose}
      onGone={onGone}
      title={view.title}
      subtitle={view.lead}
      footer={<Button label={view.save} icon="flag" onPress={save} testID="plan.save" />}
    >
      <View testID="plan.sheet" style={styles.sheet}>
        <PlanPart label={t('plan.sheet.for')} note={view.readingsNote}>
          <Readings
            label={t('plan.sheet.for')}
            readings={view.readings}
            onChoose={(id) => setChoice({ ...choice, reading: id })}
          />
        </PlanPart>
        <PlanPart label={t('plan.kind')} note={view.kindNote}>
          <Segmented
            label={t('plan.kind')}
            options={view.kinds}
            value={kind}
            onChange={(value) => setChoice(withKind(choice, value))}
          />
        </PlanPart>
        {kind === 'own' ? (
          <PlanPart label={t('plan.sheet.time')} note={view.own.note}>
            <Chips
              label={t('plan.sheet.time')}
              options={view.own.whens}
              value={when}
              onChange={(value) => setChoice(withWhen(choice, value))}
            />
          </PlanPart>
        ) : (
          <>
            <PlanPart label={t('plan.sheet.goal')}>
              <Chips
                label={t('plan.sheet.goal')}
                options={view.paced.goals}
                value={paced.goal}
                onChange={(goal) => setChoice(withGoal(choice, goal, today))}
              />
            </PlanPart>
            <PlanPart label={t('plan.sheet.after')} note={view.paced.prayersNote}>
              <Chips
                multi
                min={1}
                label={t('plan.sheet.after')}
                options={view.paced.prayers}
                value={paced.after}
                onChange={(after) => setChoice(withPaced(choice, { after }))}
              />
              {view.paced.keepOne && <Text style={[text.help, styles.gold]}>{view.paced.keepOne}</Text>}
            </PlanPart>
          </>
        )}
        <PlanPart label={t('plan.sheet.begin')}>
          <Segmented
            label={t('plan.sheet.begin')}
            options={view.begins.options}
            value={view.begins.value}
            onChange={(from) => setChoice(withPaced(choice, { from }))}
          />
        </PlanPart>
        {kind === 'paced' && view.paced.starts && (
          <Starts
            {...view.paced.starts}
            today={today}
            onStart={(startDay) => setChoice(withPaced(choice, { startDay }))}
          />
        )}
        <View testID="plan.sum" style={styles.sum}>
          <Text style={[text.cardTitle, tabular]}>{view.sum.title}</Text>
          <Text style={text.detail}>{view.sum.detail}</Text>
        </View>
        <RemindRow remind={view.remind} onPress={pressRemind} testID="plan.sheet.remind" />
        {view.end && <TextLink label={view.end} onPress={end} testID="plan.end" />}
      </View>
    </Sheet>
  );
}

const PlanPart = ({ label, note, children }: { label: string; note?: string; children: ReactNode }) => (
  <View style={styles.part}>
    <Text style={text.label}>{label}</Text>
    {children}
    {note && <Text style={text.help}>{note}</Text>}
  </View>
);

type StartsProps = NonNullable<PlanSheetView['paced']['starts']> & {
  today: number;
  onStart: (day: number) => void;
};

function Starts({ options, value, later, today, onStart }: StartsProps) {
  const { t } = useI18n();
  return (
    <PlanPart label={t('plan.sheet.starts')}>
      <Segmented
        label={t('plan.sheet.starts')}
        options={options}
        value={value}
        onChange={(when) => onStart(when === 'later' ? later : today)}
      />
    </PlanPart>
  );
}

type ReadingsProps = {
  label: string;
  readings: PlanSheetView['readings'];
  onChoose: (id: string) => void;
};

const Readings = ({ label, readings, onChoose }: ReadingsProps) => (
  <View role="radiogroup" aria-label={label} style={styles.readings}>
    {readings.map(({ id, name, color: tint, chosen, taken }) => (
      <Pressable
        key={id}
        role="radio"
        aria-checked={chosen}
        aria-disabled={taken !== ''}
        aria-label={taken ? `${name}, ${taken}` : name}
        disabled={taken !== ''}
        onPress={() => onChoose(id)}
        style={[styles.reading, chosen && styles.chosen, taken !== '' && { opacity: 0.5 }]}
      >
        <View style={[styles.dot, { backgroundColor: READING_INK[tint] }]} />
        <View style={styles.shrinks}>
          <Text style={[text.chip, chosen && { color: color.aqua }]}>{name}</Text>
          {taken !== '' && <Text style={text.fine}>{taken}</Text>}
        </View>
      </Pressable>
    ))}
  </View>
);

const styles = StyleSheet.create({
  sheet: { gap: 22 },
  part: { gap: 9 },
  gold: { color: color.gold },
  sum: {
    gap: 2,
    paddingVertical: 14,
    paddingHorizontal: 16,
    borderWidth: 1,
    borderRadius: 16,
    borderColor: 'rgba(245, 194, 124, 0.42)',
    backgroundColor: 'rgba(58, 40, 18, 0.5)',
  },
  readings: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  reading: {
    minHeight: 44,
    maxWidth: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingVertical: 7,
    paddingHorizontal: 16,
    borderWidth: 1,
    borderRadius: 22,
    borderColor: color.glassEdge,
  },
  chosen: { borderColor: color.aqua, backgroundColor: 'rgba(111, 224, 239, 0.14)' },
  dot: { width: 10, height: 10, borderRadius: 5 },
  shrinks: { flexShrink: 1 },
});
