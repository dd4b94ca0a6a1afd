/** Those who are told when something has changed. */
export class Subscribers<Told extends unknown[] = []> {
  private readonly all = new Set<(...told: Told) => void>();

  /** Returns a function that ends the subscription. */
  add = (notify: (...told: Told) => void) => {
    this.all.add(notify);
    return () => void this.all.delete(notify);
  };

  /** One that is added meanwhile waits for the next time, and one that is removed isn't told any more. */
  notify(...told: Told) {
    for (const notify of [...this.all]) if (this.all.has(notify)) notify(...told);
  }
}
