import { useContext, useEffect, useMemo, useState } from 'react';
import type { FardPrayer } from '@/core/prayer/terms';
import { type FalakGrab, falakOnMoon } from '@/core/stage/falak/dial';
import { falakHome, gemsAsOnRail } from '@/core/stage/falak/home';
import { edgeMarks } from '@/core/stage/falak/marks';
import { useIsInForeground } from '@/src/platform/app-state';
import { playHaptic } from '@/src/platform/haptics';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { useStableCallbacks } from '@/src/ui/use-stable-callbacks';
import { useStableValue } from '@/src/ui/use-stable-value';
import { StageActive } from '../world-frame';
import type { WorldProviderProps } from '../worlds';
import { useClipDownloads } from './dive-clips';
import { diveFolder, useRegion } from './region';
import { useDial } from './use-dial';
import { useDialGesture } from './use-dial-gesture';
import { useDive } from './use-dive';
import { useEarth } from './use-earth';
import { useFalakLayout } from './use-falak-layout';
import { useMoonChip } from './use-moon-chip';
import { usePreview } from './use-preview';

/** Brings together all that the falak shows, and handles the touches on it. */
export function useFalakHome({ frame, model, onStage, inRotation }: WorldProviderProps) {
  const { reducedMotion } = frame;
  const isLive = [inRotation, onStage, useContext(StageActive), useIsInForeground()].every(Boolean);
  const layout = useFalakLayout(frame, isLive);
  const { render, fit, edgeFit } = layout;
  const region = useRegion(render.set, isLive);
  const folder = diveFolder(region, render.set);
  // A low stage has no room for the region's picture above the words.
  const inRegion = region !== null && !frame.compact;
  useClipDownloads(model, render, folder, isLive && inRegion && !reducedMotion);

  const [needsHint, setNeedsHint] = useState(true);
  const { isShown: isMoonChipShown, toggle: toggleMoonChip, hide: hideMoonChip } = useMoonChip(isLive);
  const previewing = usePreview({ model, isLive, inRegion, reducedMotion });
  const { preview, moment, glideAngle, stayForDive, stayLanded } = previewing;
  useEffect(() => {
    if (moment) hideMoonChip();
  }, [moment, hideMoonChip]);

  const home = useView(
    (now, settings, i18n) => {
      const { context, view } = model.viewAt(now);
      const shown = falakHome(context, settings, i18n, { preview, moment, inRegion });
      const { gems } = shown.view;
      return { ...shown, gems: preview ? gems : gemsAsOnRail(gems, view.rail.slots) };
    },
    [model, preview, moment, inRegion],
  );
  const { view, gems, dive } = home;
  const isDragged = preview?.kind === 'drag';
  const hour = glideAngle ?? (isDragged ? preview.hourAngle : view.cityHourAngle);
  const dial = useDial(layout, home, hour);
  const earth = useEarth(render, view.earthFrame, home.earthNow, isDragged);

  const diving = useDive(render, dive, view.prayer, folder, reducedMotion);
  useEffect(() => {
    if (diving.landed) stayLanded();
    else if (dive) stayForDive();
  }, [dive, diving.landed, stayForDive, stayLanded]);
  const { lat, lng } = settings.use(({ location }) => location);
  const edge = useMemo(
    () => edgeMarks(render, edgeFit, view.prayer, region, { lat, lng }),
    [render, edgeFit, view.prayer, region, lat, lng],
  );
  // Words beside the dial make way for the Earth as soon as it comes nearer.
  const wordsBelow = diving.landed || (layout.column !== null && dive !== '');

  const touch = useStableCallbacks({
    tapGem: (prayer: FardPrayer) => {
      void playHaptic('tick');
      setNeedsHint(false);
      hideMoonChip();
      previewing.showPrayer(prayer);
    },
    tapMoon: () => {
      void playHaptic('tick');
      setNeedsHint(false);
      toggleMoonChip();
    },
    onGrab: previewing.holdRing,
    onMove: (x: number, y: number) => {
      if (fit.scale <= 0) return;
      setNeedsHint(false);
      hideMoonChip();
      previewing.dragTo({ render, fit, gems }, { x, y });
    },
    onRelease: (grab: FalakGrab | null, x: number, y: number, isTap: boolean) => {
      previewing.releaseRing();
      if (!isTap) previewing.backToNow();
      else if (grab?.kind === 'gem') touch.tapGem(grab.prayer);
      else if (falakOnMoon(dial.moon, fit, { x, y })) touch.tapMoon();
      else {
        hideMoonChip();
        previewing.backToNow();
      }
    },
  });
  const gesture = useDialGesture(isLive, render, fit, dial.marks, dial.hourMarks, touch);

  const shown = useUnchanged({
    ...home,
    ...layout,
    wordsTop: wordsBelow ? edgeFit.wordsTop : fit.wordsTop,
    column: wordsBelow ? null : layout.column,
    reducedMotion,
    marks: dial.marks,
    moon: dial.moon,
    edge: diving.landed ? edge : null,
    /** Where a dive brings the user's place. */
    goal: edge.city,
    diving,
    earth,
    gesture,
    isDragged,
    hint: needsHint && !preview && dial.isShown,
    moonChip: isMoonChipShown && dial.moon ? home.moonDay : null,
    tapGem: touch.tapGem,
    tapMoon: touch.tapMoon,
    backToNow: previewing.backToNow,
  });
  return { shown, hourMarks: dial.hourMarks };
}

export type FalakHomeState = ReturnType<typeof useFalakHome>['shown'];

/** Returns the same record until one of its fields changes, so that components that read it don't re-render. */
function useUnchanged<Fields extends object>(record: Fields): Fields {
  return useStableValue(record, Object.values(record));
}
