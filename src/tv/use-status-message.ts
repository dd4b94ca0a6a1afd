import { useEffect, useState } from 'react';
import { toast } from '@/src/state/toast';

export type ShowMessage = (text: string, ms?: number) => void;

const MESSAGE_MS = 6000;

/** Returns the current message, and a function that shows another one for a while. `first` stays until then. */
export function useStatusMessage(first: string): [string, ShowMessage] {
  const [message, setMessage] = useState({ text: first, ms: 0 });
  useEffect(() => {
    if (!message.ms) return;
    const timer = setTimeout(() => setMessage({ text: '', ms: 0 }), message.ms);
    return () => clearTimeout(timer);
  }, [message]);
  const showMessage: ShowMessage = (text, ms = MESSAGE_MS) => {
    setMessage({ text, ms });
    toast(text, Math.min(ms, MESSAGE_MS)); // the user may have scrolled the top out of sight
  };
  return [message.text, showMessage];
}
