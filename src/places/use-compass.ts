import { useIsFocused } from 'expo-router';
import { useState } from 'react';
import { type CompassReading, compassOnGrant } from '@/core/places/compass';
import { useOnAppReturn } from '@/src/platform/app-state';
import { compass } from '@/src/platform/compass';
import { useOnChange } from '@/src/ui/use-on-change';
import { followCompass } from './follow-compass';

/** The compass while the screen is in focus, and a function that asks for permission to read it. */
export function useCompass(): [CompassReading, allow: () => void] {
  const [reading, setReading] = useState<CompassReading>({ state: 'starting' });
  const isFocused = useIsFocused();
  const [run, setRun] = useState(0);
  useOnChange([isFocused, run], () => (isFocused ? followCompass(compass, setReading) : undefined));
  const restart = () => setRun((count) => count + 1);

  // The user may have allowed it in the phone's settings meanwhile.
  useOnAppReturn(() => reading.state === 'permission' && restart());

  const allow = async () => {
    if (!(await compass.ask().catch(() => false))) return;
    setReading((now) => (now.state === 'live' ? now : { state: compassOnGrant(true, now.state) }));
    restart();
  };
  return [reading, allow];
}
