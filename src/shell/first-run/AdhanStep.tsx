import { StyleSheet, View } from 'react-native';
import { type AdhanStepView, type FirstRunAsk, firstRunAdhanView } from '@/core/shell/first-run';
import { Text } from '@/src/platform/text';
import { StepPage } from '@/src/shell/first-run/StepPage';
import { useView } from '@/src/state/use-view';
import { Button } from '@/src/ui/controls/Button';
import { IslandClear } from '@/src/ui/IslandClear';
import { color, font, radius, tabular } from '@/src/ui/theme';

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
          <Button label={view.turnOn} onPress={onTurnOn} disabled={busy} testID="firstRun.turnOn" />
          <Button ghost label={view.notNow} onPress={onNotNow} disabled={busy} testID="firstRun.notNow" />
          <Text style={styles.note}>{view.note}</Text>
        </View>
      }
    >
      <IslandClear islandOnly style={styles.head}>
        <Text role="heading" style={styles.heading}>
          {view.heading}
        </Text>
        <Text style={styles.text}>{view.lead}</Text>
      </IslandClear>
      {view.times.length > 0 && (
        <View style={styles.times}>
          {view.times.map((time) => (
            <Time key={time.prayer} {...time} />
          ))}
        </View>
      )}
      {view.asrNote && <Text style={styles.aside}>{view.asrNote}</Text>}
      <Text style={styles.text}>{view.body}</Text>
    </StepPage>
  );
}

const Time = ({ name, time }: AdhanStepView['times'][number]) => (
  <View role="group" aria-label={time ? `${name} ${time}` : name} style={styles.time}>
    <Text style={styles.name}>{name}</Text>
    <Text style={styles.clock}>{time || '·'}</Text>
  </View>
);

const styles = StyleSheet.create({
  head: { gap: 8 },
  heading: { fontFamily: font.title, fontSize: 30, lineHeight: 36, color: color.cream },
  text: { fontFamily: font.text, fontSize: 18, lineHeight: 26, color: color.cream2 },
  times: {
    paddingVertical: 10,
    paddingHorizontal: 18,
    borderRadius: radius.strip,
    borderWidth: 1,
    borderColor: color.glassEdge,
    backgroundColor: color.glassHighlight,
  },
  time: {
    flexDirection: 'row',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    gap: 12,
    paddingVertical: 5,
  },
  name: { fontFamily: font.text, fontSize: 18, lineHeight: 26, color: color.cream2 },
  clock: { ...tabular, fontFamily: font.numeral, fontSize: 19, lineHeight: 26, color: color.cream },
  aside: { fontFamily: font.text, fontSize: 16, lineHeight: 22, color: color.gold },
  foot: { gap: 12 },
  note: { fontFamily: font.text, fontSize: 15, lineHeight: 21, color: color.cream3, textAlign: 'center' },
});
