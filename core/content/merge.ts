import { DEFAULT_SCRIPT } from '@/core/quran/surahs';
import { isBuiltInText } from './built-in-texts';
import { DEFAULT_RECITER } from './built-in-voices';
import type { ContentTerms, DataFileRef, QuranLayer, QuranPack } from './terms';

export type ContentKind = 'pack' | 'layer';
export type ContentRef = { id: string; of: ContentKind };

type PackData = { cues?: DataFileRef; words?: DataFileRef };
type LayerData = { text?: DataFileRef };
export type CatalogPack = QuranPack & ContentTerms & { data?: PackData };
export type CatalogLayer = QuranLayer & ContentTerms & { data?: LayerData };

/** The content part of a catalog. */
export type CatalogContent = {
  packs: readonly CatalogPack[];
  layers: readonly CatalogLayer[];
  /** Withdrawn entries that this build can't read. */
  gone?: { packs: readonly string[]; layers: readonly string[] };
};

/** The platform and number of this build, and the features that entries may need. */
export type ContentAbilities = { platform: 'phone' | 'tv'; app: number; needs: readonly string[] };

type HeldContent = { why: 'needs' | 'app' } & (
  | { id: string; of: 'pack'; meta: QuranPack }
  | { id: string; of: 'layer'; meta: QuranLayer }
);

/** All current voices and texts: first the app's own, then the catalog's. */
export type ContentList = {
  packs: readonly QuranPack[];
  layers: readonly QuranLayer[];
  /** Entries of the catalog that need a newer app. */
  held: readonly HeldContent[];
  withdrawn: readonly ContentRef[];
  /** Entries that a catalog may not add, such as Arabic texts. */
  refused: readonly ContentRef[];
  added: readonly ContentRef[];
  data: { packs: ReadonlyMap<string, PackData>; layers: ReadonlyMap<string, LayerData> };
};

type BaseContent = { packs: readonly QuranPack[]; layers: readonly QuranLayer[] };

/** A catalog can add to the app's own content and withdraw some of it, but never replace it. */
export function mergeContent(
  base: BaseContent,
  catalog: CatalogContent | undefined,
  abilities: ContentAbilities,
): ContentList {
  const packs = mergeOne('pack', base.packs, catalog?.packs, catalog?.gone?.packs, abilities, {
    isProtected: (pack) => pack.id === DEFAULT_RECITER,
    isAddable: (pack) => pack.location === 'download' && pack.bundled.length === 0,
  });
  const layers = mergeOne('layer', base.layers, catalog?.layers, catalog?.gone?.layers, abilities, {
    isProtected: (layer) => layer.kind === 'arabic' || layer.id === DEFAULT_SCRIPT,
    isAddable: (layer) => layer.kind !== 'arabic' && !isBuiltInText(layer.id),
  });
  return {
    packs: packs.kept,
    layers: layers.kept,
    held: [...packs.held, ...layers.held] as HeldContent[],
    withdrawn: [...packs.withdrawn, ...layers.withdrawn],
    refused: [...packs.refused, ...layers.refused],
    added: [...packs.added, ...layers.added],
    data: { packs: packs.data, layers: layers.data },
  };
}

type Rules<Meta> = { isProtected(own: Meta): boolean; isAddable(entry: Meta): boolean };

function mergeOne<Meta extends { id: string }, Data>(
  of: ContentKind,
  own: readonly Meta[],
  entries: readonly (Meta & ContentTerms & { data?: Data })[] = [],
  gone: readonly string[] = [],
  abilities: ContentAbilities,
  { isProtected, isAddable }: Rules<Meta>,
) {
  const withdrawnIds = new Set([
    ...entries.filter((entry) => entry.state === 'withdrawn').map((entry) => entry.id),
    ...gone,
  ]);
  const ownById = new Map(own.map((meta) => [meta.id, meta]));
  const stays = (id: string) => {
    const meta = ownById.get(id);
    return !!meta && isProtected(meta);
  };

  const kept = own.filter((meta) => stays(meta.id) || !withdrawnIds.has(meta.id));
  const held: { id: string; of: ContentKind; why: 'needs' | 'app'; meta: Meta }[] = [];
  const added: ContentRef[] = [];
  const refused: ContentRef[] = [];
  const data = new Map<string, Data>();
  for (const entry of entries) {
    const { id } = entry;
    if (withdrawnIds.has(id) || ownById.has(id)) continue;
    if (!isAddable(entry)) {
      refused.push({ id, of });
      continue;
    }
    const meta = withoutTerms(entry);
    const why = lacking(entry, abilities);
    if (why) {
      held.push({ id, of, why, meta });
      continue;
    }
    kept.push(meta);
    added.push({ id, of });
    if (entry.data) data.set(id, entry.data);
  }
  const withdrawn = [...withdrawnIds].filter((id) => !stays(id)).map((id) => ({ id, of }));
  return { kept, held, withdrawn, refused, added, data };
}

function lacking({ needs = [], minApp = {} }: ContentTerms, abilities: ContentAbilities) {
  if (needs.some((need) => !abilities.needs.includes(need))) return 'needs';
  return (minApp[abilities.platform] ?? 0) > abilities.app ? 'app' : undefined;
}

function withoutTerms<Meta>(entry: Meta & ContentTerms & { data?: unknown }) {
  const { needs, minApp, state, data, ...meta } = entry;
  return meta as Meta;
}
