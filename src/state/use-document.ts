import { useEffect, useReducer } from 'react';
import { openDocument, readDocument } from '@/src/platform/documents';
import type { DocumentName, Documents } from '@/src/platform/documents.types';

/** A long document; null until it has been loaded. */
export function useDocument<Name extends DocumentName>(name: Name): Documents[Name] | null {
  const [, draw] = useReducer((times: number) => times + 1, 0);
  const document = readDocument(name);
  const missing = document === null;
  useEffect(() => {
    if (missing) openDocument(name).then((there) => there && draw());
  }, [name, missing]);
  return document;
}
