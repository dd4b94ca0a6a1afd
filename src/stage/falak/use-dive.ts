import { useEffect, useMemo, useRef, useState } from 'react';
import {
  cancelAnimation,
  Easing,
  type SharedValue,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import type { FardPrayer } from '@/core/prayer/terms';
import { falakClipNotPlayed } from '@/core/stage/falak/clips';
import { type FalakRender, falakClipUrl, falakHoldUrl } from '@/core/stage/falak/render';
import { useStableCallbacks } from '@/src/ui/use-stable-callbacks';
import { useTimer } from '@/src/ui/use-timer';
import { clips } from './dive-clips';

/** How long a dive waits for the picture that it ends on, and for its clip. */
const HOLD_WAIT_MS = 5000;
const CLIP_WAIT_MS = 3000;
/** How long the way back to the dial takes. */
const RETURN_MS = 500;

/** The animations of a dive. Each runs from 0 to 1. */
export type DiveMotion = {
  /** The zoom into the Earth's picture, where there is no clip. */
  zoom: SharedValue<number>;
  /** Fades in the picture that the dive ends on. */
  hold: SharedValue<number>;
  /** Fades in the clip. */
  clipIn: SharedValue<number>;
  /** Moves the clip from the dial's place to that of the last picture. */
  travel: SharedValue<number>;
};

/**
 * Dives from the dial into a region: plays the clip of `prayer`, or zooms in if the clip isn't downloaded. Another
 * `dive` starts a new dive; "" returns to the dial.
 */
export function useDive(
  render: FalakRender,
  dive: string,
  prayer: FardPrayer,
  folder: string,
  reducedMotion: boolean,
) {
  const [zoom, hold, clipIn, travel] = [
    useSharedValue(0),
    useSharedValue(0),
    useSharedValue(0),
    useSharedValue(0),
  ];
  const motion = useMemo<DiveMotion>(() => ({ zoom, hold, clipIn, travel }), [zoom, hold, clipIn, travel]);
  const [landedDive, setLandedDive] = useState('');
  const [clipUri, setClipUri] = useState<string | null>(null);
  /** The picture that the dive ends on. It stays until it has faded out. */
  const [holdPicture, setHoldPicture] = useState<{ dive: string; url: string } | null>(null);
  const onHoldReady = useRef(() => {});
  const removeTimer = useTimer();

  const { land, zoomIn } = useStableCallbacks({
    land: () => {
      hold.value = 1;
      setClipUri(null);
      setLandedDive(dive);
    },
    zoomIn: (clipError?: string) => {
      if (clipError) falakClipNotPlayed(clipError);
      setClipUri(null);
      zoom.value = withTiming(1, { duration: 1400, easing: Easing.in(Easing.cubic) });
      const fadeIn = withTiming(1, { duration: 800, easing: Easing.inOut(Easing.ease) }, (finished) => {
        if (finished) scheduleOnRN(land);
      });
      hold.value = withDelay(700, fadeIn);
    },
  });

  useEffect(() => {
    clipIn.value = 0;
    travel.value = 0;
    if (!dive) {
      const duration = reducedMotion ? 0 : RETURN_MS;
      hold.value = withTiming(0, { duration });
      zoom.value = withTiming(0, { duration });
      removeTimer.start(duration, () => setHoldPicture(null));
      return;
    }
    let isCancelled = false;
    removeTimer.stop();
    hold.value = 0;
    zoom.value = 0;
    setHoldPicture({ dive, url: falakHoldUrl(render, prayer, folder) });
    const ready = new Promise<void>((done) => {
      onHoldReady.current = done;
      setTimeout(done, HOLD_WAIT_MS);
    });
    const clip = reducedMotion
      ? null
      : clips.falakClipWait(falakClipUrl(render, prayer, folder), CLIP_WAIT_MS);
    void Promise.all([clip, ready]).then(([uri]) => {
      if (isCancelled) return;
      if (reducedMotion) land();
      else if (uri) setClipUri(uri);
      else zoomIn();
    });
    return () => {
      isCancelled = true;
      cancelAnimation(zoom);
      cancelAnimation(hold);
      setClipUri(null);
      setLandedDive('');
    };
  }, [render, dive, prayer, folder, reducedMotion, zoom, hold, clipIn, travel, removeTimer, land, zoomIn]);

  const isLanded = dive !== '' && landedDive === dive;
  return useMemo(
    () => ({
      motion,
      holdPicture,
      clipUri,
      landed: isLanded,
      /** Call this when the last picture has been loaded, or can't be. */
      onHoldReady: () => onHoldReady.current(),
      onClipLanded: land,
      onClipFailed: zoomIn,
    }),
    [motion, holdPicture, clipUri, isLanded, land, zoomIn],
  );
}
