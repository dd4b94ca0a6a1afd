import {
  type AyahCue,
  type AyahCueTable,
  packCues,
  type WordCueTable,
  type WordTimeline,
} from '@/core/content/packs';

/** When a voice says each ayah and each word, in milliseconds of the surah's file. */
export type Timings = {
  id: string;
  /** One for each ayah; none for a surah that the voice doesn't have. */
  cues(surah: number): readonly AyahCue[];
  /** Word numbers are places among the tokens of the Arabic text, signs counted, from 1. */
  words(surah: number, ayah: number): WordTimeline;
};

/** The tables as bundled with the app: a line for each surah, numbers in base 36 (see data/timings.mjs). */
export type TimingsFile = { id: string; cues: string[]; words?: string[] };

/** Unpacks each surah when it is first needed: a voice says 77,430 words. */
export function readTimings({ id, cues, words }: TimingsFile): Timings {
  const cuesOf = memoized((surah) => readCues(cues[surah - 1]));
  const wordsOf = memoized((surah) => readWords(words?.[surah - 1], cuesOf(surah)));
  return { id, cues: cuesOf, words: (surah, ayah) => wordsOf(surah)[ayah - 1] ?? [] };
}

/** The timings of a voice from a catalog. */
export const tableTimings = (cues: AyahCueTable, words: WordCueTable | null): Timings => ({
  id: cues.id,
  cues: memoized((surah) => packCues(cues, surah)),
  words: (surah, ayah) => words?.surahs[surah]?.[ayah - 1] ?? [],
});

const number = (text: string) => parseInt(text, 36);

function readCues(line = ''): AyahCue[] {
  let at = 0;
  return line.split(' ').flatMap((ayah) => {
    if (!ayah) return [];
    const [length, quiet = '0'] = ayah.split('+').reverse();
    const startMs = at + number(quiet);
    at = startMs + number(length);
    return [{ startMs, endMs: at }];
  });
}

function readWords(line = '', cues: readonly AyahCue[]): WordTimeline[] {
  return line.split(' ').map((ayah, at) => {
    let ms = cues[at]?.startMs ?? 0;
    let word = 0;
    return ayah
      .split(',')
      .filter(Boolean)
      .map((entry) => {
        const [since, jump] = entry.split(':');
        ms += number(since);
        word = jump ? number(jump) : word + 1;
        return [ms, word] as const;
      });
  });
}

function memoized<Value>(make: (surah: number) => Value) {
  const made = new Map<number, Value>();
  return (surah: number) => {
    const value = made.get(surah) ?? make(surah);
    made.set(surah, value);
    return value;
  };
}
