import { Pressable, StyleSheet } from 'react-native';
import Animated from 'react-native-reanimated';
import { useReducedMotion } from '@/src/ui/display';
import { color } from '@/src/ui/theme';

type Props = {
  on: boolean;
  /** The parent changes `on`. Without this handler the switch is disabled. */
  onPress?: () => void;
  label: string;
  testID?: string;
};

export const Switch = ({ on, onPress, label, testID }: Props) => (
  <Pressable
    role="switch"
    aria-label={label}
    aria-checked={on}
    aria-disabled={!onPress}
    disabled={!onPress}
    onPress={onPress}
    testID={testID}
    style={[styles.touch, !onPress && { opacity: 0.6 }]}
  >
    <SwitchTrack on={on} />
  </Pressable>
);

/** Only the look of a switch, for a row that acts as the switch. */
export function SwitchTrack({ on }: { on: boolean }) {
  const transitionDuration = useReducedMotion() ? 0 : 160;
  return (
    <Animated.View
      style={[
        styles.track,
        on && styles.trackOn,
        { transitionProperty: 'backgroundColor', transitionDuration },
      ]}
    >
      <Animated.View
        style={[
          styles.knob,
          {
            backgroundColor: on ? color.night : color.cream2,
            transform: [{ translateX: on ? TRAVEL : 0 }],
          },
          { transitionProperty: ['transform', 'backgroundColor'], transitionDuration },
        ]}
      />
    </Animated.View>
  );
}

const TRAVEL = 20;
/** Enlarges the touch area by this much on each side, without taking space. */
export const SWITCH_REACH = 8;

const styles = StyleSheet.create({
  touch: { padding: SWITCH_REACH, margin: -SWITCH_REACH },
  track: {
    width: 50,
    height: 30,
    padding: 3,
    borderRadius: 15,
    borderWidth: 1,
    borderColor: color.glassEdge,
    backgroundColor: color.glassHighlight,
  },
  trackOn: { backgroundColor: color.aqua, borderColor: color.aqua },
  knob: { width: 22, height: 22, borderRadius: 11 },
});
