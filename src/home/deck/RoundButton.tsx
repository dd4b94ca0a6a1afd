import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { Tap } from '@/src/ui/Tap';
import { color } from '@/src/ui/theme';

type Props = {
  icon: IconName;
  label: string;
  onPress: () => void;
  size?: number;
  /** In the accent colour, instead of outlined in it. */
  filled?: boolean;
  style?: StyleProp<ViewStyle>;
};

export const RoundButton = ({ icon, label, onPress, size = 40, filled = false, style }: Props) => (
  <Tap
    aria-label={label}
    hitSlop={Math.max(4, (44 - size) / 2)}
    onPress={onPress}
    style={[styles.button, { width: size, height: size }, filled && styles.filled, style]}
    pressedStyle={styles.pressed}
  >
    <Icon name={icon} size={size * 0.45} color={filled ? color.night : color.aqua} />
  </Tap>
);

const styles = StyleSheet.create({
  button: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 99,
    borderWidth: 1,
    borderColor: color.aqua,
  },
  filled: { backgroundColor: color.aqua },
  pressed: { opacity: 0.7 },
});
