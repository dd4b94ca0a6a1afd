import { StyleSheet, View } from 'react-native';
import { type AdhanStepView, type FirstRunAsk, firstRunAdhanView } from '@/core/shell/first-run';
import { useFontScale } from '@/src/platform/font-scale';
import { Text } from '@/src/platform/text';
import { useView } from '@/src/state/use-view';
import { Button } from '@/src/ui/controls/Button';
import { IslandClear } from '@/src/ui/IslandClear';
import { text } from '@/src/ui/text-styles';
import { color, radius } from '@/src/ui/theme';
import { StepPage } from './StepPage';

type Props = {
  ask: FirstRunAsk;
  busy: boolean;
  onBack?: () => void;
  onTurnOn: () => void;
  onNotNow: () => void;
};

export function AdhanStep({ ask, busy, onBack, onTurnOn, onNotNow }: Props) {
  const view = useView((...now) => firstRunAdhanView(...now, ask), [ask]);
  return (
    <StepPage
      testID="firstRun.adhan"
      title={view.title}
      onBack={onBack}
      foot={
        <View style={styles.foot}>
          <Button
            label={view.turnOn}
            onPress={onTurnOn}
            disabled={busy}
            testID="firstRun.turnOn"
            style={styles.button}
          />
          <Button
            outlined
            label={view.notNow}
            onPress={onNotNow}
            disabled={busy}
            testID="firstRun.notNow"
            style={styles.button}
          />
          <Text style={[text.help, styles.note]}>{view.note}</Text>
        </View>
      }
    >
      <IslandClear islandOnly style={styles.head}>
        <Text role="heading" style={text.heading}>
          {view.heading}
        </Text>
        <Text style={text.lead}>{view.lead}</Text>
      </IslandClear>
      {view.times.length > 0 && (
        <View style={styles.times}>
          {view.times.map((time) => (
            <Time key={time.prayer} {...time} />
          ))}
        </View>
      )}
      {view.asrNote && <Text style={[text.body, { color: color.gold }]}>{view.asrNote}</Text>}
      <Text style={text.lead}>{view.body}</Text>
    </StepPage>
  );
}

/** Room for a time on one line. */
const TIME_WIDTH = 92;

function Time({ name, time }: AdhanStepView['times'][number]) {
  const flexBasis = TIME_WIDTH * useFontScale();
  return (
    <View
      accessible
      role="group"
      aria-label={time ? `${name} ${time}` : name}
      style={[styles.time, { flexBasis }]}
    >
      <Text style={text.detail}>{name}</Text>
      <Text style={text.figure}>{time || '·'}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  head: { gap: 8 },
  times: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  time: {
    flexGrow: 1,
    alignItems: 'center',
    gap: 2,
    paddingVertical: 12,
    paddingHorizontal: 8,
    borderRadius: radius.strip,
    borderWidth: 1,
    borderColor: color.glassEdge,
    backgroundColor: color.glassHighlight,
  },
  foot: { flexDirection: 'row', flexWrap: 'wrap', gap: 12 },
  /** Under each other on an upright phone. */
  button: { flexGrow: 1, flexBasis: 240, alignSelf: 'auto' },
  note: { flexBasis: '100%', textAlign: 'center' },
});
