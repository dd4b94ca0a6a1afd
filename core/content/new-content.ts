import type { ContentRef } from './merge';

export const contentKey = ({ of, id }: ContentRef) => `${of}:${id}`;

/** Content that a catalog added is new until the user first chooses it. */
export const isNewContent = (ref: ContentRef, added: readonly ContentRef[], chosen: readonly string[]) =>
  added.some(({ of, id }) => of === ref.of && id === ref.id) && !chosen.includes(contentKey(ref));

/**
 * Adds these to the keys of chosen content. Keeps only keys of what the catalog adds, or all of them while there is no
 * catalog.
 */
export function withChosen(
  chosen: readonly string[],
  refs: readonly ContentRef[],
  { added, catalogHeld }: { added: readonly ContentRef[]; catalogHeld: boolean },
): readonly string[] {
  const keys = added.map(contentKey);
  const kept = catalogHeld ? chosen.filter((key) => keys.includes(key)) : chosen;
  const fresh = refs.map(contentKey).filter((key) => keys.includes(key) && !kept.includes(key));
  return fresh.length > 0 || kept.length < chosen.length ? [...kept, ...fresh] : chosen;
}
