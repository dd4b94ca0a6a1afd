import { useMemo } from 'react';
import { dialMarks, hourMarks, isBehindLabel } from '@/core/stage/falak/marks';
import type { FalakGem, FalakView } from '@/core/stage/falak/view';
import { settings } from '@/src/state/settings';
import type { FalakLayout } from './use-falak-layout';

type Day = { view: FalakView; gems: readonly FalakGem[]; sunrise: number };

/** Where the dial's marks and its Moon stand on the stage, with the bead at `hour`. All null while there is no dial. */
export function useDial(
  { render, fit, labelRoom, labelSize }: FalakLayout,
  { view, gems, sunrise }: Day,
  hour: number,
) {
  const { lat } = settings.use(({ location }) => location);
  const isShown = view.stage === 'dial' && fit.scale > 0;
  const marks = useMemo(
    () => (isShown ? dialMarks(render, fit, gems, sunrise, labelRoom, labelSize) : null),
    [isShown, render, fit, gems, sunrise, labelRoom, labelSize],
  );
  const current = gems.find(({ state }) => state === 'on');
  const movingMarks = useMemo(
    () => (isShown ? hourMarks(render, fit, hour, lat, current) : null),
    [isShown, render, fit, hour, lat, current],
  );
  const { moonIndex } = view;
  const moon = useMemo(() => {
    if (!marks) return null;
    const box = render.moon[moonIndex];
    return { ...box, index: moonIndex, isDim: isBehindLabel(box, fit, marks.labels, labelSize) };
  }, [marks, render, moonIndex, fit, labelSize]);
  return { isShown, marks, hourMarks: movingMarks, moon };
}
