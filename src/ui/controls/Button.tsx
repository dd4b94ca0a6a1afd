import { ActivityIndicator, Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Text } from '@/src/platform/text';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

type Props = {
  label: string;
  onPress: () => void;
  /** Outlined, for the less important of two buttons. */
  outlined?: boolean;
  icon?: IconName;
  /** Shows a spinner and ignores presses. */
  busy?: boolean;
  disabled?: boolean;
  /** Shows the label in capitals. */
  caps?: boolean;
  testID?: string;
  style?: StyleProp<ViewStyle>;
};

/** A pill of full width. */
export function Button({ label, onPress, outlined, icon, busy, disabled, caps, testID, style }: Props) {
  const tint = disabled ? color.cream3 : outlined ? color.cream : color.night;
  return (
    <Pressable
      role="button"
      aria-label={label}
      aria-busy={busy}
      aria-disabled={disabled}
      disabled={disabled}
      onPress={busy ? null : onPress} // disabled, it would lose the keyboard's focus
      testID={testID}
      style={({ pressed }) => [
        styles.pill,
        outlined ? styles.ghost : disabled ? styles.off : styles.plain,
        pressed && !busy && { opacity: 0.85 },
        style,
      ]}
    >
      {busy ? (
        <ActivityIndicator size="small" color={tint} />
      ) : (
        icon && (
          <View aria-hidden>
            <Icon name={icon} size={20} color={tint} />
          </View>
        )
      )}
      <Text style={[caps ? [text.chip, styles.caps] : text.button, styles.label, { color: tint }]}>
        {label}
      </Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  pill: {
    alignSelf: 'stretch',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 10,
    minHeight: 52,
    paddingVertical: 10,
    paddingHorizontal: 24,
    borderRadius: 26,
    borderWidth: 1,
  },
  plain: { backgroundColor: color.aqua, borderColor: color.aqua },
  /** Stays readable, since the label often says what is missing. */
  off: { backgroundColor: 'rgba(111, 224, 239, 0.12)', borderColor: color.glassEdge },
  ghost: { borderColor: color.glassEdge },
  label: { flexShrink: 1, textAlign: 'center' },
  caps: { letterSpacing: 1, textTransform: 'uppercase' },
});
