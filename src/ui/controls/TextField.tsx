import { type StyleProp, StyleSheet, type TextInputProps, View, type ViewStyle } from 'react-native';
import { FitText } from '@/src/platform/fit-text';
import { TextInput } from '@/src/platform/text-input';
import { TextSize } from '@/src/platform/text-size';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { text } from '@/src/ui/text-styles';
import { color, tabular } from '@/src/ui/theme';

type Props = Omit<TextInputProps, 'style'> & {
  style?: StyleProp<ViewStyle>;
  /** For screen readers. Also the placeholder, if there is no other. */
  label: string;
  invalid?: boolean;
  icon?: IconName;
  /** As high as a small button. */
  low?: boolean;
  /** Space at the right for a button. */
  roomAfter?: number;
  ref?: React.Ref<TextInput>;
};

export const TextField = ({
  label,
  placeholder = label,
  icon,
  invalid,
  low,
  roomAfter,
  style,
  ...input
}: Props) => (
  <View style={style}>
    <TextInput
      aria-label={label}
      aria-invalid={invalid}
      placeholder={input.multiline ? placeholder : undefined}
      placeholderTextColor={color.cream3}
      selectionColor={color.aqua}
      clearButtonMode="while-editing"
      style={[
        styles.input,
        input.multiline && styles.lines,
        low && styles.low,
        icon && styles.besideIcon,
        roomAfter !== undefined && { paddingRight: roomAfter },
        invalid && styles.bad,
      ]}
      {...input}
    />
    {!input.multiline && !input.value && (
      <View aria-hidden style={[styles.hint, icon && styles.besideIcon, { paddingRight: roomAfter ?? 16 }]}>
        {/* The same size as the typed text. */}
        <TextSize value={1}>
          <FitText style={[text.lead, { color: color.cream3 }]}>{placeholder}</FitText>
        </TextSize>
      </View>
    )}
    {icon && (
      <View pointerEvents="none" style={styles.icon}>
        <Icon name={icon} size={20} color={color.cream3} />
      </View>
    )}
  </View>
);

const styles = StyleSheet.create({
  input: {
    ...tabular,
    width: '100%',
    minHeight: 52,
    paddingHorizontal: 16,
    borderRadius: 18,
    borderWidth: 1,
    borderColor: color.glassEdge,
    backgroundColor: color.glassHighlight,
    fontFamily: text.lead.fontFamily,
    fontSize: text.lead.fontSize,
    color: color.cream,
  },
  low: { minHeight: 46, borderRadius: 23 },
  lines: { paddingVertical: 13 },
  besideIcon: { paddingLeft: 46 },
  bad: { borderColor: color.error },
  /** A placeholder that shrinks to fit, since a text field would cut off a long one. */
  hint: { ...StyleSheet.absoluteFill, justifyContent: 'center', paddingLeft: 17, pointerEvents: 'none' },
  icon: { position: 'absolute', left: 16, top: 0, bottom: 0, justifyContent: 'center' },
});
