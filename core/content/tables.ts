import { parseJson, recordOrEmpty } from '@/core/json';
import { SURAHS } from '@/core/quran/surahs';
import type { TextLayerFile } from '@/core/quran/text';
import type { CatalogData, DataKind } from './data';
import type { AyahCueTable, WordCueTable } from './packs';

const AYAH_TEXT_MAX = 20_000;

/** Loads the texts and timings of what a catalog adds. Those inside the app are loaded elsewhere. */
export const catalogTables = (data: CatalogData) => ({
  text: loader(data, 'text', parseLayerText),
  cues: loader(data, 'cues', parsePackCues),
  words: loader(data, 'words', parsePackWords),
});

/** Caches a table until its file changes. */
function loader<Table>(data: CatalogData, kind: DataKind, parse: (text: string, id: string) => Table | null) {
  const kept = new Map<string, { sha256: string; table: Table }>();
  return async (id: string): Promise<Table | null> => {
    const ref = data.fileOf(id, kind);
    if (!ref) return null;
    const last = kept.get(id);
    if (last?.sha256 === ref.sha256) return last.table;
    const text = await data.get(ref);
    if (text === null) return null;
    const table = parse(text, id);
    if (!table) return data.refuse(ref, 'shape');
    kept.set(id, { sha256: ref.sha256, table });
    return table;
  };
}

/** Whether the text of a data file holds what its kind should. */
export function isReadable(kind: DataKind, text: string): boolean {
  const parse = { text: parseLayerText, cues: parsePackCues, words: parsePackWords }[kind];
  return parse(text, '') !== null;
}

export function parseLayerText(text: string, id: string): TextLayerFile | null {
  const { surahs, sha256 } = recordOrEmpty(parseJson(text));
  const whole =
    Array.isArray(surahs) &&
    surahs.length === SURAHS.length &&
    surahs.every((ayahs, i) => isSurah(ayahs, i + 1, isAyahText));
  if (!whole) return null;
  return { id, sha256: /^[0-9a-f]{64}$/.test(String(sha256)) ? String(sha256) : '', surahs };
}

export const parsePackCues = (text: string, id: string): AyahCueTable | null =>
  parseTimings<AyahCueTable['surahs']>(text, id, isCue);

export const parsePackWords = (text: string, id: string): WordCueTable | null =>
  parseTimings<WordCueTable['surahs']>(text, id, isTimeline);

/** A table needs at least one surah, and each surah needs all its ayahs. */
function parseTimings<Surahs>(text: string, id: string, isEntry: (entry: unknown) => boolean) {
  const surahs = recordOrEmpty(recordOrEmpty(parseJson(text)).surahs);
  const rows = Object.entries(surahs);
  const whole = rows.every(([key, ayahs]) => /^[1-9]\d*$/.test(key) && isSurah(ayahs, Number(key), isEntry));
  return whole && rows.length > 0 ? { id, surahs: surahs as Surahs } : null;
}

const isSurah = (ayahs: unknown, surah: number, isEntry: (entry: unknown) => boolean) =>
  Array.isArray(ayahs) && ayahs.length === SURAHS[surah - 1]?.ayahs && ayahs.every(isEntry);

const isAyahText = (text: unknown) =>
  typeof text === 'string' && text.length > 0 && text.length <= AYAH_TEXT_MAX;

const isMoment = (ms: unknown) => Number.isFinite(ms) && (ms as number) >= 0;

const isCue = (cue: unknown) =>
  Array.isArray(cue) && cue.length === 2 && cue.every(isMoment) && cue[0] <= cue[1];

const isTimeline = (marks: unknown) => marks === null || (Array.isArray(marks) && marks.every(isWordMark));

const isWordMark = (mark: unknown) =>
  Array.isArray(mark) && mark.length === 2 && isMoment(mark[0]) && Number.isInteger(mark[1]) && mark[1] >= 1;
