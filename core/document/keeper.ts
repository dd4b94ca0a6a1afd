/** A stored document in use: whoever changes it sees the latest, and nobody sees what isn't saved. */
export type Keeper<Document> = {
  read: () => Document;
  /** False while the store can't tell what it holds: what is read then is blank. */
  known: () => boolean;
  /** Takes over what another tab has saved, or could not be read before, and tells whether it is known now. */
  refresh: () => boolean;
  /** True when the change is saved or there was none; false leaves everything as it was. */
  update: (change: (now: Document) => Document) => boolean;
  subscribe: (notify: () => void) => () => void;
};

/** A stored document for work that only needs to know and to change it. */
export type Kept<Document> = Pick<Keeper<Document>, 'read' | 'update'>;

export type DocumentPort<Document> = {
  /** Undefined when the store can't tell what it holds. */
  load: () => Document | undefined;
  blank: () => Document;
  save: (next: Document) => boolean;
  /** The text as it is stored: another one means that somebody else has saved. */
  text?: () => string | null;
};

export function keepDocument<Document>(port: DocumentPort<Document>): Keeper<Document> {
  const stored = port.load();
  let known = stored !== undefined;
  let current = stored === undefined ? port.blank() : stored;
  let seen = textNow();
  const listeners = new Set<() => void>();

  function textNow() {
    try {
      return port.text?.();
    } catch {
      return undefined;
    }
  }

  function publish(next: Document) {
    seen = textNow();
    current = next;
    for (const notify of [...listeners]) notify();
  }

  /** Blank settings must never take the place of a document that merely could not be read before. */
  function refresh() {
    if (known && textNow() === seen) return true;
    const found = port.load();
    if (found === undefined) return known;
    known = true;
    publish(found);
    return true;
  }

  return {
    known: () => known,
    refresh,
    read: () => current,
    update: (change) => {
      const safe = refresh();
      const next = change(current);
      if (next === current) return true;
      if (!safe || !port.save(next)) return false;
      publish(next);
      return true;
    },
    subscribe: (notify) => {
      listeners.add(notify);
      return () => listeners.delete(notify);
    },
  };
}
