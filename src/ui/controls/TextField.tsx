import { type StyleProp, StyleSheet, type TextInputProps, View, type ViewStyle } from 'react-native';
import { FitText } from '@/src/platform/fit-text';
import { TextInput } from '@/src/platform/text-input';
import { TextSize } from '@/src/platform/text-size';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { text } from '@/src/ui/text-styles';
import { color, tabular } from '@/src/ui/theme';

type Props = Omit<TextInputProps, 'style'> & {
  style?: StyleProp<ViewStyle>;
  /** What a screen reader says; it stands in the empty field too, where no `placeholder` does. */
  label: string;
  /** What stands there can't be used. */
  bad?: boolean;
  icon?: IconName;
  /** As high as the small buttons around it. */
  low?: boolean;
  /** Kept free at the right for a button of the caller's. */
  roomAfter?: number;
  ref?: React.Ref<TextInput>;
};

export const TextField = ({
  label,
  placeholder = label,
  icon,
  bad,
  low,
  roomAfter,
  style,
  ...input
}: Props) => (
  <View style={style}>
    <TextInput
      aria-label={label}
      aria-invalid={bad}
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
        bad && styles.bad,
      ]}
      {...input}
    />
    {!input.multiline && !input.value && (
      <View aria-hidden style={[styles.hint, icon && styles.besideIcon, { paddingRight: roomAfter ?? 16 }]}>
        {/* As large as what is typed. */}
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
  /** A field's own hint would be cut off where it is too long. */
  hint: { ...StyleSheet.absoluteFill, justifyContent: 'center', paddingLeft: 17, pointerEvents: 'none' },
  icon: { position: 'absolute', left: 16, top: 0, bottom: 0, justifyContent: 'center' },
});
