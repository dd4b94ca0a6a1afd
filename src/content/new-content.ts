import { useEffect } from 'react';
import { contentCatalogHeld, contentList } from '@/core/content/list';
import type { ContentKind, ContentRef } from '@/core/content/merge';
import { isNewContent, withChosen } from '@/core/content/new-content';
import { stored } from '@/src/state/stored';
import { useContentList } from './catalog';

const chosen = stored('velmo.catalog.chosen');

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
