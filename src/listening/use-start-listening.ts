import { useRef, useState } from 'react';
import type { ListenRequest, StartResult } from '@/core/listening/listener-runner';
import { useOnAppReturn } from '@/src/platform/app-state';
import { microphone } from '@/src/platform/microphone';
import type { ListenerEngine } from './listener-engine';

/** Starts listening. Also tells whether it is starting, and whether the user has denied the microphone. */
export function useStartListening(engine: ListenerEngine) {
  const [starting, setStarting] = useState(false);
  const [denied, setDenied] = useState(false);
  useOnAppReturn(async () => {
    if ((await microphone.access().catch(() => null)) === 'granted') setDenied(false);
  });
  const last = useRef(0);
  const start = async (wanted: ListenRequest): Promise<StartResult> => {
    last.current += 1;
    const own = last.current;
    setStarting(true);
    const began = await engine.start(wanted);
    if (own === last.current) setStarting(false);
    if (began !== 'left') setDenied(began === 'denied');
    return began;
  };
  return { start, starting, denied };
}
