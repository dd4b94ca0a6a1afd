import { useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { isBuiltInText } from '@/core/content/built-in-texts';
import { isAddedContent } from '@/core/content/list';
import { type LayerLoader, QuranText } from '@/core/quran/text';
import { addedTables } from '@/src/content/catalog';
import { openDocument, readDocument } from '@/src/platform/documents';

// The app's one store of Quran texts. A screen says which it needs and is drawn again when they are there:
//
//     const state = useLayers(pageLayers(settings));          // 'coming', 'ready' or 'missing'
//     const page = state === 'ready' ? pageView(quranText, 42, settings, i18n) : null;

const loadQuranLayer: LayerLoader = (id, answer) => {
  if (!isBuiltInText(id)) {
    if (isAddedContent('layer', id)) addedTables.text(id).then(answer);
    else answer(null);
    return;
  }
  const layer = readDocument(id);
  if (layer) return answer(layer);
  openDocument(id).then(() => answer(readDocument(id)));
};

export const quranText = new QuranText(loadQuranLayer);

export type LayersState = 'coming' | 'ready' | 'missing';

/** Loads these layers and says whether they can be read. Those of the installed app are ready at the first render. */
export function useLayers(ids: readonly string[]): LayersState {
  const wanted = ids.filter(Boolean).join(' ');
  const ready = useSyncExternalStore(
    quranText.subscribe,
    () => !wanted || wanted.split(' ').every(quranText.has),
  );
  const [missing, setMissing] = useState('');
  useLayoutEffect(() => {
    if (!wanted) return;
    let live = true;
    quranText.ensure(wanted.split(' '), (all) => live && !all && setMissing(wanted));
    return () => {
      live = false;
    };
  }, [wanted]);
  if (ready) return 'ready';
  return missing === wanted ? 'missing' : 'coming';
}
