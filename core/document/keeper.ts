/** A stored document in use: whoever changes it sees the latest, and nobody sees what isn't saved. */
export type Keeper<Document> = {
  read: () => Document;
  /** True when the change is saved or there was none; false leaves everything as it was. */
  update: (change: (now: Document) => Document) => boolean;
  subscribe: (tell: () => void) => () => void;
};

export type DocumentPort<Document> = {
  /** Null when the store can't tell what it holds. */
  load: () => Document | null;
  blank: () => Document;
  save: (next: Document) => boolean;
};

export function keepDocument<Document>({ load, blank, save }: DocumentPort<Document>): Keeper<Document> {
  const stored = load();
  let unread = stored === null;
  let current = stored ?? blank();
  const listeners = new Set<() => void>();

  function publish(next: Document) {
    current = next;
    for (const tell of [...listeners]) tell();
  }

  return {
    read: () => current,
    update: (change) => {
      let next = change(current);
      if (next === current) return true;
      if (unread) {
        // Blank settings must never take the place of a document that merely could not be read before.
        const found = load();
        if (found === null) return false;
        unread = false;
        publish(found);
        next = change(found);
      }
      if (!save(next)) return false;
      publish(next);
      return true;
    },
    subscribe: (tell) => {
      listeners.add(tell);
      return () => listeners.delete(tell);
    },
  };
}
