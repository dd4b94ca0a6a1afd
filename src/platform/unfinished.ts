// The app may have to begin anew at any time. Work that would be lost by that is finished first.

let last: Promise<unknown> = Promise.resolve();

export function finishFirst<Result>(work: Promise<Result>): Promise<Result> {
  last = Promise.allSettled([last, work]);
  return work;
}

/** Also waits for what begins meanwhile. */
export async function allFinished(): Promise<void> {
  for (let seen: typeof last | undefined; seen !== last; ) {
    seen = last;
    await seen;
  }
}
