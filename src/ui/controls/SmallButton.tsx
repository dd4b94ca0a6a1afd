import { ActivityIndicator, Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Text } from '@/src/platform/text';
import { toggleProps } from '@/src/platform/toggle-props';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

type Props = {
  label: string;
  onPress: () => void;
  /** "fill" for the main action, "quiet" for one that is rarely needed. */
  kind?: 'fill' | 'line' | 'quiet';
  icon?: IconName;
  /** Shows a spinner and ignores presses. */
  busy?: boolean;
  /** Makes it a toggle button. */
  on?: boolean;
  /** Replaces the label for screen readers, if that alone isn't clear. */
  accessibilityLabel?: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

/** A pill as wide as its label. */
export function SmallButton({
  label,
  onPress,
  kind = 'line',
  icon,
  busy,
  on,
  accessibilityLabel,
  style,
  testID,
}: Props) {
  const tint = { fill: color.night, line: color.aqua, quiet: color.cream2 }[kind];
  return (
    <Pressable
      role="button"
      testID={testID}
      aria-label={accessibilityLabel ?? label}
      aria-busy={busy}
      {...toggleProps(on)}
      onPress={busy ? null : onPress} // disabled, it would lose the keyboard's focus
      style={({ pressed }) => [styles.pill, styles[kind], pressed && !busy && { opacity: 0.7 }, style]}
    >
      {busy ? (
        <ActivityIndicator size="small" color={tint} />
      ) : (
        icon && (
          <View aria-hidden>
            <Icon name={icon} size={17} color={tint} />
          </View>
        )
      )}
      <Text style={[text.chip, styles.label, { color: tint }]}>{label}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  pill: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 7,
    paddingVertical: 8,
    paddingHorizontal: 16,
    borderRadius: 22,
    borderWidth: 1,
  },
  fill: { backgroundColor: color.aqua, borderColor: color.aqua },
  line: { borderColor: color.aqua },
  quiet: { borderColor: color.glassEdge },
  label: { flexShrink: 1, textAlign: 'center' },
});
