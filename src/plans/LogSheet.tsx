import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { logSheetView, ownPlanOf, withoutSitting, withSitting } from '@/core/plans/log-sheet';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { toastUndo } from '@/src/state/toast';
import { useView } from '@/src/state/use-view';
import { Button } from '@/src/ui/controls/Button';
import { Chips } from '@/src/ui/controls/Chips';
import { StepButton } from '@/src/ui/controls/StepButton';
import { useI18n } from '@/src/ui/i18n';
import { LiveText } from '@/src/ui/LiveRegion';
import { Sheet } from '@/src/ui/Sheet';
import { text } from '@/src/ui/text-styles';
import { color, tabular } from '@/src/ui/theme';
import { changePlans } from './progress';

type Props = { reading: string; open: boolean; onClose: () => void; onGone: () => void };

/** Logs a sitting that was read from memory or from a printed mushaf. */
export function LogSheet({ reading, open, onClose, onGone }: Props) {
  const { t } = useI18n();
  const [chosen, setChosen] = useState<number | null>(null);
  const now = useView(
    (now, settings, i18n) => logSheetView(reading, chosen, now, settings, i18n),
    [reading, chosen],
  );
  // Keeps what the sheet showed while it slides out: the plan has moved on by then.
  const [view, setView] = useState(now);
  if (open && now && now !== view) setView(now);
  if (!view) return null;
  const { from, end, to, targets, less, more, range, sum, when } = view;

  const step = (by: number) => {
    const next = Math.max(0, end + by);
    setChosen(next);
    return by < 0 ? less : more;
  };
  const keep = () => {
    const before = ownPlanOf(settings.read(), reading);
    if (!before || !changePlans((now) => withSitting(now, reading, end, new Date()))) return;
    onClose();
    toastUndo(t('plan.log.kept', { when, range }), () =>
      changePlans((now) => withoutSitting(now, before, end)),
    );
  };
  return (
    <Sheet
      open={open}
      onClose={onClose}
      onGone={onGone}
      title={t('plan.log.title')}
      subtitle={t('plan.log.sub')}
      footer={<Button label={t('plan.log.keep')} icon="check" onPress={keep} testID="plan.log.keep" />}
    >
      <View testID="plan.log" style={styles.sheet}>
        <View style={styles.part}>
          <Text style={text.label}>{t('plan.log.from')}</Text>
          <Text style={[text.cardTitle, tabular]}>{from}</Text>
        </View>
        <View style={styles.part}>
          <Text style={text.label}>{t('plan.log.to')}</Text>
          <Chips label={t('plan.log.to')} options={targets} value={end} onChange={setChosen} />
          <View style={styles.stepper}>
            <Step label={t('plan.log.less')} sign="−" disabled={!less} onStep={(by) => step(-by)} />
            <LiveText testID="plan.log.to" style={[text.cardTitle, tabular, styles.to]}>
              {to}
            </LiveText>
            <Step label={t('plan.log.more')} sign="+" disabled={!more} onStep={step} />
          </View>
        </View>
        <View style={styles.sum}>
          <Text style={text.name}>{range}</Text>
          <Text style={text.detail}>{sum}</Text>
        </View>
      </View>
    </Sheet>
  );
}

type StepProps = { label: string; sign: string; disabled: boolean; onStep: (by: number) => boolean };

const Step = ({ label, sign, disabled, onStep }: StepProps) => (
  <StepButton
    long
    aria-label={label}
    disabled={disabled}
    onStep={onStep}
    style={styles.step}
    pressedStyle={{ opacity: 0.7 }}
  >
    <Text style={text.bigFigure}>{sign}</Text>
  </StepButton>
);

const styles = StyleSheet.create({
  sheet: { gap: 20 },
  part: { gap: 9 },
  stepper: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  to: { flex: 1, textAlign: 'center' },
  step: {
    width: 52,
    height: 52,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 26,
    borderColor: color.glassEdge,
  },
  sum: {
    gap: 2,
    paddingVertical: 14,
    paddingHorizontal: 16,
    borderWidth: 1,
    borderRadius: 16,
    borderColor: color.glassEdge,
  },
});
