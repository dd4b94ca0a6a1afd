import { type ReactNode, useEffect, useRef } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { isLongRange, stepValue } from '@/core/shell/stepper';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { LiveText } from '@/src/ui/LiveRegion';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { StepButton } from './StepButton';

type Props = {
  value: number;
  min: number;
  max: number;
  step?: number;
  /** Return false to refuse the new value: the next step then starts from the current one. */
  onChange: (value: number) => unknown;
  format?: (value: number) => string;
  label: string;
  /** Shown between the buttons instead of the value. */
  middle?: ReactNode;
  /** Buttons without ring and fill. */
  plain?: boolean;
  style?: StyleProp<ViewStyle>;
};

export function Stepper({ value, min, max, step = 1, onChange, format, label, middle, plain, style }: Props) {
  const i18n = useI18n();
  // A fast hold steps again before the parent has passed the new value.
  const latest = useRef(value);
  useEffect(() => {
    latest.current = value;
  });
  const button = (way: 1 | -1) => (
    <StepButton
      aria-label={i18n.t(way > 0 ? 'kit.stepper.more' : 'kit.stepper.less', { label })}
      hitSlop={4}
      long={isLongRange(min, max, step)}
      disabled={way > 0 ? value >= max : value <= min}
      onStep={(stride) => {
        const next = stepValue(latest.current + way * step * stride, min, max, step);
        if (next === latest.current) return false;
        latest.current = next;
        if (onChange(next) !== false) return;
        latest.current = value;
        return false;
      }}
      style={[styles.button, !plain && styles.ring]}
      pressedStyle={styles.pressed}
    >
      <Icon name={way > 0 ? 'plus' : 'minus'} size={20} color={color.aqua} />
    </StepButton>
  );
  const shown = format ? format(value) : i18n.number(value);
  return (
    <View style={[styles.row, style]}>
      {button(-1)}
      {middle ?? (
        <LiveText numberOfLines={1} aria-label={`${label}: ${shown}`} style={[text.figure, styles.value]}>
          {shown}
        </LiveText>
      )}
      {button(1)}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  button: { width: 44, height: 44, borderRadius: 22, alignItems: 'center', justifyContent: 'center' },
  ring: { borderWidth: 1, borderColor: color.glassEdge, backgroundColor: color.glassHighlight },
  pressed: { backgroundColor: color.aquaGlow },
  value: { minWidth: 64, textAlign: 'center' },
});
