import { useEffect } from 'react';
import { contentCatalogHeld, contentList } from '@/core/content/list';
import type { ContentKind, ContentRef } from '@/core/content/merge';
import { isNewContent, withChosen } from '@/core/content/new-content';
import { saveDocument } from '@/core/document/store';
import { sqliteStore } from '@/src/platform/key-value';
import { persisted } from '@/src/state/persisted';
import { useContentList } from './catalog';

const CONTENT_CHOSEN_KEY = 'velmo.catalog.chosen';

const chosen = persisted<readonly string[]>({
  load: readChosen,
  blank: () => [],
  save: (keys) => saveDocument(sqliteStore, CONTENT_CHOSEN_KEY, keys),
});

/** What was chosen is no longer new. */
export const markContentChosen = (...refs: ContentRef[]) =>
  chosen.update((keys) =>
    withChosen(keys, refs, { added: contentList().added, catalogHeld: contentCatalogHeld() }),
  );

/** Tells what a list marks as new. What the screen has in use counts as chosen. */
export function useNewContent(...inUse: ContentRef[]) {
  const { added } = useContentList();
  const keys = chosen.use();
  useEffect(() => void markContentChosen(...inUse));
  return (of: ContentKind, id: string) =>
    !inUse.some((used) => used.of === of && used.id === id) && isNewContent({ of, id }, added, keys);
}

function readChosen(): string[] {
  try {
    const keys: unknown = JSON.parse(sqliteStore.get(CONTENT_CHOSEN_KEY) ?? '[]');
    return Array.isArray(keys) ? keys.filter((key) => typeof key === 'string') : [];
  } catch {
    return [];
  }
}
