import { type ReactNode, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { cubicBezier } from 'react-native-reanimated';
import { type Clock, ClockContext, makeClock, useMinuteBefore } from '@/src/ui/clock';
import { useReducedMotion } from '@/src/ui/display';
import { useTimer } from '@/src/ui/use-timer';

type Props<Of> = {
  value: Of;
  /** Which words these are. Under the same name they change at once. */
  changeKey?: string;
  children: (of: Of) => ReactNode;
};

/** As long as the picture behind the words needs to turn into that of the next hour. */
const DISSOLVE_MS = 2500;

/** Words in the middle of their box, which turn into others softly and where they stand. */
export function Crossfade<Of>({ value, changeKey = String(value), children }: Props<Of>) {
  const reducedMotion = useReducedMotion();
  const minuteBefore = useMinuteBefore();
  const last = useRef(value);
  const [turn, setTurn] = useState<{ name: string; leaving: { of: Of; clock: Clock } | null }>({
    name: changeKey,
    leaving: null,
  });
  if (turn.name !== changeKey) {
    const before = reducedMotion ? null : minuteBefore();
    // For the words that leave time stands still, so a countdown doesn't begin to tell of what comes.
    setTurn({ name: changeKey, leaving: before && { of: last.current, clock: makeClock(before) } });
  }
  const { leaving } = turn;

  const end = useTimer();
  useEffect(() => {
    last.current = value;
  }, [value]);
  useEffect(() => {
    if (turn.leaving) end.start(DISSOLVE_MS, () => setTurn({ ...turn, leaving: null }));
  }, [turn, end]);
  return (
    <View style={styles.box}>
      {leaving && (
        <Animated.View aria-hidden pointerEvents="none" style={[styles.words, styles.leaving, LEAVES]}>
          <ClockContext value={leaving.clock}>{children(leaving.of)}</ClockContext>
        </Animated.View>
      )}
      <Animated.View style={[styles.words, leaving && COMES]}>{children(value)}</Animated.View>
    </View>
  );
}

const fade = (animationName: Record<string, { opacity: number }>) =>
  ({
    animationName,
    animationDuration: DISSOLVE_MS,
    animationTimingFunction: cubicBezier(0.45, 0, 0.55, 1),
    animationFillMode: 'both',
  }) as const;
// Both at full strength in the middle would be read as neither.
const LEAVES = fade({ '0%': { opacity: 1 }, '60%': { opacity: 0 }, '100%': { opacity: 0 } });
const COMES = fade({ '0%': { opacity: 0 }, '40%': { opacity: 0 }, '100%': { opacity: 1 } });

const styles = StyleSheet.create({
  box: { width: '100%' },
  words: { alignItems: 'center' },
  leaving: { position: 'absolute', top: 0, left: 0, right: 0 },
});
