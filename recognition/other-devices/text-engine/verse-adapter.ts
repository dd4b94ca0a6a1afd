import { compact, normalizeArabic, words } from './arabic';
import type { TextCTCDecoder } from './text-decoder';
import type { RawVerse, VerseRecord } from './verse-database';

/** The pieces that spell each verse, under "2:255:255"; spans of verses may have their own. */
export type CtcTokenTable = Readonly<Record<string, readonly number[]>>;

/** Verses with what the matchers need of them. */
export const adaptQuranTextData = (
  verses: readonly RawVerse[],
  table: CtcTokenTable,
  decoder: TextCTCDecoder,
): VerseRecord[] =>
  verses.map((verse) => {
    const text_clean = normalizeArabic(verse.text_clean ?? verse.text_uthmani);
    const ids = table[`${verse.surah}:${verse.ayah}:${verse.ayah}`] ?? [];
    const phonemes = decoder.tokenIdsToText(ids) || text_clean;
    return {
      ...verse,
      text_clean,
      phonemes,
      phonemes_joined: phonemes,
      phonemes_joined_ns: compact(phonemes),
      phoneme_words: words(phonemes),
      phoneme_tokens: decoder.tokenIdsToRawTokens(ids),
      phoneme_token_ids: ids,
      word_token_ends: decoder.tokenIdsToWordEnds(ids),
      phonemes_joined_no_bsm: null,
      phonemes_joined_no_bsm_ns: null,
      phoneme_tokens_no_bsm: null,
      phoneme_token_ids_no_bsm: null,
    };
  });

/** Checks some verses, and returns those whose pieces don't spell them. */
export function validateCtcTokenRoundTrip(
  records: readonly VerseRecord[],
  decoder: TextCTCDecoder,
  samples = 24,
): string[] {
  const step = Math.max(1, Math.floor(records.length / samples));
  return records
    .filter((_, i) => i % step === 0)
    .flatMap(({ surah, ayah, phoneme_token_ids = [], text_clean, text_uthmani }) => {
      if (!phoneme_token_ids.length) return [`${surah}:${ayah} has no CTC token ids`];
      const [spelled, text] = [
        decoder.tokenIdsToText(phoneme_token_ids),
        normalizeArabic(text_clean ?? text_uthmani),
      ];
      return spelled && text && spelled !== text ? [`${surah}:${ayah} token decode mismatch`] : [];
    });
}
