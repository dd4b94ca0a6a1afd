import * as v from 'valibot';
import { FiredLedger } from '@/core/adhan/ledger';
import { listOf } from '@/core/document/fields';
import type { KeyValueStore } from '@/core/document/split-store';
import { createDocumentPort } from '@/core/document/store';
import { openStoredDocument } from '@/core/document/stored-document';

/** The adhans that a device has played, kept in its own store. */
export const ledgerIn = (store: KeyValueStore, key: string) =>
  new FiredLedger(
    openStoredDocument(createDocumentPort<readonly string[]>(store, key, { schema: listOf(v.string()) })),
  );
