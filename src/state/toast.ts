import { timeToAct } from '@/src/platform/time-to-act';

/** How long an "undo" toast stays. */
export const UNDO_MS = 6000;
const TOAST_MS = 1700;
/** How fast slow readers read, in letters a second. */
const READING_SPEED = 12;

/** A mounted component that shows toasts. */
export type ToastHost = {
  /** Returns a function that hides the toast. Screen readers have `heard` it if another host showed it before. */
  show: (text: string, ms: number, heard: boolean) => () => void;
  offer: (text: string, run: () => unknown, ms: number) => void;
  lift: (bottom: number | null) => void;
};

/** The last one lies over the others, and is the only one that shows toasts. */
const hosts: ToastHost[] = [];
let lift: number | null = null;

const nothing = () => {};

/** When the host on top goes away, the one below shows the last toast for the rest of its time. */
type Toast = { end: number; show: (host: ToastHost, left: number, heard: boolean) => void };
let last: Toast | null = null;

/** Whether a message shows that another one would replace. */
export const isToastShown = () => last !== null && Date.now() < last.end;

/** Shows a short message for `ms`, or longer if slow readers need it. Returns a function that hides it. */
export function toast(text: string, ms = TOAST_MS): () => void {
  if (!text) return nothing;
  let hide = nothing;
  const own = start(Math.max(ms, (text.length / READING_SPEED) * 1000), (host, left, heard) => {
    hide = host.show(text, left, heard);
  });
  return () => {
    if (last === own) last = null;
    hide();
  };
}

/** Shows a message with an "undo" button. `run` returns false if it couldn't undo. */
export function toastUndo(text: string, run: () => unknown, ms = UNDO_MS) {
  if (!text) return;
  const undo = () => {
    last = null;
    return run();
  };
  start(timeToAct(ms), (host, left) => host.offer(text, undo, left));
}

function start(ms: number, show: Toast['show']): Toast {
  last = { end: Date.now() + ms, show };
  showLast(false);
  return last;
}

function showLast(heard: boolean) {
  const host = hosts.at(-1);
  if (host && last && isToastShown()) last.show(host, last.end - Date.now(), heard);
}

/** Raises the toasts above a screen's bottom controls; null resets them. */
export function setToastLift(bottom: number | null) {
  lift = bottom;
  for (const host of hosts) host.lift(bottom);
}

/** Puts a host on top. Returns a function that takes it away; what it showed goes on below. */
export function registerToastHost(next: ToastHost) {
  hosts.push(next);
  next.lift(lift);
  return (heard = false) => {
    const wasOnTop = hosts.at(-1) === next;
    hosts.splice(hosts.indexOf(next), 1);
    if (wasOnTop) showLast(heard);
  };
}
