import type { CountdownNotice, Countdowns } from '@/src/platform/countdowns.types';

type Phone = Pick<Countdowns, 'held' | 'arm' | 'cancel'>;
type Channel = Parameters<Countdowns['arm']>[1];

/** Schedules the wanted countdowns and cancels all others. The calls run one after the other. */
export function makeCountdownScheduler(phone: Phone, now: () => number) {
  /**
   * What this run has scheduled. Countdowns of earlier runs are scheduled again: Android forgets them when the app is
   * stopped.
   */
  const armed = new Map<string, string>();
  let lastCall: Promise<unknown> = Promise.resolve();

  async function schedule(wanted: readonly CountdownNotice[], channel: Channel) {
    const ids = new Set(wanted.map(({ id }) => id));
    for (const id of await phone.held()) {
      if (ids.has(id)) continue;
      await phone.cancel(id);
      armed.delete(id);
    }
    for (const notice of wanted) {
      const text = JSON.stringify(notice);
      if (notice.at <= now() || armed.get(notice.id) === text) continue;
      await phone.arm(notice, channel);
      armed.set(notice.id, text);
    }
  }

  return (wanted: readonly CountdownNotice[], channel: Channel): Promise<void> => {
    const turn = lastCall.then(() => schedule(wanted, channel));
    lastCall = turn.catch(() => {});
    return turn;
  };
}
