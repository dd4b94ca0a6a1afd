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
import { useSteady } from '@/src/ui/steady';
import { useTimer } from '@/src/ui/use-timer';
import { clips } from './region';

/** The longest waits for the picture that the dive ends on, and for its clip. */
const HOLD_WAIT_MS = 5000;
const CLIP_WAIT_MS = 3000;
const UNWIND_MS = 500;

/** Each runs from 0 to 1. */
export type DiveMotion = {
  /** Into the Earth's picture, where there is no clip. */
  zoom: SharedValue<number>;
  /** How far the last picture has come in. */
  hold: SharedValue<number>;
  clipIn: SharedValue<number>;
  /** The clip's way from the dial's place to that of the last picture. */
  travel: SharedValue<number>;
};

/** The way down to a region, by its clip or by a zoom, and back. `dive` names it; "" for none. */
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
  const [landed, setLanded] = useState('');
  const [playing, setPlaying] = useState<string | null>(null);
  /** Stays while it fades out. */
  const [picture, setPicture] = useState<{ dive: string; url: string } | null>(null);
  const holdReady = useRef(() => {});
  const fading = useTimer();

  const { land, sink } = useSteady({
    land: () => {
      hold.value = 1;
      setPlaying(null);
      setLanded(dive);
    },
    sink: (why?: string) => {
      if (why) falakClipNotPlayed(why);
      setPlaying(null);
      zoom.value = withTiming(1, { duration: 1400, easing: Easing.in(Easing.cubic) });
      const coming = withTiming(1, { duration: 800, easing: Easing.inOut(Easing.ease) }, (finished) => {
        if (finished) scheduleOnRN(land);
      });
      hold.value = withDelay(700, coming);
    },
  });

  useEffect(() => {
    clipIn.value = 0;
    travel.value = 0;
    if (!dive) {
      const duration = reducedMotion ? 0 : UNWIND_MS;
      hold.value = withTiming(0, { duration });
      zoom.value = withTiming(0, { duration });
      fading.start(duration, () => setPicture(null));
      return;
    }
    let over = false;
    fading.stop();
    hold.value = 0;
    zoom.value = 0;
    setPicture({ dive, url: falakHoldUrl(render, prayer, folder) });
    const ready = new Promise<void>((done) => {
      holdReady.current = done;
      setTimeout(done, HOLD_WAIT_MS);
    });
    const clip = reducedMotion
      ? null
      : clips.falakClipWait(falakClipUrl(render, prayer, folder), CLIP_WAIT_MS);
    void Promise.all([clip, ready]).then(([uri]) => {
      if (over) return;
      if (reducedMotion) land();
      else if (uri) setPlaying(uri);
      else sink();
    });
    return () => {
      over = true;
      cancelAnimation(zoom);
      cancelAnimation(hold);
      setPlaying(null);
      setLanded('');
    };
  }, [render, dive, prayer, folder, reducedMotion, zoom, hold, clipIn, travel, fading, land, sink]);

  const isLanded = dive !== '' && landed === dive;
  return useMemo(
    () => ({
      motion,
      picture,
      playing,
      landed: isLanded,
      /** The last picture has come, or won't. */
      holdReady: () => holdReady.current(),
      clipLanded: land,
      clipInstead: sink,
    }),
    [motion, picture, playing, isLanded, land, sink],
  );
}
