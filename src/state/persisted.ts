import { type DocumentPort, type Keeper, keepDocument } from '@/core/document/keeper';
import { onStoredElsewhere } from '@/src/platform/key-value';
import { partsOf, type UsePart } from './shared';

/** A stored document with a hook: `use(selector)` re-renders only when the selected part has changed. */
export type Persisted<Document> = Keeper<Document> & { use: UsePart<Document> };

const RETRY_MS = 1000;

/** Reads the document on first use, not while the app's modules load. */
export function persisted<Document>(port: DocumentPort<Document>): Persisted<Document> {
  let opened: Keeper<Document> | undefined;
  const retry = () => opened?.refresh() || setTimeout(retry, RETRY_MS);
  const open = () => {
    if (opened) return opened;
    opened = keepDocument(port);
    if (!opened.known()) setTimeout(retry, RETRY_MS);
    onStoredElsewhere(opened.refresh);
    return opened;
  };
  const keeper: Keeper<Document> = {
    known: () => open().known(),
    refresh: () => open().refresh(),
    read: () => open().read(),
    update: (change) => open().update(change),
    subscribe: (notify) => open().subscribe(notify),
  };
  return { ...keeper, use: partsOf(keeper) };
}
