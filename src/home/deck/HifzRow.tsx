import { StyleSheet, View } from 'react-native';
import { Text } from '@/src/platform/text';
import { color, font, panel, radius, tabular } from '@/src/ui/theme';
import { PressCard } from './PressCard';
import { RoundButton } from './RoundButton';

type Props = {
  title: string;
  detail: string;
  onPress: () => void;
  onRecite: () => void;
  reciteLabel: string;
};

/** A lesson that is due for review. */
export const HifzRow = ({ title, detail, onPress, onRecite, reciteLabel }: Props) => (
  <PressCard
    label={`${title}. ${detail}`}
    onPress={onPress}
    style={styles.card}
    actions={
      <RoundButton icon="mic" label={reciteLabel} onPress={onRecite} size={42} style={styles.recite} />
    }
  >
    <View style={styles.row}>
      <View style={styles.words}>
        <Text numberOfLines={1} style={styles.title}>
          {title}
        </Text>
        <Text numberOfLines={2} style={styles.detail}>
          {detail}
        </Text>
      </View>
    </View>
  </PressCard>
);

const styles = StyleSheet.create({
  card: { ...panel, borderRadius: radius.strip, paddingVertical: 14, paddingEnd: 18, paddingStart: 72 },
  recite: { position: 'absolute', left: 16, top: '50%', marginTop: -21 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 14, minHeight: 42 },
  words: { flex: 1, gap: 1 },
  title: { ...tabular, fontFamily: font.textStrong, fontSize: 17, lineHeight: 21, color: color.cream },
  detail: { fontFamily: font.text, fontSize: 15, lineHeight: 19, color: color.cream3 },
});
