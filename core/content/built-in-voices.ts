import type { QuranPack } from './terms';

const PRELUDES = { istiadhah: 'audhubillah.mp3', basmala: 'bismillah.mp3' };
const SOURCE =
  'Sample tones that the pack server generates together with their timings. They stand in until real recordings are licensed.';

/** The voices that need no catalog. */
export const QURAN_PACKS = [
  {
    id: 'rovask',
    kind: 'recitation',
    voice: 'Idris Rovask',
    arabicVoice: 'إدريس روفاسك',
    language: 'ar',
    files: '{n}.mp3',
    bitrateKbps: 32,
    credit: 'Recitation: Idris Rovask · Velmo sample tones and timings',
    source: SOURCE,
    bundled: [1, 12, 18, 19, 32, 36, 44, 48, 55, 56, 62, 67, 71, 73, 76, ...surahs(78, 114)],
    location: 'bundled',
    version: 1,
    downloadBytes: 366_131_927,
    leadMs: 250,
    preludes: PRELUDES,
  },
  {
    id: 'delmir-kasvel',
    kind: 'recitation',
    voice: 'Delmir & Kasvel',
    arabicVoice: 'ديلمير وكاسفل',
    language: 'ar',
    files: '{n}.mp3',
    bitrateKbps: 32,
    credit: 'Recitation: Harun Delmir and Salih Kasvel · Velmo sample tones',
    source: SOURCE,
    bundled: [],
    location: 'download',
    version: 1,
    downloadBytes: 291_540_750,
    leadMs: 250,
    preludes: PRELUDES,
  },
  {
    id: 'ur-tolan',
    kind: 'translation',
    voice: 'Yusuf Tolan',
    arabicVoice: 'یوسف تولان',
    language: 'ur',
    files: '{n}.mp3',
    bitrateKbps: 32,
    credit: 'Urdu translation: Abul A’la Maududi, read by Yusuf Tolan · Velmo sample tones',
    source: SOURCE,
    bundled: [],
    location: 'download',
    version: 1,
    downloadBytes: 258_770_864,
    leadMs: 0,
    translation: 'ur',
  },
] as const satisfies readonly QuranPack[];

export type BuiltInVoice = (typeof QURAN_PACKS)[number]['id'];

export const DEFAULT_RECITER: BuiltInVoice = 'rovask';

function surahs(first: number, last: number) {
  return Array.from({ length: last - first + 1 }, (_, i) => first + i);
}
