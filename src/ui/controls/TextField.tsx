import { type StyleProp, StyleSheet, type TextInputProps, View, type ViewStyle } from 'react-native';
import { TextInput } from '@/src/platform/text-input';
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
  /** Kept free at the right for a button of the caller's. */
  roomAfter?: number;
  ref?: React.Ref<TextInput>;
};

export const TextField = ({ label, icon, bad, roomAfter, style, ...input }: Props) => (
  <View style={style}>
    <TextInput
      aria-label={label}
      aria-invalid={bad}
      placeholder={label}
      placeholderTextColor={color.cream3}
      selectionColor={color.aqua}
      clearButtonMode="while-editing"
      style={[
        styles.input,
        input.multiline && styles.lines,
        icon && styles.besideIcon,
        roomAfter !== undefined && { paddingRight: roomAfter },
        bad && styles.bad,
      ]}
      {...input}
    />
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
  lines: { paddingVertical: 13 },
  besideIcon: { paddingLeft: 46 },
  bad: { borderColor: color.error },
  icon: { position: 'absolute', left: 16, top: 0, bottom: 0, justifyContent: 'center' },
});
