import { StyleSheet, View } from 'react-native';
import { Text } from '@/src/platform/text';
import { text } from '@/src/ui/text-styles';
import { panel, radius, tabular } from '@/src/ui/theme';
import { PressCard } from './PressCard';
import { RoundButton } from './RoundButton';

type Props = {
  title: string;
  detail: string;
  onPress: () => void;
  onRecite: () => void;
  reciteLabel: string;
  /** Whether the app can listen to the recitation. */
  canListen: boolean;
};

/** A lesson that is due for review. */
export function HifzRow({ title, detail, onPress, onRecite, reciteLabel, canListen }: Props) {
  return (
    <PressCard
      label={`${title}. ${detail}`}
      onPress={onPress}
      style={styles.card}
      actions={
        <RoundButton
          icon={canListen ? 'mic' : 'play'}
          label={reciteLabel}
          onPress={onRecite}
          size={42}
          style={styles.recite}
        />
      }
    >
      <View style={styles.row}>
        <View style={styles.words}>
          <Text style={[text.smallName, tabular]}>{title}</Text>
          <Text style={text.help}>{detail}</Text>
        </View>
      </View>
    </PressCard>
  );
}

const styles = StyleSheet.create({
  card: {
    ...panel,
    justifyContent: 'center', // for the button over it
    borderRadius: radius.strip,
    paddingVertical: 14,
    paddingEnd: 18,
    paddingStart: 72,
  },
  recite: { position: 'absolute', left: 16 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 14, minHeight: 42 },
  words: { flex: 1, gap: 1 },
});
