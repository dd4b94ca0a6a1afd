import { type PropsWithChildren, useState } from 'react';
import { type SharedValue, useAnimatedReaction } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { SHEET_AT_END } from '@/core/home/deck-pull';
import { PausedClock } from '@/src/ui/PausedClock';

type Props = PropsWithChildren<{
  /** How far the deck is pulled up, and how far it can be, in px. */
  lift: SharedValue<number>;
  range: number;
  /** How far the day panel is unfolded, from 0 to 1. */
  unfolded: SharedValue<number>;
}>;

/** Pauses the stage's clock while the open deck or day panel covers it, so that it doesn't re-render. */
export function PauseWhenCovered({ lift, range, unfolded, children }: Props) {
  const [covered, setCovered] = useState(false);
  useAnimatedReaction(
    () => unfolded.value >= 1 || lift.value >= range - SHEET_AT_END,
    (now, before) => {
      if (now !== before) scheduleOnRN(setCovered, now);
    },
    [range],
  );
  return <PausedClock paused={covered}>{children}</PausedClock>;
}
