import { useEffect, useEffectEvent, useRef } from 'react';
import { Pressable, type PressableProps, type StyleProp, type ViewStyle } from 'react-native';
import { HOLD_START_MS, holdPace } from '@/core/shell/stepper';

/** Changes the value by so many steps. Returns false at a limit. `repeating` is true while the button is held. */
type OnStep = (stride: number, repeating: boolean) => unknown;

type Props = Omit<PressableProps, 'style' | 'onPress'> & {
  onStep: OnStep;
  /** For long ranges: a long hold then changes the value in tens. */
  long?: boolean;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
  pressedStyle?: StyleProp<ViewStyle>;
};

/** A plus or minus button. A press is one step; holding it repeats the step, faster and faster. */
export function StepButton({ onStep, long, disabled = false, style, pressedStyle, ...button }: Props) {
  const { release, ...press } = useHoldRepeat(onStep, long);
  const stop = useEffectEvent(release);
  useEffect(() => {
    if (disabled) stop();
  }, [disabled]);
  return (
    <Pressable
      role="button"
      {...button}
      {...press}
      disabled={disabled}
      style={({ pressed }) => [style, pressed && pressedStyle, disabled && { opacity: 0.35 }]}
    />
  );
}

function useHoldRepeat(onStep: OnStep, long = false) {
  const hold = useRef({ timer: undefined as ReturnType<typeof setTimeout> | undefined, repeated: false });
  const latest = useRef(onStep);
  useEffect(() => {
    latest.current = onStep;
  });

  const release = () => clearTimeout(hold.current.timer);
  useEffect(() => () => clearTimeout(hold.current.timer), []);

  const onPressIn = () => {
    release();
    hold.current.repeated = false;
    const from = Date.now() + HOLD_START_MS;
    const tick = () => {
      hold.current.repeated = true;
      const { everyMs, stride } = holdPace(Date.now() - from, long);
      if (latest.current(stride, true) !== false) hold.current.timer = setTimeout(tick, everyMs);
    };
    hold.current.timer = setTimeout(tick, HOLD_START_MS);
  };
  const onPress = () => {
    release();
    if (!hold.current.repeated) latest.current(1, false);
    hold.current.repeated = false;
  };
  return { onPressIn, onPressOut: release, onPress, release };
}
