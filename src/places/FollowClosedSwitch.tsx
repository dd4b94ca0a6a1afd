import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { followClosedHelp } from '@/core/places/location-always';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { Switch } from '@/src/ui/controls/Switch';
import { useI18n } from '@/src/ui/i18n';
import { LiveText } from '@/src/ui/LiveRegion';
import { text } from '@/src/ui/text-styles';
import { color, radius } from '@/src/ui/theme';
import {
  askFollowClosed,
  type FollowClosedAnswer,
  followClosedProblem,
  useLocationAlways,
} from './location-always';

/** Lets the place follow the phone also while the app is closed, and says why where it can't. */
export function FollowClosedSwitch() {
  const i18n = useI18n();
  const locationAlways = useLocationAlways();
  const [answer, setAnswer] = useState<FollowClosedAnswer>('later');
  const on = settings.use(({ followClosed }) => followClosed);
  const label = i18n.t('settings.location.followClosed');
  const turn = (followClosed: boolean) => settings.update((now) => ({ ...now, followClosed }));

  const flip = async () => {
    setAnswer('later');
    if (on) return turn(false);
    const given = await askFollowClosed(i18n);
    setAnswer(given);
    if (given === 'granted') turn(true);
  };
  const problem = on ? '' : followClosedProblem(i18n, answer);
  return (
    <View style={styles.card}>
      <View style={styles.row}>
        <Text style={[text.smallName, styles.label]}>{label}</Text>
        <Switch on={on} onPress={flip} label={label} testID="location.followClosed" />
      </View>
      <Text style={text.help}>{followClosedHelp(i18n, locationAlways, on)}</Text>
      {problem !== '' && (
        <LiveText alert style={[text.help, { color: color.error }]}>
          {problem}
        </LiveText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    gap: 6,
    paddingVertical: 14,
    paddingHorizontal: 18,
    borderRadius: radius.strip,
    borderWidth: 1,
    borderColor: color.glassEdge,
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: 16 },
  label: { flex: 1 },
});
