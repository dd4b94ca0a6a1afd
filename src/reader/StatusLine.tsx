import { StyleSheet, View } from 'react-native';
import { Text } from '@/src/platform/text';
import { text } from '@/src/ui/text-styles';
import { panel } from '@/src/ui/theme';

/** Stands over the foot of the text and lets touches through. */
export const StatusLine = ({ words, bottom }: { words: string; bottom: number }) => (
  <View style={[styles.place, { bottom }]}>
    <Text role="status" testID="reader.status" style={[text.detail, styles.words]}>
      {words}
    </Text>
  </View>
);

const styles = StyleSheet.create({
  place: { position: 'absolute', left: 16, right: 16, alignItems: 'center', pointerEvents: 'none' },
  words: {
    ...panel,
    maxWidth: 560,
    paddingVertical: 9,
    paddingHorizontal: 18,
    borderRadius: 20,
    textAlign: 'center',
  },
});
