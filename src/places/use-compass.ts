import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { type CompassReading, compassOnGrant } from '@/core/places/compass';
import { useOnAppReturn } from '@/src/platform/app-state';
import { compass } from '@/src/platform/compass';
import type { Compass } from '@/src/platform/compass.types';
import { followCompass } from './follow-compass';

/** The compass while the screen is in focus, and a function that asks for permission to read it. */
export function useCompass(): [CompassReading, allow: () => void] {
  const [reading, setReading] = useState<CompassReading>({ state: 'starting' });
  const [sensor, setSensor] = useState<Compass>(compass);
  useFocusEffect(useCallback(() => followCompass(sensor, setReading), [sensor]));
  /** Another object of the same sensor runs the effect again. */
  const restart = () => setSensor({ ...compass });

  // The user may have allowed it in the phone's settings meanwhile.
  useOnAppReturn(() => reading.state === 'permission' && restart());

  const allow = async () => {
    if (!(await compass.ask().catch(() => false))) return;
    setReading((now) => (now.state === 'live' ? now : { state: compassOnGrant(true, now.state) }));
    restart();
  };
  return [reading, allow];
}
