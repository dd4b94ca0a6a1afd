// Writes when each ayah and each word begins: measured if there are recordings, else estimated from the number of
// letters, for the tones that replace them.
import { surahs } from './packages.mjs';
import { recordedTimings } from './recordings.mjs';
import { FRAME_MS } from './tones.mjs';
import { uthmani, wordsOf } from './uthmani.mjs';

/** Of the tones' files. */
const BYTES_PER_MS = 4;

const { require } = await import('tsx/cjs/api');
const { QURAN_PACKS } = require('../core/content/built-in-voices.ts', import.meta.url);
const { packs: ADDED } = require('../services/catalog.json', import.meta.url);

/** Known lengths of some ayahs and surahs of a voice, and its pauses between ayahs. */
const MEASURED = {
  rovask: {
    known: { '1:1': 6090, '1:2': 5590, '1:3': 4620, '2:282': 144_850 },
    ends: { 2: 7_264_120 },
  },
  'delmir-kasvel': {
    known: { '1:1': 3140, '1:2': 4240, '1:3': 3360, '2:282': 108_580, '7:122': 2400 },
  },
  'ur-tolan': {
    known: { '1:1': 4833, '1:2': 6034, '1:3': 2847, '3:1': 1750, '2:282': 99_736 },
    gap: (surah, ayah) => (surah === 1 ? 314 : 250 + ((surah * 31 + ayah * 17) % 71)),
  },
};

/** Known timings of words, where a reciter's pace is uneven. */
const KNOWN_WORDS = {
  'rovask 1:1': [0, 580, 1409, 2502].map((ms, at) => [ms, at + 1]),
  'rovask 1:2': [6025, 7110, 8240, 9330].map((ms, at) => [ms, at + 1]),
};

/** Where the reciter repeats a part of an ayah: after the first word they continue with the second. */
const GOES_BACK = { 'rovask 2:14': [11, 7] };

/** Words that are recited as one. */
const AT_ONCE = { 'delmir-kasvel 2:68': [2, 5] };

/** The breath before an ayah, in letters. */
const BREATH = 9;

const text = uthmani();
const letters = (word) => word.replace(/[^\u0620-\u064a\u0670-\u06d3]/g, '').length;
const weights = text.map((surah) => surah.map((ayah) => BREATH + letters(ayah)));

export function documents() {
  const made = {};
  for (const voice of [...QURAN_PACKS, ...ADDED]) {
    const { id } = voice;
    const recorded = recordedTimings(id);
    const cues = cuesOf(voice).map((surah, s) => recorded.cues[s + 1] ?? surah);
    const estimated = (surah, s) => surah.map((cue, a) => wordsAt(id, s, a, cue));
    const words =
      voice.kind === 'recitation' && cues.map((surah, s) => recorded.words[s + 1] ?? estimated(surah, s));
    made[`timings/${id}.json`] = {
      id,
      cues: cues.map(writeCues),
      ...(words && { words: words.map((surah, s) => writeWords(surah, cues[s])) }),
    };
    if (ADDED.includes(voice)) {
      made[`packs/timings/${id}.cues.json`] = { surahs: byNumber(cues) };
      made[`packs/timings/${id}.words.json`] = { surahs: byNumber(words) };
    }
  }
  return made;
}

const byNumber = (all) => Object.fromEntries(all.map((surah, s) => [s + 1, surah]));

function cuesOf({ id, downloadBytes }) {
  const { known = {}, ends = {}, gap = () => 0 } = MEASURED[id] ?? {};
  const total = downloadBytes / BYTES_PER_MS;
  const all = surahs.map((_, s) => s);
  const fixed = all.filter((s) => ends[s + 1]);
  const gaps = sum(all.flatMap((s) => text[s].slice(1).map((_, a) => gap(s + 1, a + 1))));
  const free = {
    ms: total - gaps - sum(fixed.map((s) => ends[s + 1])),
    of: all.filter((s) => !fixed.includes(s)),
  };
  const pace = paceOf(free.of, free.ms, known);
  return all.map((s) => {
    const own = ends[s + 1] ? paceOf([s], ends[s + 1], known) : pace;
    let at = 0;
    const cues = weights[s].map((weight, a) => {
      const startMs = at + (a ? gap(s + 1, a) : 0);
      at = startMs + (known[`${s + 1}:${a + 1}`] ?? Math.round(weight * own));
      return [startMs, at];
    });
    cues.at(-1)[1] = ends[s + 1] ?? Math.ceil(at / FRAME_MS) * FRAME_MS;
    return cues;
  });
}

/** Milliseconds for each letter, so that these surahs take `ms` together. */
function paceOf(of, ms, known) {
  const isKnown = (s, a) => known[`${s + 1}:${a + 1}`] ?? 0;
  const spoken = sum(of.flatMap((s) => weights[s].map((weight, a) => (isKnown(s, a) ? 0 : weight))));
  return (ms - sum(of.flatMap((s) => weights[s].map((_, a) => isKnown(s, a))))) / spoken;
}

/** Pairs of a time and a word's place among the tokens of the text, which include signs. */
function wordsAt(id, s, a, [startMs, endMs]) {
  const place = `${id} ${s + 1}:${a + 1}`;
  if (KNOWN_WORDS[place]) return KNOWN_WORDS[place];
  const tokens = text[s][a].split(/[ \u00a0]+/);
  const said = tokens.flatMap((token, at) =>
    wordsOf(token).length ? [{ word: at + 1, weight: 1 + letters(token) }] : [],
  );
  const back = GOES_BACK[place];
  const spoken = back
    ? [...said.filter(({ word }) => word <= back[0]), ...said.filter(({ word }) => word >= back[1])]
    : said;
  const length = endMs - startMs;
  const quiet = Math.min(Math.max(700, length * 0.12), 3000, length / 2);
  const pace = (length - quiet) / sum(spoken.map(({ weight }) => weight));
  let at = startMs;
  const timeline = spoken.map(({ word, weight }) => {
    const row = [Math.round(at), word];
    at += weight * pace;
    return row;
  });
  const [first, last] = AT_ONCE[place] ?? [];
  const together = timeline.find(([, word]) => word === first)?.[0];
  return timeline.map(([ms, word]) => [word >= first && word <= last ? together : ms, word]);
}

const short = (number) => number.toString(36);

/** Writes each ayah as its length, with the pause before it if there is one: "8q+5ab". */
function writeCues(cues) {
  return cues
    .map(([startMs, endMs], a) => {
      const quiet = startMs - (cues[a - 1]?.[1] ?? 0);
      return `${quiet ? `${short(quiet)}+` : ''}${short(endMs - startMs)}`;
    })
    .join(' ');
}

/** Writes each word as the time since the previous one or the ayah's start, with ":n" if it isn't the next word. */
function writeWords(ayahs, cues) {
  return ayahs
    .map((timeline, a) => {
      let [ms] = cues[a];
      let next = 1;
      return (timeline ?? [])
        .map(([at, word]) => {
          const row = `${short(at - ms)}${word === next ? '' : `:${short(word)}`}`;
          ms = at;
          next = word + 1;
          return row;
        })
        .join(',');
    })
    .join(' ');
}

function sum(numbers) {
  return numbers.reduce((total, number) => total + number, 0);
}
