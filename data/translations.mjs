import { layer, verses } from './layers.mjs';

const LANGUAGES = ['es', 'fr', 'id', 'tr'];

/** Translations that the pack server hands out, in the form in which the app carries its own. */
export const documents = () =>
  Object.fromEntries(
    LANGUAGES.map((id) => [
      `packs/layers/${id}.json`,
      layer(id, verses(`quran-json/dist/quran_${id}.json`, 'translation')),
    ]),
  );
