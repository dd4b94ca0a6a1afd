import { clamp } from '@/core/numbers';
import { QURAN_PACKS } from './built-in-voices';
import type { QuranPack } from './terms';

// Finds the sound files of a voice, and tells when each ayah begins in them.

/** The downloaded pack files. `url` also works for a missing file. */
export type PackStore = {
  has(pack: string, file: string): boolean;
  url(pack: string, file: string): string;
};

export type Prelude = 'istiadhah' | 'basmala';

export type PackFiles = {
  has(surah: number): boolean;
  url(surah: number): string;
  prelude(which: Prelude): string | undefined;
};

/** Start and end of every ayah, by surah, in milliseconds of the surah's file. */
export type AyahCueTable = { id: string; surahs: Record<string, [startMs: number, endMs: number][]> };
export type AyahCue = { startMs: number; endMs: number };
/** When each word of an ayah begins. Words count from 1, and some may be missing. */
export type WordTimeline = readonly (readonly [ms: number, word: number])[];
/** By surah: the timeline of each ayah, or null. */
export type WordCueTable = { id: string; surahs: Record<string, (WordTimeline | null)[]> };

/** Packs that were replaced by another one. */
export const RETIRED_PACKS: Readonly<Record<string, string>> = { delmir: 'delmir-kasvel' };

export const currentPackId = (id: string) => (Object.hasOwn(RETIRED_PACKS, id) ? RETIRED_PACKS[id] : id);

/** The name of a voice that is no longer listed, recovered from its id. */
export const unlistedVoiceName = (id: string) =>
  QURAN_PACKS.find((pack) => pack.id === id)?.voice ??
  id.replace(/(^|-)(\w)/g, (_, hyphen, letter) => (hyphen && ' ') + letter.toUpperCase());

export const packFileName = (pack: QuranPack, surah: number) => pack.files.replace('{n}', String(surah));

/** Finds a pack's files inside the app or among the downloads. */
export function packFiles(pack: QuranPack, store?: PackStore): PackFiles {
  const bundled = pack.location === 'bundled';
  const inside = (surah: number) => bundled && pack.bundled.includes(surah);
  const insideUrl = (file: string) => `audio/quran/${pack.id}/${file}`;
  return {
    has: (surah) => inside(surah) || !!store?.has(pack.id, packFileName(pack, surah)),
    url(surah) {
      const file = packFileName(pack, surah);
      return inside(surah) || !store ? insideUrl(file) : store.url(pack.id, file);
    },
    prelude(which) {
      const file = pack.preludes?.[which];
      if (!file) return undefined;
      if (bundled) return insideUrl(file);
      return store?.has(pack.id, file) ? store.url(pack.id, file) : undefined;
    },
  };
}

export const packCues = (table: AyahCueTable, surah: number): AyahCue[] =>
  (table.surahs[surah] ?? []).map(([startMs, endMs]) => ({ startMs, endMs }));

/** Where on a seek bar each ayah after the first begins, from 0 to 1. */
export function ayahTicks(cues: readonly AyahCue[], total: number) {
  const length = total > 0 ? total : (cues.at(-1)?.endMs ?? 0);
  if (length <= 0) return [];
  return cues.slice(1).map((cue) => clamp(cue.startMs / length, 0, 1));
}

/** The ayah being recited, or 0 before the first. */
export const ayahAtMs = (cues: readonly AyahCue[], ms: number) =>
  cues.findLastIndex(({ startMs }) => startMs <= ms) + 1;

/** The word being recited, or 0 before the first. */
export const wordAt = (timeline: WordTimeline, ms: number) =>
  timeline.findLast(([start]) => start <= ms)?.[1] ?? 0;
