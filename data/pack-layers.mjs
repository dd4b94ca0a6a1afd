import { layer, verses } from './layers.mjs';

const LANGUAGES = ['es', 'fr', 'id', 'tr'];

/** Writes the translations for the pack server, in the same form as those inside the app. */
export const documents = () =>
  Object.fromEntries(
    LANGUAGES.map((id) => [
      `packs/layers/${id}.json`,
      layer(
        id,
        verses(`quran-json/dist/quran_${id}.json`, 'translation').map((surah) => surah.map(withoutNotes)),
      ),
    ]),
  );

/**
 * Removes the numbers of footnotes, such as "6)", since the package has no footnotes. Where it took such a bracket for a
 * closing one, it also put an opening one before the ayah, which goes, too.
 */
function withoutNotes(text) {
  const plain = text.replace(/\d+\)(?=\p{L})/gu, ' ').replace(/ ?\d+\)+/g, '');
  const isOpen = plain !== text && plain.split('(').length > plain.split(')').length;
  return isOpen ? plain.slice(1) : plain;
}
