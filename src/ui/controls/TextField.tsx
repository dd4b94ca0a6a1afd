import {
  type StyleProp,
  StyleSheet,
  TextInput,
  type TextInputProps,
  View,
  type ViewStyle,
} from 'react-native';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { color, font, tabular } from '@/src/ui/theme';

type Props = Omit<TextInputProps, 'placeholder' | 'style'> & {
  style?: StyleProp<ViewStyle>;
  /** Stands in the empty field, and is what a screen reader says. */
  label: string;
  icon?: IconName;
  ref?: React.Ref<TextInput>;
};

export const TextField = ({ label, icon, style, ...input }: Props) => (
  <View style={[styles.field, style]}>
    {icon && <Icon name={icon} size={20} color={color.cream3} />}
    <TextInput
      aria-label={label}
      placeholder={label}
      placeholderTextColor={color.cream3}
      selectionColor={color.aqua}
      clearButtonMode="while-editing"
      style={styles.input}
      {...input}
    />
  </View>
);

const styles = StyleSheet.create({
  field: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 52,
    paddingHorizontal: 16,
    borderRadius: 18,
    borderWidth: 1,
    borderColor: color.glassEdge,
    backgroundColor: color.glassHighlight,
  },
  input: {
    ...tabular,
    flex: 1,
    minWidth: 0,
    alignSelf: 'stretch',
    fontFamily: font.text,
    fontSize: 18,
    color: color.cream,
    outlineWidth: 0,
  },
});
