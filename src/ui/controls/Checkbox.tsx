import { Pressable, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { Icon } from '@/src/ui/icons/Icon';
import { color } from '@/src/ui/theme';

type Props = {
  label: string;
  done: boolean;
  /** The fill colour when done. */
  tint: string;
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
};

/** A round checkbox. */
export const Checkbox = ({ label, done, tint, onPress, style }: Props) => (
  <Pressable
    role="checkbox"
    aria-checked={done}
    aria-label={label}
    hitSlop={8}
    onPress={onPress}
    style={[styles.tick, style, done && { borderColor: tint, backgroundColor: tint }]}
  >
    {done && <Icon name="check" size={18} color={color.night} />}
  </Pressable>
);

const styles = StyleSheet.create({
  tick: {
    width: 32,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1.5,
    borderRadius: 16,
    borderColor: color.cream3,
  },
});
