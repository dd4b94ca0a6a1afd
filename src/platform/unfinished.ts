// The app may restart itself at any time. It first finishes work that would otherwise be lost.

let last: Promise<unknown> = Promise.resolve();

export function finishFirst<Result>(work: Promise<Result>): Promise<Result> {
  last = Promise.allSettled([last, work]);
  return work;
}

/** Also waits for work that begins meanwhile. */
export async function allFinished(): Promise<void> {
  for (let seen: typeof last | undefined; seen !== last; ) {
    seen = last;
    await seen;
  }
}
