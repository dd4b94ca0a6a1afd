// Texts that no package has. To include one in the app, put it into data/texts/:
//
//     ar-indopak.json   the Quran in the IndoPak script, and beside it indopak.ttf, the font it is written for
//     ur-roman.json     a translation into Urdu in Latin letters
//
// Each is { "id": "ar-indopak", "surahs": [["…", …], …] }, one text for each ayah with single spaces between its words,
// and may name whom to credit: "source": { "name": "…", "url": "https://…" }. In the IndoPak script an ayah ends in its
// number, as a word of its own, and a no-break space ties a sign to the word before it.
import assert from 'node:assert/strict';
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

const LAYERS = [
  {
    id: 'ar-indopak',
    kind: 'arabic',
    language: 'ar',
    dir: 'rtl',
    name: 'Arabic (IndoPak)',
    font: 'indopak',
    ownMarks: true,
  },
  { id: 'ur-roman', kind: 'translation', language: 'ur-Latn', dir: 'ltr', name: 'Roman Urdu' },
];

const folder = join(import.meta.dirname, 'texts');
const fileOf = ({ id }) => join(folder, `${id}.json`);
const fontFile = join(folder, 'indopak.ttf');
const given = LAYERS.filter((layer) => existsSync(fileOf(layer)));

/** When one of these files changes, the documents are made again. */
export const givenFiles = () => [...given.map(fileOf), fontFile].filter(existsSync);

/** The surahs of each text in that folder. */
export const givenTexts = () =>
  Object.fromEntries(given.map((layer) => [layer.id, () => read(layer).surahs]));

/** Writes the list of these texts, and the code that loads them, since the bundler only follows literal paths. */
export function documents() {
  const hasFont = given.some(({ font }) => font);
  assert(
    !hasFont || existsSync(fontFile),
    'data/texts/ar-indopak.json needs its font beside it: indopak.ttf',
  );
  return {
    'texts.json': given.map((layer) => ({ ...layer, source: { ...sourceOf(layer), ...read(layer).source } })),
    'texts.ts': loader('require', 'null', hasFont),
    'texts.web.ts': loader('import', 'Promise.resolve({ default: null })', hasFont),
    ...(hasFont && { 'fonts/indopak.ttf': readFileSync(fontFile) }),
  };
}

const loader = (load, nothing, hasFont) =>
  Buffer.from(`export const givenTexts = {
${LAYERS.map((layer) => {
  const text = given.includes(layer) ? `${load}('./layers/${layer.id}.json')` : nothing;
  return `  '${layer.id}': () => ${text},\n`;
}).join('')}};
export const indopakFont = (): number | null => ${hasFont ? "require('./fonts/indopak.ttf')" : 'null'};
`);

const sourceOf = ({ id, name }) => ({
  name,
  url: 'data/texts',
  licence: 'That of its makers.',
  via: `data/texts/${id}.json`,
});

function read(layer) {
  const text = JSON.parse(readFileSync(fileOf(layer)));
  assert.equal(text.id, layer.id, `id in data/texts/${layer.id}.json`);
  return text;
}
