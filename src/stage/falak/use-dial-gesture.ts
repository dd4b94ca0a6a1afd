import { useEffect, useMemo } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import { useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { type FalakGrab, type FalakGrabShape, falakGrabAt, falakRingLine } from '@/core/stage/falak/dial';
import type { DialMarks, HourMarks } from '@/core/stage/falak/marks';
import type { FalakRender } from '@/core/stage/falak/render';
import type { FalakFit } from '@/core/stage/world-fit';
import { useDrag } from '@/src/ui/use-drag';

/** A touch that moved less is a tap, however long it lasted. */
const TAP_SLOP = 6;
const TAP_MS = 60_000;

type Hand = {
  grabbed: () => void;
  /** To this point of the stage. */
  moved: (x: number, y: number) => void;
  letGo: (grab: FalakGrab | null, x: number, y: number, tapped: boolean) => void;
};

/** A finger on the ring turns the day; anywhere else the stage turns, and a tap is told with what it hit. */
export function useDialGesture(
  live: boolean,
  render: FalakRender,
  fit: FalakFit,
  marks: DialMarks | null,
  moving: HourMarks | null,
  { grabbed, moved, letGo }: Hand,
) {
  const ring = useSharedValue<number[]>([]);
  const touchable = useSharedValue<Pick<FalakGrabShape, 'gems' | 'bead'> | null>(null);
  const hand = useSharedValue<{ grab: FalakGrab | null; x: number; y: number; moved: boolean }>({
    grab: null,
    x: 0,
    y: 0,
    moved: false,
  });
  useEffect(() => {
    ring.value = falakRingLine(render, fit);
  }, [ring, render, fit]);
  useEffect(() => {
    const gems = marks?.gems.map(({ prayer, x, y }) => ({ prayer, x, y }));
    touchable.value = live && gems && moving ? { gems, bead: moving.bead } : null;
  }, [touchable, live, marks, moving]);

  const drag = useDrag(
    {
      testID: 'home.falak.ring',
      enabled: live,
      owns: (travel, down) => {
        'worklet';
        const shape = touchable.value;
        const grab = shape && falakGrabAt({ ...shape, ring: ring.value }, down.x, down.y);
        hand.value = { grab, x: down.x + travel.x, y: down.y + travel.y, moved: false };
        return grab !== null;
      },
      onTake: () => {
        'worklet';
        scheduleOnRN(grabbed);
      },
      onMove: (travel) => {
        'worklet';
        const { grab, x, y, moved: before } = hand.value;
        if (!before && Math.hypot(travel.x, travel.y) <= TAP_SLOP) return;
        if (!before) hand.value = { grab, x, y, moved: true };
        scheduleOnRN(moved, x + travel.x, y + travel.y);
      },
      onRelease: (_, finished) => {
        'worklet';
        const { grab, x, y, moved: dragged } = hand.value;
        scheduleOnRN(letGo, grab, x, y, finished && !dragged);
      },
    },
    [live, ring, touchable, hand, grabbed, moved, letGo],
  );
  return useMemo(() => {
    const tap = Gesture.Tap()
      .withTestId('home.falak.tap')
      .enabled(live)
      .maxDistance(TAP_SLOP)
      .maxDuration(TAP_MS)
      .onEnd(({ x, y }, finished) => {
        'worklet';
        if (!finished) return;
        const shape = touchable.value;
        const grab = shape && falakGrabAt({ ...shape, ring: ring.value }, x, y);
        scheduleOnRN(letGo, grab, x, y, true);
      });
    return Gesture.Race(drag, tap);
  }, [live, drag, ring, touchable, letGo]);
}
