// The app may restart itself at any time. It first finishes work that would otherwise be lost.

let pendingWork: Promise<unknown> = Promise.resolve();

export function finishBeforeRestart<Result>(work: Promise<Result>): Promise<Result> {
  pendingWork = Promise.allSettled([pendingWork, work]);
  return work;
}

/** Also waits for work that begins meanwhile. */
export async function whenAllFinished(): Promise<void> {
  for (let seen: typeof pendingWork | undefined; seen !== pendingWork; ) {
    seen = pendingWork;
    await seen;
  }
}
