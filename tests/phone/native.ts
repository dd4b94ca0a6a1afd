/** The native base class of the objects that a library shares with JavaScript. */
export class Native {
  private readonly listeners = new Map<string, Set<(...news: unknown[]) => void>>();
  addListener(event: string, listener: (...news: unknown[]) => void) {
    const heard = this.listeners.get(event) ?? new Set();
    this.listeners.set(event, heard.add(listener));
    return { remove: () => heard.delete(listener) };
  }
  removeAllListeners = (event: string) => this.listeners.delete(event);
  /** Lets an app that has ended hear nothing more. */
  forgetListeners = () => this.listeners.clear();
  emit(event: string, ...news: unknown[]) {
    for (const listener of [...(this.listeners.get(event) ?? [])]) listener(...news);
  }
  release() {}
}

/** An object with the given members, whose other members exist but do nothing. Its classes create such objects. */
export const anything = <Known extends object>(known: Known): Known =>
  new Proxy(known, {
    get: (_, name) => {
      if (name in known || typeof name === 'symbol' || name === 'then') return known[name as keyof Known];
      const nothing = () => (name.endsWith('Async') ? Promise.resolve() : undefined);
      // A class of its own: libraries add to its prototype, which would keep the code of each start in memory.
      const answer = /^[A-Z]/.test(name) ? class extends Anything {} : nothing;
      return Object.assign(known, { [name]: answer })[name as keyof Known];
    },
    has: () => true,
  });

class Anything {
  constructor() {
    // biome-ignore lint/correctness/noConstructorReturn: subclasses need the missing members, too
    return anything(this);
  }
}
