import { useRef, useSyncExternalStore } from 'react';
import { type DocumentPort, type Keeper, keepDocument } from '@/core/document/keeper';
import { keepSame } from '@/src/ui/keep-same';

/** A stored document that screens read by part: a change draws anew only those whose part it changed. */
export type Kept<Document> = Keeper<Document> & {
  /** What `pick` makes of the document; the same record as before while nothing in it changed. */
  use: {
    (): Document;
    <Part>(pick: (document: Document) => Part): Part;
  };
};

/** The document is read when somebody first asks for it, never while the app's modules load. */
export function kept<Document>(port: DocumentPort<Document>): Kept<Document> {
  let opened: Keeper<Document> | undefined;
  const open = () => (opened ??= keepDocument(port));
  const keeper: Keeper<Document> = {
    read: () => open().read(),
    update: (change) => open().update(change),
    subscribe: (tell) => open().subscribe(tell),
  };
  return { ...keeper, use: usePart.bind(null, keeper) as Kept<Document>['use'] };
}

const whole = (document: unknown) => document;

function usePart({ subscribe, read }: Pick<Keeper<unknown>, 'subscribe' | 'read'>, pick = whole) {
  const last = useRef<unknown>(undefined);
  return useSyncExternalStore(subscribe, () => (last.current = keepSame(last.current, pick(read()))));
}
