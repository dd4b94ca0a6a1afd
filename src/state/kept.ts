import { type DocumentPort, type Keeper, keepDocument } from '@/core/document/keeper';
import { partsOf, type UsePart } from './shared';

/** A stored document that screens read by part: a change draws anew only those whose part it changed. */
export type Kept<Document> = Keeper<Document> & { use: UsePart<Document> };

/** The document is read when somebody first asks for it, never while the app's modules load. */
export function kept<Document>(port: DocumentPort<Document>): Kept<Document> {
  let opened: Keeper<Document> | undefined;
  const open = () => (opened ??= keepDocument(port));
  const keeper: Keeper<Document> = {
    refresh: () => open().refresh(),
    read: () => open().read(),
    update: (change) => open().update(change),
    subscribe: (tell) => open().subscribe(tell),
  };
  return { ...keeper, use: partsOf(keeper) };
}
