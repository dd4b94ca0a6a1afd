import { type DocumentPort, type Keeper, keepDocument } from '@/core/document/keeper';
import { onStoredElsewhere } from '@/src/platform/key-value';
import { partsOf, type UsePart } from './shared';

/** A stored document that screens read by part: a change draws anew only those whose part it changed. */
export type Persisted<Document> = Keeper<Document> & { use: UsePart<Document> };

const RETRY_MS = 1000;

/** The document is read when somebody first asks for it, never while the app's modules load. */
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
