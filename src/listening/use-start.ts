import { useRef, useState } from 'react';
import type { Began, Wanted } from '@/core/listening/ear';
import { useReturn } from '@/src/platform/app-state';
import { microphone } from '@/src/platform/microphone';
import type { ListenerEngine } from './ear';

/** Starts an ear, and knows whether it is about to, and whether the user keeps the microphone from the app. */
export function useStart(ear: ListenerEngine) {
  const [starting, setStarting] = useState(false);
  const [denied, setDenied] = useState(false);
  useReturn(async () => {
    if ((await microphone.access().catch(() => null)) === 'granted') setDenied(false);
  });
  const last = useRef(0);
  const start = async (wanted: Wanted): Promise<Began> => {
    last.current += 1;
    const own = last.current;
    setStarting(true);
    const began = await ear.start(wanted);
    if (own === last.current) setStarting(false);
    if (began !== 'left') setDenied(began === 'denied');
    return began;
  };
  return { start, starting, denied };
}
