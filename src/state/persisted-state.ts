import { type DocumentPort, openStoredDocument, type StoredDocument } from '@/core/document/stored-document';
import { onOtherTabSaved } from '@/src/platform/key-value';
import { selectorHook, type UseSelector } from './shared-state';

/** A stored document with a hook: `use(selector)` re-renders only when the selected part has changed. */
export type PersistedState<Document> = StoredDocument<Document> & { use: UseSelector<Document> };

const RETRY_MS = 1000;

/** Reads the document on first use, not while the app's modules load. */
export function createPersistedState<Document>(port: DocumentPort<Document>): PersistedState<Document> {
  let opened: StoredDocument<Document> | undefined;
  const retry = () => opened?.refresh() || setTimeout(retry, RETRY_MS);
  const open = () => {
    if (opened) return opened;
    opened = openStoredDocument(port);
    if (!opened.isLoaded()) setTimeout(retry, RETRY_MS);
    onOtherTabSaved(opened.refresh);
    return opened;
  };
  const keeper: StoredDocument<Document> = {
    isLoaded: () => open().isLoaded(),
    refresh: () => open().refresh(),
    read: () => open().read(),
    update: (change) => open().update(change),
    subscribe: (notify) => open().subscribe(notify),
  };
  return { ...keeper, use: selectorHook(keeper) };
}
