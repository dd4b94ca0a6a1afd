/** Functions to call when something changes. */
export class Subscribers<Args extends unknown[] = []> {
  private readonly all = new Set<(...args: Args) => void>();

  /** Returns a function that ends the subscription. */
  add = (notify: (...args: Args) => void) => {
    this.all.add(notify);
    return () => void this.all.delete(notify);
  };

  /** Skips a function that another one has just removed, and leaves out those that are added meanwhile. */
  notify(...args: Args) {
    for (const notify of [...this.all]) if (this.all.has(notify)) notify(...args);
  }
}
