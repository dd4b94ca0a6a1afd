import { useEffect, useMemo } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import { useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { type FalakGrab, type FalakGrabShape, falakGrabAt, falakRingLine } from '@/core/stage/falak/dial';
import type { DialMarks, HourMarks } from '@/core/stage/falak/marks';
import type { FalakRender } from '@/core/stage/falak/render';
import type { FalakFit } from '@/core/stage/world-fit';
import { useDrag } from '@/src/ui/use-drag';

/** A touch that moved less is a tap, however long it took. */
const TAP_SLOP = 6;
const TAP_MS = 60_000;

/** Points are those of the stage. `grab` is what the finger came down on; null beside the ring. */
type DialHandlers = {
  onGrab: () => void;
  onMove: (x: number, y: number) => void;
  onRelease: (grab: FalakGrab | null, x: number, y: number, isTap: boolean) => void;
};

/** Lets the user drag the bead along the ring, and tap anywhere. Other drags are left to the stage, which turns. */
export function useDialGesture(
  isLive: boolean,
  render: FalakRender,
  fit: FalakFit,
  marks: DialMarks | null,
  hourMarks: HourMarks | null,
  { onGrab, onMove, onRelease }: DialHandlers,
) {
  const ring = useSharedValue<number[]>([]);
  const targets = useSharedValue<Pick<FalakGrabShape, 'gems' | 'bead'> | null>(null);
  const touch = useSharedValue<{ grab: FalakGrab | null; x: number; y: number; moved: boolean }>({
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
    targets.value = isLive && gems && hourMarks ? { gems, bead: hourMarks.bead } : null;
  }, [targets, isLive, marks, hourMarks]);

  const drag = useDrag(
    {
      testID: 'home.falak.ring',
      enabled: isLive,
      owns: (travel, down) => {
        'worklet';
        const shape = targets.value;
        const grab = shape && falakGrabAt({ ...shape, ring: ring.value }, down.x, down.y);
        touch.value = { grab, x: down.x + travel.x, y: down.y + travel.y, moved: false };
        return grab !== null;
      },
      onTake: () => {
        'worklet';
        scheduleOnRN(onGrab);
      },
      onMove: (travel) => {
        'worklet';
        const { grab, x, y, moved } = touch.value;
        if (!moved && Math.hypot(travel.x, travel.y) <= TAP_SLOP) return;
        if (!moved) touch.value = { grab, x, y, moved: true };
        scheduleOnRN(onMove, x + travel.x, y + travel.y);
      },
      onRelease: (_, finished) => {
        'worklet';
        const { grab, x, y, moved } = touch.value;
        scheduleOnRN(onRelease, grab, x, y, finished && !moved);
      },
    },
    [isLive, ring, targets, touch, onGrab, onMove, onRelease],
  );
  return useMemo(() => {
    const tap = Gesture.Tap()
      .withTestId('home.falak.tap')
      .enabled(isLive)
      .maxDistance(TAP_SLOP)
      .maxDuration(TAP_MS)
      .onEnd(({ x, y }, finished) => {
        'worklet';
        if (!finished) return;
        const shape = targets.value;
        const grab = shape && falakGrabAt({ ...shape, ring: ring.value }, x, y);
        scheduleOnRN(onRelease, grab, x, y, true);
      });
    return Gesture.Race(drag, tap);
  }, [isLive, drag, ring, targets, onRelease]);
}
