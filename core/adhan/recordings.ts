import type { FardPrayer } from '@/core/prayer/terms';

/** What the muezzin calls. The takbir is called two at a time. */
export const ADHAN_PHRASES = {
  takbir: 'اللَّهُ أَكْبَرُ اللَّهُ أَكْبَرُ',
  shahadaTawhid: 'أَشْهَدُ أَنْ لاَ إِلَهَ إِلاَّ اللَّهُ',
  shahadaRisala: 'أَشْهَدُ أَنَّ مُحَمَّدًا رَسُولُ اللَّهِ',
  hayyaSalah: 'حَيَّ عَلَى الصَّلاَةِ',
  hayyaFalah: 'حَيَّ عَلَى الْفَلاَحِ',
  tathwib: 'الصَّلاَةُ خَيْرٌ مِنَ النَّوْمِ',
  tahlil: 'لاَ إِلَهَ إِلاَّ اللَّهُ',
} as const;
export type AdhanPhrase = keyof typeof ADHAN_PHRASES;

/** The listener's answer to the calls to prayer and to success. */
export const ADHAN_RESPONSE = 'لاَ حَوْلَ وَلاَ قُوَّةَ إِلاَّ بِاللَّهِ';

export const SALAWAT_LINES = [
  'اللَّهُمَّ صَلِّ عَلَى مُحَمَّدٍ، وَعَلَى آلِ مُحَمَّدٍ، كَمَا صَلَّيْتَ عَلَى إِبْرَاهِيمَ وَعَلَى آلِ إِبْرَاهِيمَ، إِنَّكَ حَمِيدٌ مَجِيدٌ',
] as const;

export const DUA_LINES = [
  'اللَّهُمَّ رَبَّ هَذِهِ الدَّعْوَةِ التَّامَّةِ',
  'وَالصَّلاَةِ الْقَائِمَةِ',
  'آتِ مُحَمَّدًا الْوَسِيلَةَ وَالْفَضِيلَةَ',
  'وَابْعَثْهُ مَقَامًا مَحْمُودًا الَّذِي وَعَدْتَهُ',
] as const;

/** Where the texts were reported, each with the digest of its wording above, so that no edit slips into it. */
export const ADHAN_TEXT_SOURCES = {
  adhan: { ref: 'Abu Dawud 499', sha256: '8e32d3dab7950289227b2a60b2b45e8b7eb749aba154e46bbed1ae943123d592' },
  tathwib: {
    ref: 'Abu Dawud 500',
    sha256: '2070029ab162d6df13d075a456f18ba81470bf8d6066f55fbd11384c22886e39',
  },
  response: { ref: 'Muslim 385', sha256: 'a8e6d5234a3ff1db28da4a622387cc84be1ad574b3d3c30cfc83d5deeee88982' },
  salawat: {
    ref: 'Bukhari 3370',
    sha256: 'ffc08f7026ae003692cbb9be03b8bc91e8274b316e000ecb9064bd337d440620',
  },
  dua: { ref: 'Bukhari 614', sha256: '22cb6db6f9a16ed376845c82ab8bc3f0234bb47b69a4493a4c75a022e520e9f9' },
} as const;

/** A stretch of a recording, in milliseconds from its start. */
export type Span = { startMs: number; endMs: number };
type AdhanCue = Span & { phrase: AdhanPhrase };
export type AdhanRecording = { file: string; cues: readonly AdhanCue[] };
export type RecordingKind = 'standard' | 'fajr';

const CALL: AdhanPhrase[] = [
  'takbir',
  'takbir',
  'shahadaTawhid',
  'shahadaTawhid',
  'shahadaRisala',
  'shahadaRisala',
  'hayyaSalah',
  'hayyaSalah',
  'hayyaFalah',
  'hayyaFalah',
];
const CLOSE: AdhanPhrase[] = ['takbir', 'tahlil'];

const ORDER: Record<RecordingKind, AdhanPhrase[]> = {
  standard: [...CALL, ...CLOSE],
  fajr: [...CALL, 'tathwib', 'tathwib', ...CLOSE],
};

// Measured on each recording, in ms: the start and the end of the first phrase, then of the second, and so
// on.

export const ADHAN_RECORDINGS: Record<RecordingKind, AdhanRecording> = {
  standard: recording(
    'audio/adhan-standard.mp3',
    'standard',
    [
      0, 18130, 20460, 38200, 40200, 61500, 63220, 80740, 83430, 103300, 104960, 124180, 125660, 143970,
      145570, 168170, 169420, 191530, 192930, 213220, 213800, 224400, 225260, 248080,
    ],
  ),
  fajr: recording(
    'audio/adhan-fajr.mp3',
    'fajr',
    [
      0, 17920, 23100, 43110, 47510, 67350, 71600, 91200, 95570, 114030, 117390, 136940, 141670, 160400,
      163530, 182310, 185300, 203450, 206080, 224640, 228550, 245070, 248460, 266430, 268280, 282720, 283720,
      302400,
    ],
  ),
};

/** The dua after the adhan, line by line. The credit names the reciter and where the recording is from. */
export const DUA_RECORDING = {
  file: 'audio/dua-after-adhan.mp3',
  lines: spansOf([820, 5490, 5910, 8890, 9400, 12890, 13700, 17460]),
  credit: '',
};

/** The default recordings as sounds of the phone, which its notices can play. */
export const ADHAN_AUDIO = { standard: { uri: 'adhan_standard' }, fajr: { uri: 'adhan_fajr' } } as const;

/** Fajr's adhan has a phrase of its own. */
export const recordingKind = (prayer: FardPrayer): RecordingKind => (prayer === 'fajr' ? 'fajr' : 'standard');

/** Which span is current: the last one that has begun, also in the pause after it; -1 before the first. */
export function cueAt(spans: readonly { startMs: number }[], ms: number): number {
  const later = spans.findIndex(({ startMs }) => startMs > ms);
  return (later < 0 ? spans.length : later) - 1;
}

export function recording(file: string, kind: RecordingKind, bounds: number[]): AdhanRecording {
  const spans = spansOf(bounds);
  const phrases = ORDER[kind];
  if (spans.length !== phrases.length) throw new Error('adhan cues: phrase and span counts differ');
  return { file, cues: spans.map((span, at) => ({ phrase: phrases[at], ...span })) };
}

function spansOf(bounds: number[]): Span[] {
  return bounds.flatMap((startMs, at) => (at % 2 ? [] : [{ startMs, endMs: bounds[at + 1] }]));
}
