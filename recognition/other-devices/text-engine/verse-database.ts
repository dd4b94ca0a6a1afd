import type { AyahPlace } from '../../quran/places';
import type { VerseText } from '../../session/verse-texts';
import { compact, words } from './arabic';
import type { CtcTokenTable } from './verse-adapter';

export type RawVerse = VerseText & { readonly text_clean?: string };

/** A verse with its recognition text: whole, in words and in tokens; of first verses also without the bismillah. */
export type VerseRecord = RawVerse & {
  readonly phonemes: string;
  readonly phonemes_joined: string;
  readonly phoneme_words: readonly string[];
  readonly phoneme_tokens?: readonly string[];
  readonly phoneme_token_ids?: readonly number[];
  readonly word_token_ends?: readonly number[];
  readonly phonemes_joined_ns?: string;
  readonly phonemes_joined_no_bsm?: string | null;
  readonly phonemes_joined_no_bsm_ns?: string | null;
  readonly phoneme_tokens_no_bsm?: readonly string[] | null;
  readonly phoneme_token_ids_no_bsm?: readonly number[] | null;
};

export type TokenEncoder = { encodeRawPhonemes(text: string): readonly number[] };

const BISMILLAH = 'bismi allahi arraHmaani arraHiimi';
const BISMILLAH_TOKENS = 31;
const BISMILLAH_WORDS = ['بسم', 'الله', 'الرحمن', 'الرحيم'];
const WORD_GAP = '|';

const key = (surah: number, ayah: number) => `${surah}:${ayah}`;

/** The verses of the Quran in their order, by place and by surah. */
export class QuranDB {
  readonly verses: readonly VerseRecord[];
  private readonly byRef: ReadonlyMap<string, VerseRecord>;
  private readonly surahs = new Map<number, VerseRecord[]>();

  constructor(
    records: readonly VerseRecord[],
    tokenEncoder?: TokenEncoder,
    readonly ctcTokenTable: CtcTokenTable = {},
  ) {
    this.verses = records.map((record) => complete(record, tokenEncoder));
    this.byRef = new Map(this.verses.map((verse) => [key(verse.surah, verse.ayah), verse]));
    for (const verse of this.verses)
      this.surahs.set(verse.surah, [...(this.surahs.get(verse.surah) ?? []), verse]);
  }

  get totalVerses() {
    return this.verses.length;
  }

  get surahCount() {
    return this.surahs.size;
  }

  /** Surah by surah, in the order of their first verses. */
  get bySurah(): readonly (readonly VerseRecord[])[] {
    return [...this.surahs.values()];
  }

  getVerse(surah: number, ayah: number) {
    return this.byRef.get(key(surah, ayah));
  }

  getSurah(surah: number): readonly VerseRecord[] {
    return this.surahs.get(surah) ?? [];
  }

  getNextVerse(surah: number, ayah: number): VerseRecord | undefined {
    const own = this.getSurah(surah);
    const at = own.findIndex((verse) => verse.ayah === ayah);
    return at < 0 ? undefined : (own[at + 1] ?? this.getSurah(surah + 1)[0]);
  }
}

/** Joins consecutive verses of a surah into one text, without a bismillah before the first. */
export const joinedSpanPhonemes = ([first, ...rest]: readonly VerseRecord[]) =>
  [first.phonemes_joined_no_bsm ?? first.phonemes_joined, ...rest.map((verse) => verse.phonemes_joined)].join(
    ' ',
  );

export const concatenatedSpanTokenIds = ([first, ...rest]: readonly VerseRecord[]) => [
  ...(first.phoneme_token_ids_no_bsm ?? first.phoneme_token_ids ?? []),
  ...rest.flatMap((verse) => verse.phoneme_token_ids ?? []),
];

/** Returns every run of consecutive verses up to this length. */
export const spansOf = (surah: readonly VerseRecord[], longest: number) =>
  surah.flatMap((_, start) =>
    Array.from({ length: Math.max(0, longest - 1) }, (_, i) => surah.slice(start, start + i + 2)).filter(
      (span, i) => span.length === i + 2,
    ),
  );

/** True for a first verse whose text begins with the bismillah that opens its surah. */
const opensWithBismillah = ({ surah, ayah }: AyahPlace) => ayah === 1 && surah !== 1 && surah !== 9;

function complete(record: VerseRecord, encoder?: TokenEncoder): VerseRecord {
  const tokens = record.phoneme_tokens?.length ? record.phoneme_tokens : words(record.phonemes);
  const bare = opensWithBismillah(record) ? withoutBismillah(record, tokens) : NO_BISMILLAH;
  const joined = bare.phonemes_joined_no_bsm;
  const bareIds = encoder
    ? bare.phoneme_tokens_no_bsm && encoder.encodeRawPhonemes(bare.phoneme_tokens_no_bsm.join(' '))
    : (bare.phoneme_token_ids_no_bsm ?? record.phoneme_token_ids_no_bsm ?? null);
  return {
    ...record,
    ...bare,
    phoneme_tokens: tokens,
    phonemes_joined_ns: compact(record.phonemes_joined),
    phonemes_joined_no_bsm_ns: joined === null ? null : compact(joined),
    phoneme_token_ids: encoder
      ? encoder.encodeRawPhonemes(record.phonemes)
      : (record.phoneme_token_ids ?? []),
    phoneme_token_ids_no_bsm: bareIds,
    word_token_ends: record.word_token_ends?.length ? record.word_token_ends : wordEnds(tokens),
  };
}

type Bare = {
  phonemes_joined_no_bsm: string | null;
  phoneme_tokens_no_bsm: readonly string[] | null;
  phoneme_token_ids_no_bsm?: readonly number[] | null;
};
const NO_BISMILLAH: Bare = { phonemes_joined_no_bsm: null, phoneme_tokens_no_bsm: null };

/** The bismillah is spelled in sounds or, for a model of words, in letters. */
function withoutBismillah(record: VerseRecord, tokens: readonly string[]): Bare {
  const { phoneme_words = [], word_token_ends = [], phoneme_token_ids = [], phonemes_joined } = record;
  const count = BISMILLAH_WORDS.length;
  if (phoneme_words.length > count && BISMILLAH_WORDS.every((word, i) => phoneme_words[i] === word)) {
    const end = word_token_ends[count - 1] ?? 0;
    return {
      phonemes_joined_no_bsm: phoneme_words.slice(count).join(' '),
      phoneme_tokens_no_bsm: end > 0 && tokens.length > end ? tokens.slice(end) : null,
      phoneme_token_ids_no_bsm:
        end > 0 && phoneme_token_ids.length > end ? phoneme_token_ids.slice(end) : null,
    };
  }
  if (!phonemes_joined.startsWith(BISMILLAH)) return NO_BISMILLAH;
  const rest = tokens.slice(BISMILLAH_TOKENS);
  const bare = rest[0] === WORD_GAP ? rest.slice(1) : rest;
  return {
    phonemes_joined_no_bsm: phonemes_joined.slice(BISMILLAH.length).trim() || null,
    phoneme_tokens_no_bsm: bare.length ? bare : null,
  };
}

/** Counts tokens up to the last of each word. */
function wordEnds(tokens: readonly string[]) {
  const isEnd = (at: number) =>
    tokens[at] !== WORD_GAP && (at + 1 === tokens.length || tokens[at + 1] === WORD_GAP);
  return tokens.flatMap((_, at) => (isEnd(at) ? [at + 1] : []));
}
