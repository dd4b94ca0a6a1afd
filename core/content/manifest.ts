import { packFileName } from '@/core/content/packs';
import type { QuranPack } from '@/core/content/terms';

export type PackFile = { name: string; bytes: number; sha256: string };
/** What the pack server has of a voice. */
export type PackManifest = readonly PackFile[];

export const SURAH_NUMBERS: readonly number[] = Array.from({ length: 114 }, (_, at) => at + 1);

/** What is said before a surah. */
export const openingNames = ({ preludes }: QuranPack): string[] =>
  [preludes?.istiadhah, preludes?.basmala].filter((name) => name !== undefined);

/** All files that belong to a voice, the openings first. */
export const packFileNames = (pack: QuranPack): string[] => [
  ...openingNames(pack),
  ...SURAH_NUMBERS.map((surah) => packFileName(pack, surah)),
];

/** The files needed to hear these surahs. */
export const filesFor = (pack: QuranPack, surahs: readonly number[]): string[] => [
  ...openingNames(pack),
  ...surahs.map((surah) => packFileName(pack, surah)),
];

/**
 * Only files that belong to the voice are taken from a server's word, and only with a digest and a size that a surah can
 * have. Null when there is none.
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

export const manifestAddress = (server: string, pack: string) =>
  `${server}/recitations/${pack}/manifest.json`;
export const blobUrl = (server: string, pack: string, name: string) =>
  `${server}/recitations/${pack}/${encodeURIComponent(name)}`;
