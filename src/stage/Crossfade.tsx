import { type ReactNode, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { cubicBezier } from 'react-native-reanimated';
import { type Clock, ClockContext, makeClock, usePreviousMinute } from '@/src/ui/clock';
import { useReducedMotion } from '@/src/ui/display';
import { useTimer } from '@/src/ui/use-timer';

type Props<Value> = {
  value: Value;
  /** Crossfades when this changes. Otherwise a new value is shown at once. */
  changeKey?: string;
  children: (value: Value) => ReactNode;
};

/** As long as the picture behind the words takes to change to that of the next hour. */
const CROSSFADE_MS = 2500;

/** Centres its children, and crossfades to the new ones where they stand. */
export function Crossfade<Value>({ value, changeKey = String(value), children }: Props<Value>) {
  const reducedMotion = useReducedMotion();
  const minuteBefore = usePreviousMinute();
  const last = useRef(value);
  const [transition, setTransition] = useState<{
    changeKey: string;
    leaving: { value: Value; clock: Clock } | null;
  }>({
    changeKey,
    leaving: null,
  });
  if (transition.changeKey !== changeKey) {
    const before = reducedMotion ? null : minuteBefore();
    // Stops the clock for the old words, so that their countdown doesn't already count to what comes after.
    setTransition({ changeKey, leaving: before && { value: last.current, clock: makeClock(before) } });
  }
  const { leaving } = transition;

  const endTimer = useTimer();
  useEffect(() => {
    last.current = value;
  }, [value]);
  useEffect(() => {
    if (transition.leaving)
      endTimer.start(CROSSFADE_MS, () => setTransition({ ...transition, leaving: null }));
  }, [transition, endTimer]);
  return (
    <View style={styles.box}>
      {leaving && (
        <Animated.View aria-hidden pointerEvents="none" style={[styles.words, styles.leaving, LEAVES]}>
          <ClockContext value={leaving.clock}>{children(leaving.value)}</ClockContext>
        </Animated.View>
      )}
      <Animated.View style={[styles.words, leaving && COMES]}>{children(value)}</Animated.View>
    </View>
  );
}

const fade = (animationName: Record<string, { opacity: number }>) =>
  ({
    animationName,
    animationDuration: CROSSFADE_MS,
    animationTimingFunction: cubicBezier(0.45, 0, 0.55, 1),
    animationFillMode: 'both',
  }) as const;
// The old words are gone before the new ones appear: over each other neither could be read.
const LEAVES = fade({ '0%': { opacity: 1 }, '60%': { opacity: 0 }, '100%': { opacity: 0 } });
const COMES = fade({ '0%': { opacity: 0 }, '40%': { opacity: 0 }, '100%': { opacity: 1 } });

const styles = StyleSheet.create({
  box: { width: '100%' },
  words: { alignItems: 'center' },
  leaving: { position: 'absolute', top: 0, left: 0, right: 0 },
});
