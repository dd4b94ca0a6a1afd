import { Fragment } from 'react';
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Text } from '@/src/platform/text';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

/** The greatest font scale for the labels of segments. */
export const SEGMENT_LABEL_MAX_SCALE = 1.3;

type Props<Value> = {
  options: readonly { value: Value; label: string; icon?: IconName }[];
  value: Value;
  onChange: (value: Value) => void;
  /** Names the whole group for screen readers. */
  label: string;
  style?: StyleProp<ViewStyle>;
};

export const Segmented = <Value extends string | number | boolean | null>({
  options,
  value: chosen,
  onChange,
  label,
  style,
}: Props<Value>) => (
  <View role="radiogroup" aria-label={label} style={[styles.group, style]}>
    {options.map(({ value, label, icon }, at) => {
      const on = value === chosen;
      const tint = on ? color.aqua : color.cream2;
      return (
        <Fragment key={String(value)}>
          {at > 0 && <View style={styles.rule} />}
          <Pressable
            role="radio"
            aria-label={label}
            aria-checked={on}
            onPress={() => on || onChange(value)}
            style={({ pressed }) => [styles.segment, on && styles.on, pressed && styles.pressed]}
          >
            {icon && (
              <View style={styles.icon}>
                <Icon name={icon} size={18} color={tint} />
              </View>
            )}
            <Text
              numberOfLines={2}
              maxFontSizeMultiplier={SEGMENT_LABEL_MAX_SCALE}
              style={[text.chip, styles.label, { color: tint }]}
            >
              {label}
            </Text>
          </Pressable>
        </Fragment>
      );
    })}
  </View>
);

const styles = StyleSheet.create({
  group: {
    flexDirection: 'row',
    borderRadius: 16,
    borderWidth: 1,
    borderColor: color.glassEdge,
    overflow: 'hidden',
  },
  rule: { width: 1, backgroundColor: color.glassEdge },
  segment: {
    flex: 1,
    minHeight: 46,
    paddingVertical: 6,
    paddingHorizontal: 8,
    gap: 6,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
  },
  on: { backgroundColor: 'rgba(111, 224, 239, 0.14)' },
  icon: { flexShrink: 0 },
  pressed: { opacity: 0.7 },
  label: { flexShrink: 1, textAlign: 'center' },
});
