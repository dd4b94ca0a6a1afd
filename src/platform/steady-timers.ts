const due = new Map<number, { at: number; run: () => void }>();
let last = 0;

function fire(timer: number) {
  const found = due.get(timer);
  due.delete(timer);
  found?.run();
}

/** Timers that go on with the screen off, as long as a sound plays. */
export const steadyTimers = {
  set(run: () => void, ms: number) {
    last += 1;
    due.set(last, { at: Date.now() + ms, run });
    setTimeout(fire, ms, last);
    return last;
  },
  clear: (timer: number) => void due.delete(timer),
};

/** A phone lets plain timers sleep with the screen off, but its players go on telling where they are: call it then. */
export function wakeTimers() {
  for (const [timer, { at }] of [...due]) if (at <= Date.now()) fire(timer);
}
