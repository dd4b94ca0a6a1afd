import { useCallback, useContext, useEffect, useMemo, useState } from 'react';
import { iqamahOf } from '@/core/masjid/iqamah';
import { FARD, type FardPrayer } from '@/core/prayer/terms';
import {
  type FalakGrab,
  falakGemMoment,
  falakHourAngleAt,
  falakOnMoon,
  falakScrubTime,
  falakSnap,
} from '@/core/stage/falak/dial';
import { type FalakPreview, falakHome, SAMPLE_IQAMAH_MINUTES } from '@/core/stage/falak/home';
import { dialMarks, edgeMarks, hourMarks } from '@/core/stage/falak/marks';
import { FALAK, falakClipUrl } from '@/core/stage/falak/render';
import { falakHourAngle } from '@/core/stage/falak/sky';
import { FALAK_WINDOW_MS, type FalakMoment, falakBeginMoment } from '@/core/stage/falak/view';
import { useForeground } from '@/src/platform/app-state';
import { feel } from '@/src/platform/haptics';
import { settings } from '@/src/state/settings';
import { useView } from '@/src/state/use-view';
import { ClockContext } from '@/src/ui/clock';
import { useTextScale } from '@/src/ui/display';
import { useSteady } from '@/src/ui/steady';
import { useTimer } from '@/src/ui/use-timer';
import { StageAwake } from '../frame';
import type { AroundProps } from '../worlds';
import { clips, diveFolder, useRegion } from './region';
import { useDialGesture } from './use-dial-gesture';
import { useDive } from './use-dive';
import { useEarth } from './use-earth';
import { useFits } from './use-fits';
import { useGlide } from './use-glide';

/** The type size of the prayers' names. */
export const LABEL_SIZE = 15;
/** How long a previewed moment stays, also after the last move of a finger, and a landed dive. */
const PREVIEW_HOLD_MS = 6000;
const PREVIEW_DIVE_HOLD_MS = 10_000;
const MOON_CHIP_MS = 5000;

/** The beginning of a prayer that was shown last; it is shown once, also on a stage made anew. */
let played = '';

