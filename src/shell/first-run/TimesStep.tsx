import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import type { AsrChoice } from '@/core/prayer/asr';
import { firstRunTimesView, type TimesStepView } from '@/core/shell/first-run';
import { CalcSheet } from '@/src/home/CalcSheet';
import { useFontScale } from '@/src/platform/font-scale';
import { Text } from '@/src/platform/text';
import { useView } from '@/src/state/use-view';
import { Button } from '@/src/ui/controls/Button';
import { IslandClear } from '@/src/ui/IslandClear';
import { text } from '@/src/ui/text-styles';
import { color, radius } from '@/src/ui/theme';
import { NotSaved, StepPage } from './StepPage';

type Props = {
  refused: boolean;
  onBack?: () => void;
  onAsr: (choice: AsrChoice) => void;
  onDone: () => void;
};

/** Shows how the prayer times are calculated, and asks when asr begins. */
export function TimesStep({ refused, onBack, onAsr, onDone }: Props) {
  const [comparing, setComparing] = useState(false);
  const view = useView(firstRunTimesView);
  return (
    <StepPage
      testID="firstRun.times"
      title={view.title}
      onBack={onBack}
      foot={
        <Button
          label={view.done.label}
          onPress={onDone}
          disabled={!view.done.enabled}
          testID="firstRun.done"
        />
      }
    >
      <IslandClear islandOnly testID="firstRun.place.clear" style={styles.cards}>
        <View style={styles.card}>
          <Text style={text.help}>{view.place.label}</Text>
          <Text style={text.name}>{view.place.value}</Text>
        </View>
        <MethodCard {...view.method} onPress={() => setComparing(true)} />
      </IslandClear>
      <Text role="heading" style={[text.title, styles.question]}>
        {view.asr.heading}
      </Text>
      <View role="radiogroup" aria-label={view.asr.heading} style={styles.choices}>
        {view.asr.rows.map((row) => (
          <Asr key={row.id} {...row} onPress={() => onAsr(row.id)} />
        ))}
      </View>
      {refused && <NotSaved />}
      <Text style={text.help}>{view.asr.note}</Text>
      <CalcSheet open={comparing} onClose={() => setComparing(false)} />
    </StepPage>
  );
}

const MethodCard = ({
  label,
  name,
  where,
  times,
  change,
  onPress,
}: TimesStepView['method'] & { onPress: () => void }) => (
  <Pressable
    role="button"
    aria-label={[label, name, where, times, change].join('. ')}
    testID="firstRun.method"
    onPress={onPress}
    style={({ pressed }) => [styles.card, pressed && { opacity: 0.8 }]}
  >
    <Text style={text.help}>{label}</Text>
    <View style={styles.row}>
      <Text style={[text.name, { flex: 1 }]}>{name}</Text>
      <Text style={text.link}>{change} ›</Text>
    </View>
    <Text style={text.detail}>{where}</Text>
    <Text style={text.detail}>{times}</Text>
  </Pressable>
);

type AsrProps = TimesStepView['asr']['rows'][number] & { onPress: () => void };

/** Two stand side by side, until larger text needs the whole width. */
const CHOICE_WIDTH = 132;

function Asr({ name, who, asr, error, selected, onPress }: AsrProps) {
  const flexBasis = CHOICE_WIDTH * useFontScale();
  return (
    <Pressable
      role="radio"
      aria-checked={selected}
      aria-label={[name, who, error || asr].join('. ')}
      onPress={onPress}
      style={({ pressed }) => [
        styles.card,
        { flexGrow: 1, flexBasis },
        selected && styles.chosen,
        pressed && { opacity: 0.8 },
      ]}
    >
      <Text style={text.name}>{name}</Text>
      <Text style={text.detail}>{who}</Text>
      <Text style={[text.figure, styles.time]}>{error || asr}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  cards: { gap: 12 },
  card: {
    gap: 3,
    paddingVertical: 14,
    paddingHorizontal: 18,
    borderRadius: radius.strip,
    borderWidth: 1,
    borderColor: color.glassEdge,
    backgroundColor: color.glassHighlight,
  },
  row: { flexDirection: 'row', alignItems: 'baseline', gap: 12 },
  question: { marginTop: 8 },
  choices: { flexDirection: 'row', flexWrap: 'wrap', gap: 12 },
  chosen: { borderColor: color.gold, backgroundColor: 'rgba(245, 194, 124, 0.08)' },
  /** Puts the times of both cards on one line. */
  time: { marginTop: 'auto', paddingTop: 6, color: color.gold },
});
