// Writes what a listener should hear of each ayah, as numbers of the recogniser's classes.
import { readFileSync } from 'node:fs';
import { ayahSounds, wordsAndStops } from '../../data/sounds.mjs';
import { encodePhonemes } from '../sound/spelling';
import { BLANK_ID, TOKENS } from '../sound/tokens';

const USAGE = `npx tsx labels.ts TEXT > labels.json
  TEXT  the Quran's Uthmani text as the app builds it: {"surahs": [["first ayah", …], …]}`;

/** One reading without a stop and, where the ayah has pause signs, one that stops at each. */
function readings(ayah: string) {
  const { words, stops } = wordsAndStops(ayah);
  const ways = stops.size > 0 ? [new Set<number>(), stops] : [new Set<number>()];
  return ways.map((way) =>
    ayahSounds(words, way).flatMap((sounds) => {
      const classes = encodePhonemes(sounds);
      if (!classes) throw new Error(`a sound without a class in ${sounds}`);
      return classes;
    }),
  );
}

const [path] = process.argv.slice(2);
if (!path || path.startsWith('-')) {
  console.error(USAGE);
  process.exit(1);
}
const { surahs } = JSON.parse(readFileSync(path, 'utf8')) as { surahs: string[][] };
const name = (surah: number, ayah: number) =>
  [surah + 1, ayah + 1].map((number) => String(number).padStart(3, '0')).join('');
const ayahs = Object.fromEntries(
  surahs.flatMap((texts, surah) => texts.map((text, ayah) => [name(surah, ayah), readings(text)])),
);
console.log(JSON.stringify({ classes: TOKENS.slice(0, BLANK_ID), ayahs }));
