import { packFileName } from './packs';
import type { QuranPack } from './terms';

// Names the sound files of a voice, and reads the pack server's list of them.

export type PackFile = { name: string; bytes: number; sha256: string };
/** The files that the pack server has for a voice. */
export type PackManifest = readonly PackFile[];

export const SURAH_NUMBERS: readonly number[] = Array.from({ length: 114 }, (_, at) => at + 1);

/** The files played before a surah. */
export const openingNames = ({ preludes }: QuranPack): string[] =>
  [preludes?.istiadhah, preludes?.basmala].filter((name) => name !== undefined);

/** All files of a voice, the openings first. */
export const packFileNames = (pack: QuranPack): string[] => [
  ...openingNames(pack),
  ...SURAH_NUMBERS.map((surah) => packFileName(pack, surah)),
];

/** The files needed to play these surahs. */
export const filesForSurahs = (pack: QuranPack, surahs: readonly number[]): string[] => [
  ...openingNames(pack),
  ...surahs.map((surah) => packFileName(pack, surah)),
];

/**
 * Reads the server's list, and ignores entries that aren't files of the voice or have no digest or an impossible size.
 * Null if none is left.
 */
export function readManifest(pack: QuranPack, told: unknown): PackManifest | null {
  const files = (told as { files?: unknown } | null)?.files;
  if (!Array.isArray(files)) return null;
  const names = new Set(packFileNames(pack));
  const known = files.filter(
    (file): file is PackFile =>
      names.has(file?.name) &&
      Number.isSafeInteger(file.bytes) &&
      file.bytes > 0 &&
      file.bytes <= pack.downloadBytes &&
      /^[0-9a-f]{64}$/i.test(file.sha256),
  );
  return known.length > 0 ? known : null;
}

export const manifestUrl = (server: string, pack: string) => `${server}/recitations/${pack}/manifest.json`;
export const blobUrl = (server: string, pack: string, name: string) =>
  `${server}/recitations/${pack}/${encodeURIComponent(name)}`;
