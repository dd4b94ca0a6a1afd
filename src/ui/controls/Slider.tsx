import { useRef, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import { stepValue } from '@/core/shell/stepper';
import { adjustableProps } from '@/src/platform/adjustable';
import { color } from '@/src/ui/theme';

type Props = {
  value: number;
  min: number;
  max: number;
  /** 0 for a continuous slider. */
  step?: number;
  onChange: (value: number) => void;
  /** Called when the finger lifts, even if the value is unchanged. */
  onChangeEnd?: (value: number) => void;
  /** Puts the minimum at the right, as for the pages of a mushaf. */
  rtl?: boolean;
  tone?: 'aqua' | 'gold';
  label?: string;
  /** The value for screen readers. */
  valueText?: string;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

const THUMB = 22;

export function Slider(props: Props) {
  const { value, min, max, step = 1, onChange, onChangeEnd, rtl = false, disabled = false } = props;
  const { tone = 'aqua', label = '', valueText, style, testID } = props;
  const [width, setWidth] = useState(0);
  const last = useRef(value);
  const travel = Math.max(0, width - THUMB);
  const toward = (share: number) => (rtl ? 1 - share : share);
  const share = max > min ? Math.min(1, Math.max(0, (value - min) / (max - min))) : 0;
  const left = toward(share) * travel;

  const change = (wanted: number) => {
    const next = stepValue(wanted, min, max, step);
    if (next === last.current) return;
    last.current = next;
    onChange(next);
  };
  const put = ({ x }: { x: number }) => {
    const at = Math.min(1, Math.max(0, (x - THUMB / 2) / Math.max(1, travel)));
    change(min + toward(at) * (max - min));
  };
  // Starts without a minimum distance, so that neither the list nor the sheet around it can take the drag.
  const drag = Gesture.Pan()
    .runOnJS(true)
    .enabled(!disabled)
    .minDistance(0)
    .maxPointers(1)
    .shouldCancelWhenOutside(false)
    .onBegin((touch) => {
      last.current = value;
      put(touch);
    })
    .onUpdate(put)
    .onFinalize(() => onChangeEnd?.(last.current));

  return (
    <GestureDetector gesture={drag}>
      <View
        {...adjustableProps({
          label,
          now: value,
          min: min,
          max: max,
          step: step > 0 ? step : (max - min) / 20,
          text: valueText,
          onChange: (wanted) => {
            last.current = value;
            if (disabled) return;
            change(wanted);
            if (last.current !== value) onChangeEnd?.(last.current);
          },
        })}
        aria-disabled={disabled}
        testID={testID}
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
        style={[styles.slider, disabled && { opacity: 0.5 }, style]}
      >
        <View style={styles.track} />
        <View
          style={[
            styles.fill,
            { backgroundColor: color[tone] },
            rtl ? { left: left + THUMB / 2, right: THUMB / 2 } : { left: THUMB / 2, width: left },
          ]}
        />
        <View style={[styles.thumb, { left, backgroundColor: color[tone] }]} />
      </View>
    </GestureDetector>
  );
}

const bar = { position: 'absolute', height: 4, borderRadius: 2 } as const;

const styles = StyleSheet.create({
  slider: { height: 44, justifyContent: 'center', userSelect: 'none' },
  track: { ...bar, left: THUMB / 2, right: THUMB / 2, backgroundColor: color.glassEdge },
  fill: bar,
  thumb: {
    position: 'absolute',
    width: THUMB,
    height: THUMB,
    borderRadius: THUMB / 2,
    boxShadow: '0 2px 6px rgba(0, 0, 0, 0.4)',
  },
});
