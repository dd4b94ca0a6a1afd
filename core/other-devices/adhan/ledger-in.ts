import * as v from 'valibot';
import { FiredLedger } from '@/core/adhan/ledger';
import { listOf } from '@/core/document/fields';
import { keepDocument } from '@/core/document/keeper';
import type { KeyValueStore } from '@/core/document/split-store';
import { documentIn } from '@/core/document/store';

/** The adhans that a device has played, kept in its own store. */
export const ledgerIn = (store: KeyValueStore, key: string) =>
  new FiredLedger(keepDocument(documentIn<readonly string[]>(store, key, { schema: listOf(v.string()) })));
