import type { AyahPlace } from '../../quran/places';
import { compact, words } from './arabic';
import { fragmentScore, ratio, roundTo } from './measures';
import {
  concatenatedSpanTokenIds,
  joinedSpanPhonemes,
  type QuranDB,
  spansOf,
  type VerseRecord,
} from './verse-database';

/** A verse, or some in a row, that a transcript may be. */
export type VerseCandidate = AyahPlace & {
  readonly ayah_end?: number;
  readonly text: string;
  readonly phonemes_joined: string;
  readonly phoneme_token_ids: readonly number[];
  /** With the bonus of a verse that continues the last one. */
  readonly stage_a_score: number;
  readonly raw_score: number;
  readonly bonus: number;
  readonly kind: 'single' | 'span';
  readonly surah_rank?: number;
};

export type MatchedVerse = AyahPlace & {
  readonly ayah_end?: number | null;
  readonly text: string;
  readonly phonemes_joined: string;
  readonly score: number;
  readonly raw_score: number;
  readonly bonus: number;
  readonly runners_up?: readonly (AyahPlace & { readonly score: number; readonly phonemes_joined: string })[];
};

/** For a query this short, matching a verse's beginning is enough. */
const SHORT_QUERY = 10;
const FRAGMENT_QUERY = 8;
const BONUSES = [0.22, 0.12, 0.06];

type Scored = { readonly verse: VerseRecord; readonly score: number; readonly bonus: number };
const combined = ({ score, bonus }: Omit<Scored, 'verse'>) => Math.min(1, score + bonus);

/** The first words of two texts, as many as both have. */
function headRatio(query: readonly string[], text: readonly string[]) {
  const count = Math.min(query.length, text.length);
  return count ? ratio(query.slice(0, count).join(' '), text.slice(0, count).join(' ')) : 0;
}

/** How well a very short query fits a verse's beginning or first word. */
function shortQueryBoost(query: string, verse: VerseRecord, bare: boolean) {
  const target = (bare && verse.phonemes_joined_no_bsm_ns) || verse.phonemes_joined_ns;
  if (!target) return 0;
  const word = bare ? words(verse.phonemes_joined_no_bsm ?? '')[0] : verse.phoneme_words[0];
  return Math.max(ratio(query, target.slice(0, query.length + 6)), word ? ratio(query, word) : 0);
}

/** How alike the query and a verse are, as a whole or at a short query's beginning. */
export function verseScore(query: string, verse: VerseRecord) {
  const short = compact(query);
  const boost = (bare: boolean) => (short.length <= SHORT_QUERY ? shortQueryBoost(short, verse, bare) : 0);
  const whole = Math.max(ratio(query, verse.phonemes_joined), boost(false));
  const bare = verse.phonemes_joined_no_bsm;
  return bare ? Math.max(whole, ratio(query, bare), boost(true)) : whole;
}

/** Raises the score of a verse that contains the query. */
export function rescued(query: string, verse: VerseRecord, score: number, weight: number) {
  const text = verse.phonemes_joined_ns ?? '';
  if (query.length < FRAGMENT_QUERY || query.length >= 0.8 * text.length) return score;
  const bare = verse.phonemes_joined_no_bsm_ns;
  const found = Math.max(fragmentScore(query, text), bare ? fragmentScore(query, bare) : 0);
  return found > score ? score + weight * (found - score) : score;
}

/** The end of the query as the beginning of a verse: the reciter has gone on to it. */
function suffixPrefixScore(query: string, text: string) {
  const [heard, verse] = [query.split(' '), text.split(' ')];
  if (heard.length < 2 || verse.length < 2) return 0;
  const most = Math.min(4, Math.floor(heard.length / 2));
  const tails = Array.from({ length: most }, (_, i) => heard.slice(i + 1));
  return Math.max(0, ...tails.map((tail) => ratio(tail.join(' '), verse.slice(0, tail.length).join(' '))));
}

/** Which verses would continue the last one. */
function continuationBonuses(db: QuranDB, hint: AyahPlace | null) {
  if (!hint) return new Map<VerseRecord, number>();
  const { surah, ayah } = hint;
  const next = db.getVerse(surah, ayah + 1)
    ? BONUSES.map((_, i) => db.getVerse(surah, ayah + 1 + i))
    : db.getSurah(surah + 1).slice(0, BONUSES.length);
  return new Map(next.flatMap((verse, i) => (verse ? [[verse, BONUSES[i]] as const] : [])));
}

const candidateFromVerse = ({ verse, score, bonus }: Scored): VerseCandidate => ({
  surah: verse.surah,
  ayah: verse.ayah,
  ayah_end: verse.ayah,
  text: verse.text_uthmani,
  phonemes_joined: verse.phonemes_joined,
  phoneme_token_ids: verse.phoneme_token_ids_no_bsm ?? verse.phoneme_token_ids ?? [],
  stage_a_score: combined({ score, bonus }),
  raw_score: score,
  bonus,
  kind: 'single',
});

