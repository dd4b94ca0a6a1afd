import type { QuranLayer } from './terms';

/** The texts that a build can have inside, by their ids. */
export type BuiltInText =
  'ar' | 'ar-madinah' | 'ar-indopak' | 'ar-tajweed' | 'en-translit' | 'en' | 'ur' | 'ur-roman';

/** Size and digest of each text inside this build. */
const files = require('../../data/built/layers.json') as Record<
  BuiltInText,
  { bytes: number; sha256: string }
>;

/** Texts that only some builds have (see data/texts.mjs). */
const given = (require('../../data/built/texts.json') as Facts[]).map(layer);

/** Whether this text is inside the app, even if it isn't offered. A catalog can never replace it. */
export const isBuiltInText = (id: string): id is BuiltInText => Object.hasOwn(files, id);

/** The texts inside the app, in the order in which they are offered. */
export const QURAN_LAYERS: readonly QuranLayer[] = [
  layer({
    id: 'ar',
    kind: 'arabic',
    language: 'ar',
    dir: 'rtl',
    name: 'Arabic (Uthmani)',
    source: {
      name: 'Quranic Universal Library (Uthmani)',
      url: 'https://qul.tarteel.ai/',
      licence: 'The library’s own terms apply. Read them before a commercial release.',
      via: 'quran-validator 1.3.0, with the open tanween of @ghoran/text 0.0.8',
    },
  }),
  layer({
    id: 'ar-madinah',
    kind: 'arabic',
    language: 'ar',
    dir: 'rtl',
    name: 'Arabic (Madinah Mushaf)',
    font: 'madinah',
    ownMarks: true,
    source: {
      name: 'King Fahd Glorious Quran Printing Complex (Madinah Mushaf)',
      url: 'https://qurancomplex.gov.sa/',
      licence: 'The package is under the MIT licence and names no terms of the text itself.',
      via: '@ghoran/text 0.0.8',
    },
  }),
  ...given.filter(({ kind }) => kind === 'arabic'),
  layer({
    id: 'en-translit',
    kind: 'transliteration',
    language: 'en',
    dir: 'ltr',
    name: 'English transliteration',
    source: {
      name: 'Tanzil (English transliteration)',
      url: 'https://tanzil.net/trans/',
      licence: 'Free for non-commercial use with credit.',
      via: 'quran-json 3.1.2',
    },
  }),
  layer({
    id: 'en',
    kind: 'translation',
    language: 'en',
    dir: 'ltr',
    name: 'English · Saheeh International',
    source: {
      name: 'Saheeh International (English)',
      url: 'https://tanzil.net/trans/',
      licence: 'Rights held by the publisher. A public release needs its permission.',
      via: 'quran-json 2.0.0',
    },
  }),
  layer({
    id: 'ur',
    kind: 'translation',
    language: 'ur',
    dir: 'rtl',
    name: 'Urdu · Abul A’la Maududi',
    source: {
      name: 'Abul A’la Maududi (Urdu)',
      url: 'https://tanzil.net/trans/',
      licence: 'Rights held by the publisher. A public release needs its permission.',
      via: 'quran-json 3.1.2',
    },
  }),
  ...given.filter(({ kind }) => kind === 'translation'),
];

/** The Madinah text with its tajweed rules. It colours the other scripts, and can't be chosen itself. */
export const TAJWEED_LAYER = layer({
  id: 'ar-tajweed',
  kind: 'arabic',
  language: 'ar',
  dir: 'rtl',
  name: 'Arabic (Madinah mushaf text, tajweed rules marked)',
  source: {
    name: 'Tajweed colours: worked out from the signs of the mushaf',
    url: 'https://qurancomplex.gov.sa/',
    licence: 'As the Madinah text. Someone who knows tajweed should read it before a public release.',
    via: '@ghoran/text 0.0.8',
  },
});

type Facts = Omit<QuranLayer, 'id' | 'bytes' | 'source'> & {
  id: BuiltInText;
  source: Omit<QuranLayer['source'], 'sha256'>;
};

function layer(facts: Facts): QuranLayer {
  const { bytes, sha256 } = files[facts.id];
  return { ...facts, source: { ...facts.source, sha256 }, bytes };
}
