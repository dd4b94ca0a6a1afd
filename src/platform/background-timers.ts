const due = new Map<number, { at: number; run: () => void }>();
let last = 0;

function fire(timer: number) {
  const found = due.get(timer);
  due.delete(timer);
  found?.run();
}

/** Timers that also work while the screen is off, as long as a sound plays. */
export const backgroundTimers = {
  set(run: () => void, ms: number) {
    last += 1;
    due.set(last, { at: Date.now() + ms, run });
    setTimeout(fire, ms, last);
    return last;
  },
  clear: (timer: number) => void due.delete(timer),
};

/** Call this on each event of a player: while the screen is off a phone pauses timers, but not these events. */
export function runDueTimers() {
  for (const [timer, { at }] of [...due]) if (at <= Date.now()) fire(timer);
}
