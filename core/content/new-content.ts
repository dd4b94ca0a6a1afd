import type { ContentRef } from './merge';

export const contentKey = ({ of, id }: ContentRef) => `${of}:${id}`;

/** Content is new from the day on which a catalog adds it until the user first chooses it. */
export const isNewContent = (ref: ContentRef, added: readonly ContentRef[], chosen: readonly string[]) =>
  added.some(({ of, id }) => of === ref.of && id === ref.id) && !chosen.includes(contentKey(ref));

/**
 * The keys of all chosen content, with these as well. Only what a catalog adds is noted, for as long as it does; while
 * there is no catalog nothing is let go.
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
