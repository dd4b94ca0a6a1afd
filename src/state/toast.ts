/** How long an "undo" toast stays. */
export const UNDO_MS = 6000;
const TOAST_MS = 1700;

/** The mounted component that shows toasts. */
export type ToastHost = {
  /** Returns a function that hides the toast. */
  show: (text: string, ms: number) => () => void;
  offer: (text: string, run: () => unknown, ms: number) => void;
  lift: (bottom: number | null) => void;
};

let host: ToastHost | null = null;
let lift: number | null = null;

/** Shows a short message, if a host is mounted. Returns a function that hides it. */
export function toast(text: string, ms = TOAST_MS): () => void {
  return (text && host?.show(text, ms)) || (() => {});
}

/** Shows a message with an "undo" button. `run` returns false if it couldn't undo. */
export function toastUndo(text: string, run: () => unknown, ms = UNDO_MS) {
  if (text) host?.offer(text, run, ms);
}

/** Raises the toasts above a screen's bottom controls; null resets them. */
export function setToastLift(bottom: number | null) {
  lift = bottom;
  host?.lift(bottom);
}

export function registerToastHost(next: ToastHost) {
  host = next;
  next.lift(lift);
  return () => {
    if (host === next) host = null;
  };
}
