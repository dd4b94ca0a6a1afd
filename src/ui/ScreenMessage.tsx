import { StyleSheet } from 'react-native';
import { Text } from '@/src/platform/text';
import { Button } from './controls/Button';
import { LiveRegion } from './LiveRegion';
import { text } from './text-styles';
import { color } from './theme';

type Props = { alert?: boolean; words: string; label: string; onPress: () => void; testID?: string };

/** Replaces a screen that can't be shown, with a button to continue. */
export function ScreenMessage({ alert, words, label, onPress, testID }: Props) {
  return (
    <LiveRegion alert={alert} testID={testID} style={styles.screen}>
      <Text style={[text.lead, styles.words]}>{words}</Text>
      <Button label={label} onPress={onPress} style={styles.button} />
    </LiveRegion>
  );
}

const styles = StyleSheet.create({
  screen: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 20,
    padding: 24,
    backgroundColor: color.night,
  },
  words: { textAlign: 'center' },
  button: { alignSelf: 'center', minWidth: 200 },
});
