import { QURAN_LAYERS } from './built-in-texts';
import { DEFAULT_RECITER, QURAN_PACKS } from './built-in-voices';
import {
  type CatalogContent,
  type ContentAbilities,
  type ContentKind,
  type ContentList,
  mergeContent,
} from './merge';
import { currentPackId } from './packs';
import type { QuranLayer, QuranPack } from './terms';

type Listener = (list: ContentList) => void;

const NO_ABILITIES: ContentAbilities = { platform: 'phone', app: 0, needs: [] };

let current = listed(undefined, NO_ABILITIES);
let listeners: readonly Listener[] = [];

/** The current content: the same object until a catalog changes it. */
export const contentList = () => current.list;
export const quranPacks = () => current.list.packs;
export const quranLayers = () => current.list.layers;
export const reciters = () => current.reciters;
export const scriptLayers = () => current.scripts;
export const contentCatalogHeld = () => current.catalogHeld;

export const isAddedContent = (of: ContentKind, id: string) =>
  current.list.added.some((added) => added.of === of && added.id === id);

/** The chosen reciter, or the default one while the list lacks the chosen one. */
export const reciterPack = (id: string): QuranPack =>
  reciterOf(currentPackId(id)) ?? reciterOf(DEFAULT_RECITER) ?? current.reciters[0];

/** The voice that reads the translation. */
export const translationVoice = (): QuranPack | null =>
  current.list.packs.find(({ kind }) => kind === 'translation') ?? null;

/** Combines the app's own content with a catalog, or with none, and notifies the listeners. */
export function setContentCatalog(catalog: CatalogContent | undefined, abilities: ContentAbilities) {
  current = listed(catalog, abilities);
  const errors: unknown[] = [];
  for (const listener of listeners) {
    try {
      listener(current.list);
    } catch (error) {
      errors.push(error);
    }
  }
  if (errors.length > 0) throw errors[0];
}

export function onContentList(listener: Listener) {
  const own: Listener = (list) => listener(list);
  listeners = [...listeners, own];
  return () => {
    listeners = listeners.filter((other) => other !== own);
  };
}

export function resetContentList() {
  current = listed(undefined, NO_ABILITIES);
  listeners = [];
}

const reciterOf = (id: string) => current.reciters.find((pack) => pack.id === id);

function listed(catalog: CatalogContent | undefined, abilities: ContentAbilities) {
  const list = mergeContent({ packs: QURAN_PACKS, layers: QURAN_LAYERS }, catalog, abilities);
  return {
    list,
    catalogHeld: catalog !== undefined,
    reciters: list.packs.filter((pack) => pack.kind === 'recitation'),
    scripts: list.layers.filter(
      (layer): layer is QuranLayer & { font: string } => layer.kind === 'arabic' && !!layer.font,
    ),
  };
}