const DEFAULTS = { maxSpan: 4, hint: null as AyahPlace | null, singleLimit: 32, topSurahs: 3, spanLimit: 32 };

/** Ranks all verses against a transcript, and runs of verses in the surahs that fit best. */
export function retrieveCandidates(db: QuranDB, query: string, options: Partial<typeof DEFAULTS> = {}) {
  const { maxSpan, hint, singleLimit, topSurahs, spanLimit } = { ...DEFAULTS, ...options };
  const heard = words(query);
  if (!heard.length) return { singles: [], spans: [], combined: [] };
  const bonuses = continuationBonuses(db, hint);
  const best = (one: Scored, other: Scored) => combined(other) - combined(one);

  const scored = db.verses
    .map((verse): Scored => {
      const bonus = bonuses.get(verse) ?? 0;
      const own = Math.max(verseScore(query, verse), headRatio(heard, verse.phoneme_words));
      return {
        verse,
        bonus,
        score: bonus ? Math.max(own, suffixPrefixScore(query, verse.phonemes_joined)) : own,
      };
    })
    .sort(best);
  const surahs = [...new Set(scored.map(({ verse }) => verse.surah))].slice(0, topSurahs);
  const singles = scored
    .map((one) => ({ ...one, score: rescued(compact(query), one.verse, one.score, 0.7) }))
    .sort(best)
    .slice(0, singleLimit)
    .map(candidateFromVerse);

  const spans = surahs
    .flatMap((surah, surah_rank) =>
      spansOf(db.getSurah(surah), maxSpan).map((span): VerseCandidate => {
        const [first, last] = [span[0], span[span.length - 1]];
        const text = joinedSpanPhonemes(span);
        const score = Math.max(ratio(query, text), headRatio(heard, words(text)));
        const bonus = bonuses.get(first) ?? 0;
        return {
          ...candidateFromVerse({ verse: first, score, bonus }),
          ayah_end: last.ayah,
          text: span.map((verse) => verse.text_uthmani).join(' '),
          phonemes_joined: text,
          phoneme_token_ids:
            db.ctcTokenTable[`${surah}:${first.ayah}:${last.ayah}`] ?? concatenatedSpanTokenIds(span),
          kind: 'span',
          surah_rank,
        };
      }),
    )
    .sort((one, other) => other.stage_a_score - one.stage_a_score)
    .slice(0, spanLimit);
  return { singles, spans, combined: [...singles, ...spans] };
}

/** The best of all, if it is good enough. */
export function matchVerse(
  db: QuranDB,
  query: string,
  minScore = 0.3,
  maxSpan = 3,
  hint: AyahPlace | null = null,
  runnersUp = 0,
): MatchedVerse | null {
  const limits = { singleLimit: Math.max(runnersUp, 5), topSurahs: 20, spanLimit: 64 };
  const found = retrieveCandidates(db, query, { maxSpan, hint, ...limits });
  const [best] = [...found.combined].sort((one, other) => other.stage_a_score - one.stage_a_score);
  if (!best || best.stage_a_score < minScore) return null;
  const match = asMatch(best, best.stage_a_score);
  if (!runnersUp) return match;
  const runners_up = found.singles.slice(0, runnersUp).map((one) => ({
    surah: one.surah,
    ayah: one.ayah,
    raw_score: roundTo(one.raw_score, 3),
    bonus: roundTo(one.bonus, 3),
    score: roundTo(one.stage_a_score, 3),
    phonemes_joined: one.phonemes_joined.slice(0, 60),
  }));
  return { ...match, runners_up };
}

export function asMatch(candidate: VerseCandidate, score: number): MatchedVerse {
  const { surah, ayah, ayah_end, text, phonemes_joined, raw_score, bonus } = candidate;
  return { surah, ayah, ayah_end, text, phonemes_joined, score, raw_score, bonus };
}

/** Verses short enough to be told by their sound alone. */
export const getShortVerseCandidates = (db: QuranDB, mostTokens = 15): VerseCandidate[] =>
  db.verses
    .map((verse) => ({
      ...candidateFromVerse({ verse, score: 0, bonus: 0 }),
      text: verse.phonemes_joined,
      ayah_end: undefined,
    }))
    .filter(({ phoneme_token_ids: { length } }) => length >= 1 && length <= mostTokens);

export const searchVerses = (db: QuranDB, text: string, count = 5) =>
  db.verses
    .map((verse) => ({ ...verse, score: ratio(text, verse.phonemes_joined) }))
    .sort((one, other) => other.score - one.score)
    .slice(0, count);
