import { layer, verses } from './layers.mjs';

const LANGUAGES = ['es', 'fr', 'id', 'tr'];

/** Writes the translations for the pack server, in the same form as those inside the app. */
export const documents = () =>
  Object.fromEntries(
    LANGUAGES.map((id) => [
      `packs/layers/${id}.json`,
      layer(id, verses(`quran-json/dist/quran_${id}.json`, 'translation')),
    ]),
  );
