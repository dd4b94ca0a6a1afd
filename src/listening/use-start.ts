import { useState } from 'react';
import type { Began, Wanted } from '@/core/listening/ear';
import { useReturn } from '@/src/platform/app-state';
import { microphone } from '@/src/platform/microphone';
import type { OwnEar } from './ear';

/** Starts an ear, and knows whether it is about to, and whether the user keeps the microphone from the app. */
export function useStart(ear: OwnEar) {
  const [starting, setStarting] = useState(false);
  const [denied, setDenied] = useState(false);
  useReturn(async () => {
    if ((await microphone.access().catch(() => null)) === 'granted') setDenied(false);
  });
  const start = async (wanted: Wanted): Promise<Began> => {
    setStarting(true);
    const began = await ear.start(wanted);
    if (began !== 'left') {
      setStarting(false);
      setDenied(began === 'denied');
    }
    return began;
  };
  return { start, starting, denied };
}
