import { Pressable, StyleSheet } from 'react-native';
import { Text } from '@/src/platform/text';
import { text } from '@/src/ui/text-styles';

/** A pressable text, for actions that are rarely needed. */
export const TextLink = ({
  label,
  onPress,
  testID,
}: {
  label: string;
  onPress: () => void;
  testID?: string;
}) => (
  <Pressable
    role="button"
    onPress={onPress}
    hitSlop={8}
    testID={testID}
    style={({ pressed }) => [styles.link, pressed && { opacity: 0.7 }]}
  >
    <Text style={text.link}>{label}</Text>
  </Pressable>
);

const styles = StyleSheet.create({
  link: { alignSelf: 'center', minHeight: 40, justifyContent: 'center', paddingHorizontal: 12 },
});
