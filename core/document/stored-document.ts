import { Subscribers } from '@/core/subscribers';

/** A document in memory and in the store. Changes start from the latest version, and show only once they are saved. */
export type StoredDocument<Document> = {
  read: () => Document;
  /** False while the store can't be read: `read` then gives a blank document. */
  isLoaded: () => boolean;
  /** Reads the store again, for what another tab saved or what failed before. True if the document is known now. */
  refresh: () => boolean;
  /** True if the change was saved, or changed nothing. False if it was dropped. */
  update: (change: (now: Document) => Document) => boolean;
  subscribe: (notify: () => void) => () => void;
};

export type EditableDocument<Document> = Pick<StoredDocument<Document>, 'read' | 'update'>;

export type DocumentPort<Document> = {
  /** Undefined if the store can't be read. */
  load: () => Document | undefined;
  blank: () => Document;
  save: (next: Document) => boolean;
  /** The stored text. A different one means that another tab has saved. */
  text?: () => string | null;
};

export function openStoredDocument<Document>(port: DocumentPort<Document>): StoredDocument<Document> {
  const stored = port.load();
  let known = stored !== undefined;
  let current = stored === undefined ? port.blank() : stored;
  let seen = textNow();
  const subscribers = new Subscribers();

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
    subscribers.notify();
  }

  /** Runs before each change, so that a blank document never overwrites one that merely couldn't be read before. */
  function refresh() {
    if (known && textNow() === seen) return true;
    const found = port.load();
    if (found === undefined) return known;
    known = true;
    publish(found);
    return true;
  }

  return {
    isLoaded: () => known,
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
    subscribe: subscribers.add,
  };
}
