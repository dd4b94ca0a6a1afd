import { interpolate, type SharedValue, useAnimatedStyle } from 'react-native-reanimated';

type Props = {
  /** How far the deck is pulled up, and how far it can be, in px. */
  lift: SharedValue<number>;
  range: number;
  /** How far the day panel is unfolded, from 0 to 1. */
  unfolded: SharedValue<number>;
  /** Whether the day panel fills the screen. */
  isDayFull: boolean;
  tablet: boolean;
};

/** The styles by which the stage steps back while the deck comes up, and the bars while the day panel unfolds. */
export function useHomeFades({ lift, range, unfolded, isDayFull, tablet }: Props) {
  const stage = useAnimatedStyle(() => ({
    // Beside a tablet's deck a smaller stage would look like a framed picture.
    transform: [{ scale: interpolate(lift.value, [0, range], [1, tablet ? 1 : 0.93], 'clamp') }],
  }));
  return {
    stage,
    stageShade: useFadeStyle(lift, [0, range], [0, 0.62]),
    dots: useFadeStyle(lift, [0, 0.4 * range], [1, 0]),
    bars: useFadeStyle(unfolded, [0, 0.6], isDayFull ? [1, 0] : [1, 1]),
    // Dark enough to hide the hero's words, which a tablet's day panel doesn't cover whole.
    dayShade: useFadeStyle(unfolded, [0, 1], [0, 0.86]),
  };
}

/** An opacity that follows `motion`. */
const useFadeStyle = (motion: SharedValue<number>, range: [number, number], opacity: [number, number]) =>
  useAnimatedStyle(() => ({ opacity: interpolate(motion.value, range, opacity, 'clamp') }));
