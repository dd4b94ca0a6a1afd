/** How long an offer to undo stands. */
export const UNDO_MS = 6000;
const TOAST_MS = 1700;

/** What the toast host can do; present only while one is on screen. */
export type ToastHost = {
  /** Gives the way to take it back, as long as it stands. */
  say: (text: string, ms: number) => () => void;
  offer: (text: string, run: () => unknown, ms: number) => void;
  lift: (bottom: number | null) => void;
};

let host: ToastHost | null = null;
let lift: number | null = null;

/** Shows a short message; without a host nothing happens. What it gives takes the message back. */
export function toast(text: string, ms = TOAST_MS): () => void {
  return (text && host?.say(text, ms)) || (() => {});
}

/** Offers to undo. `run` answers false when it could not put things back. */
export function toastUndo(text: string, run: () => unknown, ms = UNDO_MS) {
  if (text) host?.offer(text, run, ms);
}

/** Raises the toasts above a screen's own bottom controls; null gives them back their place. */
export function setToastLift(bottom: number | null) {
  lift = bottom;
  host?.lift(bottom);
}

export function mountToasts(next: ToastHost) {
  host = next;
  next.lift(lift);
  return () => {
    if (host === next) host = null;
  };
}
