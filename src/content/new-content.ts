import { useEffect } from 'react';
import { contentCatalogHeld, contentList } from '@/core/content/list';
import type { ContentKind, ContentRef } from '@/core/content/merge';
import { isNewContent, withChosen } from '@/core/content/new-content';
import { stored } from '@/src/state/stored';
import { useContentList } from './catalog';

const chosen = stored('velmo.catalog.chosen');

export const markContentChosen = (...refs: ContentRef[]) =>
  chosen.update((keys) =>
    withChosen(keys, refs, { added: contentList().added, catalogHeld: contentCatalogHeld() }),
  );

/** Returns whether to mark an entry of a list as new. Content that is `inUse` counts as chosen. */
export function useNewContent(...inUse: ContentRef[]) {
  const { added } = useContentList();
  const keys = chosen.use();
  useEffect(() => void markContentChosen(...inUse));
  return (of: ContentKind, id: string) =>
    !inUse.some((used) => used.of === of && used.id === id) && isNewContent({ of, id }, added, keys);
}
