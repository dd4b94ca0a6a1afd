import { StyleSheet, View } from 'react-native';
import { color } from './theme';

type Props = {
  /** From 0 to 1. */
  progress: number;
  tint?: string;
  /** For screen readers. Leave it out if a text beside the bar says the same. */
  label?: string;
  testID?: string;
};

export const ProgressBar = ({ progress, tint = color.aqua, label, testID }: Props) => (
  <View
    testID={testID}
    {...(label !== undefined && {
      role: 'progressbar',
      'aria-label': label,
      'aria-valuemin': 0,
      'aria-valuemax': 100,
      'aria-valuenow': Math.round(progress * 100),
    })}
    style={styles.bar}
  >
    <View
      style={{ height: 5, width: `${Math.min(1, Math.max(0, progress)) * 100}%`, backgroundColor: tint }}
    />
  </View>
);

const styles = StyleSheet.create({
  bar: { height: 5, borderRadius: 2.5, overflow: 'hidden', backgroundColor: color.glassEdge },
});
