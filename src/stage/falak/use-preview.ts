import { useContext, useEffect, useState } from 'react';
import type { Point } from '@/core/geometry';
import type { FardPrayer } from '@/core/prayer/terms';
import { type Dial, draggedMoment, type FalakPreview, tappedMoment } from '@/core/stage/falak/preview';
import { falakHourAngle } from '@/core/stage/falak/sky';
import { type FalakMoment, falakBeginMoment } from '@/core/stage/falak/view';
import { playHaptic } from '@/src/platform/haptics';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { ClockContext } from '@/src/ui/clock';
import { useStableCallbacks } from '@/src/ui/use-stable-callbacks';
import { useTimer } from '@/src/ui/use-timer';
import type { StageModel } from '../use-stage';
import { useGlide } from './use-glide';

/** How long a preview stays after a tap, and after the last move of the finger. */
const PREVIEW_MS = 6000;
/** How long the region is shown after a dive. */
const LANDED_MS = 10_000;

/** The last prayer whose beginning was shown: kept outside of the hook, so that a stage made anew doesn't repeat it. */
let lastPlayedKey = '';

type Options = {
  model: StageModel;
  /** Whether the falak is on screen. What it shows instead of now ends with it. */
  isLive: boolean;
  inRegion: boolean;
  reducedMotion: boolean;
};

/**
 * What the falak shows instead of now: the `preview` of a tapped prayer or a dragged hour, or the `moment` at which
 * a prayer begins. Each ends by itself.
 */
export function usePreview({ model, isLive, inRegion, reducedMotion }: Options) {
  const [preview, setPreview] = useState<FalakPreview | null>(null);
  const [moment, setMoment] = useState<FalakMoment | null>(null);
  const [isRingHeld, setRingHeld] = useState(false);
  const timer = useTimer();
  const { angle: glideAngle, glide, stop: stopGlide } = useGlide();

  const clock = useContext(ClockContext);
  const stageNow = () => model.viewAt(clock?.now() ?? new Date());
  const actions = useStableCallbacks({
    showPrayer: (prayer: FardPrayer) => {
      stopGlide();
      setMoment(null);
      const { context } = stageNow();
      setPreview({ kind: 'tap', id: Date.now(), at: tappedMoment(prayer, context, settings.read()) });
      timer.start(PREVIEW_MS, actions.backToNow);
    },
    holdRing: () => {
      stopGlide();
      setRingHeld(true);
    },
    releaseRing: () => setRingHeld(false),
    dragTo: (dial: Dial, point: Point) => {
      setMoment(null);
      timer.start(PREVIEW_MS, actions.backToNow);
      const { at, hourAngle, prayer } = draggedMoment(dial, point, stageNow().context.today.dhuhr);
      if (preview?.kind === 'drag' && Number(preview.at) === Number(at)) return;
      if (prayer) void playHaptic('tick');
      setPreview({ kind: 'drag', at, hourAngle });
    },
    stayForDive: () => timer.stop(),
    stayLanded: () => timer.start(LANDED_MS, actions.backToNow),
    backToNow: () => {
      timer.stop();
      setMoment(null);
      setPreview(null);
      if (preview?.kind !== 'drag' || reducedMotion) return;
      const { at, today } = stageNow().context;
      glide(preview.hourAngle, falakHourAngle(at, today.dhuhr));
    },
  });

  useEffect(() => {
    if (isLive) return;
    timer.stop();
    stopGlide();
    setPreview(null);
    setMoment(null);
    setRingHeld(false);
  }, [isLive, timer, stopGlide]);

  const begun = useView(
    (now) => {
      const gate = { inView: isLive, sheetUp: false, timesOpen: false, played: lastPlayedKey };
      return inRegion && !preview && !isRingHeld ? falakBeginMoment(model.viewAt(now).context, gate) : null;
    },
    [model, isLive, inRegion, preview, isRingHeld],
  );
  useEffect(() => {
    if (!begun) return;
    lastPlayedKey = begun.key;
    setMoment(begun);
  }, [begun]);

  return { preview, moment, glideAngle, ...actions };
}
