import * as v from 'valibot';
import { isRecord, parseJson } from '@/core/json';
import type { Settings } from './document';
import { log } from './log';
import type { KeyValueStore } from './split-store';
import type { DocumentPort } from './stored-document';

export type StorageFormat<Document> = {
  /** Never fails: damaged parts take their default, and an empty store gives the first document. */
  schema: v.GenericSchema<unknown, Document>;
  /** Stored as plain text, not as JSON. */
  text?: boolean;
  /** The key of the app's first versions. The schema can read their form, too. */
  legacyKey?: string;
};

/**
 * Reads and saves the document under a key. If reading loses a part of the text, a copy is set aside before the next
 * save replaces it. There is room for one copy: the one of which reading lost more stays.
 */
export function createDocumentPort<Document>(
  store: KeyValueStore,
  key: string,
  { schema, text: isText, legacyKey }: StorageFormat<Document>,
): DocumentPort<Document> {
  /** The stored text while a part of it, which reading lost, isn't set aside yet. */
  let lossyText: string | null = null;

  function setAside() {
    if (!lossyText) return;
    const before = store.get(unreadableKey(key)) ?? '';
    if (before !== lossyText && lossOf(before) <= lossOf(lossyText)) {
      store.set(unreadableKey(key), lossyText);
      log('unreadable-set-aside', key);
    }
    lossyText = null;
  }

  /** About how many characters of a text reading loses. */
  const lossOf = (text: string) => text.length - JSON.stringify(v.parse(schema, parsed(text))).length;

  return {
    blank: () => v.parse(schema, undefined),
    text: () => store.get(key),
    load: () => {
      try {
        const text = store.get(key);
        const stored = isText ? text : parsed(text);
        const document = v.parse(
          schema,
          legacyKey && !isRecord(stored) ? parsed(store.get(legacyKey)) : stored,
        );
        const isWhole = stored !== null && isFullyKept(document, stored);
        lossyText = isWhole ? null : text;
        try {
          setAside();
        } catch (error) {
          log('set-aside-failed', `${key} ${error}`); // a full phone can still be read; saving tries again
        }
        return document;
      } catch (error) {
        log('read-failed', `${key} ${error}`);
        return undefined;
      }
    },
    save: (next) => {
      try {
        setAside();
        if (next === null || next === '') store.remove(key);
        else store.set(key, isText ? String(next) : JSON.stringify(next));
        return true;
      } catch (error) {
        log('save-failed', `${key} ${error}`);
        return false;
      }
    },
  };
}

export const unreadableKey = (key: string) => `${key}.unreadable`;

/** Which permissions to ask for again on a new phone: they don't move along with the settings. */
export function afterRestore({ setupComplete, followLocation }: Settings, restored: boolean) {
  const notifications = restored && setupComplete;
  return { notifications, location: notifications && followLocation };
}

/** Whether reading kept all that was stored. An older app may not know what a newer one wrote. */
function isFullyKept(document: unknown, stored: unknown): boolean {
  if (stored === null || stored === document) return true;
  if (Array.isArray(stored)) {
    const list = document ?? [];
    return (
      Array.isArray(list) &&
      stored.length <= list.length &&
      stored.every((value, at) => isFullyKept(list[at], value))
    );
  }
  const fields = document ?? {};
  return (
    isRecord(stored) &&
    isRecord(fields) &&
    Object.entries(stored).every(([name, value]) => isFullyKept(fields[name], value))
  );
}

const parsed = (text: string | null) => parseJson(text ?? 'null') ?? null;
