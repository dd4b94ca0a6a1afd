// Says recitations aloud with a made voice, exactly as they are spelled, mistakes included; the tests' recordings
// come from here. Needs Debian's espeak-ng and the app's documents (npm run data).
//   node say.mjs out.wav +112:1-4                  a passage; "+" says the isti'adhah before it
//   node say.mjs out.wav 2:255 --without 3         the same without its fourth word
//   node say.mjs out.wav "قُلهُوَللَااهُءَحَدڇ"            any sounds
import { execFileSync } from 'node:child_process';
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { ayahSounds, wordsAndStops } from '../../data/sounds.mjs';

const RATE = 16_000;
const LAYER = join(import.meta.dirname, '../../data/built/layers/ar.json');
const ISTIADHAH = 'ءَعُۥۥذُبِللَااهِمِنَششَييطَاانِررَجِۦۦم';

/** The voice's own sign for each sound. */
const SIGNS = Object.fromEntries(
  'ء? بb تt ثT جdZ حH خX دd ذD رR زz سs شS صs[ ضdH طt[ ظZ عA غQ فf قq كk لl مm نn هh وw يj ٲ? َa ُu ِi ڇ@ ۜ_:'
    .split(' ')
    .map(([sound, ...sign]) => [sound, sign.join('')]),
);
const LONG = { ا: 'a:', ۥ: 'u:', ۦ: 'i:', ـ: 'e:' };

/** Long vowels last half as many beats as they have letters. */
function signs(sounds) {
  const found = sounds.matchAll(/([َُِ]?)(ا+|ۥ+|ۦ+|ـ+)|ںںں|۾۾۾|./gu);
  const spoken = Array.from(found, ([all, , long]) => {
    if (long)
      return Array(Math.max(1, long.length >> 1))
        .fill(LONG[long[0]])
        .join(' ');
    if (all === 'ںںں') return 'n n';
    if (all === '۾۾۾') return 'm m';
    return SIGNS[all] ?? '';
  });
  return `[[${spoken.join(' ')}]]`;
}

function passage(text, without) {
  const [, preamble, surah, from, to = from] = /^(\+?)(\d+):(\d+)(?:-(\d+))?$/.exec(text);
  const ayahs = JSON.parse(readFileSync(LAYER, 'utf8')).surahs[surah - 1].slice(from - 1, to);
  const spoken = ayahs.map((ayah) => ayahSounds(wordsAndStops(ayah).words));
  if (without !== undefined) spoken[0].splice(without, 1);
  return preamble ? [[ISTIADHAH], ...spoken] : spoken;
}

/** A recording of 16-bit samples at the recogniser's rate. */
function resampled(wav) {
  const start = wav.indexOf('data') + 8;
  const step = wav.readUInt32LE(24) / RATE;
  const count = Math.floor(((wav.length - start) / 2 - 1) / step);
  const header = Buffer.from(wav.subarray(0, start));
  header.writeUInt32LE(start - 8 + 2 * count, 4);
  header.writeUInt32LE(RATE, 24);
  header.writeUInt32LE(2 * RATE, 28);
  header.writeUInt32LE(2 * count, start - 4);
  const samples = Buffer.alloc(2 * count);
  for (let i = 0; i < count; i++) {
    const at = start + 2 * Math.floor(i * step);
    const [one, next] = [wav.readInt16LE(at), wav.readInt16LE(at + 2)];
    samples.writeInt16LE(Math.round(one + (next - one) * ((i * step) % 1)), 2 * i);
  }
  return Buffer.concat([header, samples]);
}

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    without: { type: 'string' },
    voice: { type: 'string', default: 'ar' },
    speed: { type: 'string', default: '110' },
  },
});
const [out, what] = positionals;
const spoken = /^\+?\d/.test(what) ? passage(what, values.without) : [[what]];
const text = spoken.map((words) => words.map(signs).join(' ')).join(' [[_: _:]] ');
const recording = execFileSync('espeak-ng', ['-v', values.voice, '-s', values.speed, '--stdout', text], {
  maxBuffer: 10 ** 9,
});
writeFileSync(out, resampled(recording));
