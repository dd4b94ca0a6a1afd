import { type ReactNode, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { cubicBezier } from 'react-native-reanimated';
import { useRested } from '@/src/ui/clock';
import { useReducedMotion } from '@/src/ui/display';
import { useTimer } from '@/src/ui/use-timer';

type Props<Of> = {
  of: Of;
  /** Which words these are. Under the same name they change at once, as the minutes of a countdown do. */
  name?: string;
  children: (of: Of) => ReactNode;
};

/** As long as the picture behind the words needs to turn into that of the next hour. */
const DISSOLVE_MS = 2500;

/** Words in the middle of their box, which turn into others softly and where they stand. */
export function Dissolve<Of>({ of, name = String(of), children }: Props<Of>) {
  const still = useReducedMotion();
  const rested = useRested();
  const last = useRef(of);
  const [turn, setTurn] = useState<{ name: string; from: Of | null }>({ name, from: null });
  if (turn.name !== name) setTurn({ name, from: still || rested() ? null : last.current });

  const end = useTimer();
  useEffect(() => {
    last.current = of;
  }, [of]);
  useEffect(() => {
    if (turn.from !== null) end.start(DISSOLVE_MS, () => setTurn({ ...turn, from: null }));
  }, [turn, end]);
  return (
    <View style={styles.box}>
      {turn.from !== null && (
        <Animated.View aria-hidden pointerEvents="none" style={[styles.words, styles.leaving, LEAVES]}>
          {children(turn.from)}
        </Animated.View>
      )}
      <Animated.View style={[styles.words, turn.from !== null && COMES]}>{children(of)}</Animated.View>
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