/** All that the falak shows, and what a finger does to it. */
export function useFalakHome({ frame, model, onStage, kept }: AroundProps) {
  const { reducedMotion } = frame;
  const live = [kept, onStage, useContext(StageAwake), useForeground()].every(Boolean);
  const labelType = useTextScale()(LABEL_SIZE);
  /** Wide pictures may be missing where upright ones are still on the device. */
  const [uprightOnly, setUprightOnly] = useState(false);
  const fits = useFits(frame, labelType, uprightOnly);
  const { render, fit, edgeFit, labelRoom } = fits;
  const region = useRegion(render.set, live);
  const folder = diveFolder(region, render.set);
  // A low stage has no room for the region's picture above the words.
  const inRegion = region !== null && !frame.compact;
  const { lat, lng } = settings.use(({ location }) => location);

  const [preview, setPreview] = useState<FalakPreview | null>(null);
  const [moment, setMoment] = useState<FalakMoment | null>(null);
  const [held, setHeld] = useState(false);
  const [hint, setHint] = useState(true);
  const [moonTold, setMoonTold] = useState(false);
  const back = useTimer();
  const moonBack = useTimer();
  const { angle: gliding, glide, stop: stopGlide } = useGlide();

  const home = useView(
    (now, _, i18n) => {
      const { context, eff, view } = model.at(now);
      const shown = falakHome(context, eff, i18n, { preview, moment, inRegion });
      // Outside of a preview the gems agree with the home's own rail.
      const stateOf = (prayer: FardPrayer) => view.rail.slots[FARD.indexOf(prayer)]?.state;
      const gems = shown.view.gems.map((gem) => ({
        ...gem,
        state: (preview ? undefined : stateOf(gem.prayer)) ?? gem.state,
      }));
      return { ...shown, gems };
    },
    [model, preview, moment, inRegion],
  );
  const { view, gems, sunrise, dive } = home;
  const dialShown = view.stage === 'dial' && fit.scale > 0;
  const hour = gliding ?? (preview?.kind === 'drag' ? preview.hourAngle : view.cityHourAngle);

  const marks = useMemo(
    () => (dialShown ? dialMarks(render, fit, gems, sunrise, labelRoom, labelType) : null),
    [dialShown, render, fit, gems, sunrise, labelRoom, labelType],
  );
  const running = gems.find(({ state }) => state === 'on');
  const moving = useMemo(
    () => (dialShown ? hourMarks(render, fit, hour, lat, running) : null),
    [dialShown, render, fit, hour, lat, running],
  );
  const earth = useEarth(render, view.earthFrame, home.earthNow, preview?.kind === 'drag');
  const diving = useDive(render, dive, view.prayer, folder, reducedMotion);
  const below = useMemo(
    () => edgeMarks(render, edgeFit, view.prayer, region, { lat, lng }),
    [render, edgeFit, view.prayer, region, lat, lng],
  );
  const edge = diving.landed ? below : null;
  // Words beside the dial make way for the Earth as soon as it comes nearer.
  const wordsBelow = diving.landed || (fits.column !== null && dive !== '');
  /** Where the place comes to stand by a dive. */
  const goal = below.city;
  const { moonIndex } = view;
  const moon = useMemo(
    () => (dialShown ? { ...render.moon[moonIndex], index: moonIndex } : null),
    [dialShown, render, moonIndex],
  );

  const clock = useContext(ClockContext);
  const present = () => model.at(clock?.now() ?? new Date());
  const actions = useSteady({
    tapGem: (prayer: FardPrayer) => {
      void feel('tick');
      setHint(false);
      setMoonTold(false);
      setMoment(null);
      stopGlide();
      const { context, eff } = present();
      const start = context.today[prayer];
      const iqamah = iqamahOf(prayer, start, eff);
      const at = falakGemMoment(
        start,
        iqamah?.inTime ? iqamah.at : null,
        SAMPLE_IQAMAH_MINUTES,
        FALAK_WINDOW_MS,
      );
      setPreview({ kind: 'tap', id: Date.now(), at });
      back.start(PREVIEW_HOLD_MS, actions.backToNow);
    },
    tapMoon: () => {
      void feel('tick');
      setHint(false);
      setMoonTold((told) => !told);
      moonBack.start(MOON_CHIP_MS, () => setMoonTold(false));
    },
    backToNow: () => {
      back.stop();
      setMoment(null);
      if (!preview) return;
      setPreview(null);
      if (reducedMotion || preview.kind === 'tap' || !dialShown) return;
      const { at, today } = present().context;
      glide(preview.hourAngle, falakHourAngle(at, today.dhuhr));
    },
    grabbed: () => {
      stopGlide();
      setHeld(true);
    },
    /** The bead follows the finger in whole minutes, and stops at each prayer. */
    moved: (x: number, y: number) => {
      if (fit.scale <= 0) return;
      setHint(false);
      setMoonTold(false);
      setMoment(null);
      const touched = falakHourAngleAt(render, (x - fit.left) / fit.scale, (y - fit.top) / fit.scale);
      const { hourAngle, prayer } = falakSnap(touched, gems);
      const { dhuhr } = present().context.today;
      const time = Number(falakScrubTime(hourAngle, dhuhr));
      const at = new Date(prayer ? time : Math.round(time / 60_000) * 60_000);
      back.start(PREVIEW_HOLD_MS, actions.backToNow);
      if (preview?.kind === 'drag' && Number(preview.at) === Number(at)) return;
      if (prayer) void feel('tick');
      setPreview({ kind: 'drag', at, hourAngle });
    },
    letGo: (grab: FalakGrab | null, x: number, y: number, tapped: boolean) => {
      setHeld(false);
      if (!tapped) actions.backToNow();
      else if (grab?.kind === 'gem') actions.tapGem(grab.prayer);
      else if (falakOnMoon(moon, fit, { x, y })) actions.tapMoon();
      else {
        setMoonTold(false);
        actions.backToNow();
      }
    },
  });
  /** Takes the upright pictures instead of the wide ones; false when they are the ones that don't come. */
  const turnUpright = useCallback(() => {
    setUprightOnly(true);
    return render !== FALAK;
  }, [render]);
  const gesture = useDialGesture(live, render, fit, marks, moving, actions);

  // Whatever was looked at ends with the look.
  useEffect(() => {
    if (live) return;
    back.stop();
    moonBack.stop();
    stopGlide();
    setPreview(null);
    setMoment(null);
    setMoonTold(false);
    setHeld(false);
    setUprightOnly(false);
  }, [live, back, moonBack, stopGlide]);

  const begun = useView(
    (now) => {
      const gate = { inView: live, sheetUp: false, timesOpen: false, played };
      return inRegion && !preview && !held ? falakBeginMoment(model.at(now).context, gate) : null;
    },
    [model, live, inRegion, preview, held],
  );
  useEffect(() => {
    if (!begun) return;
    played = begun.key;
    setMoonTold(false);
    setMoment(begun);
  }, [begun]);

  useEffect(() => {
    if (diving.landed) back.start(PREVIEW_DIVE_HOLD_MS, actions.backToNow);
    else if (dive) back.stop();
  }, [dive, diving.landed, back, actions]);

  const [next, current] = useView(
    (now) => {
      const { context } = model.at(now);
      return [context.next.prayer, context.current?.prayer ?? context.next.prayer];
    },
    [model],
  );
  useEffect(() => {
    if (!live || !inRegion || reducedMotion) return;
    const wanted = new Set<FardPrayer>([next, current, ...FARD]);
    clips.falakClipFetch([...wanted].map((prayer) => falakClipUrl(render, prayer, folder)));
  }, [live, inRegion, reducedMotion, next, current, render, folder]);

  const shown = useMemo(
    () => ({
      ...home,
      ...fits,
      wordsTop: wordsBelow ? fits.edgeFit.wordsTop : fits.fit.wordsTop,
      column: wordsBelow ? null : fits.column,
      reducedMotion,
      marks,
      moon,
      edge,
      goal,
      diving,
      earth,
      gesture,
      turnUpright,
      dragging: preview?.kind === 'drag',
      hint: hint && !preview && dialShown,
      moonChip: moonTold && moon ? home.moonDay : null,
      tapGem: actions.tapGem,
      tapMoon: actions.tapMoon,
      backToNow: actions.backToNow,
    }),
    [
      home,
      fits,
      wordsBelow,
      reducedMotion,
      marks,
      moon,
      edge,
      goal,
      diving,
      earth,
      gesture,
      turnUpright,
      preview,
      hint,
      dialShown,
      moonTold,
      actions,
    ],
  );
  return { shown, moving };
}

export type FalakHomeState = ReturnType<typeof useFalakHome>['shown'];
