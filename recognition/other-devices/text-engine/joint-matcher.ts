/*
 * Scores a phoneme transcript against single verses and runs of neighbouring verses by edit
 * distance, after letter n-grams have narrowed the field where that pays. A first ranking gives a
 * top match. Depending on its score and on where it starts, that match is returned, replaced by a
 * run from the start of a surah, or compared with runs from the whole text. The n-grams and the
 * table of runs are built on first use and kept, so the verse records must not change afterwards.
 */
import { compact } from './arabic';
import { fragmentScore, ratio, roundTo } from './measures';
import { type Ngrams, ngramsOf, overlap } from './ngrams';
import { type MatchedVerse, rescued, verseScore } from './verse-candidates';
import { joinedSpanPhonemes, type QuranDB, spansOf, type VerseRecord } from './verse-database';

const RESULTS = 18;
const SINGLES = 32;
const SPAN_SURAHS = 32;
const LONGEST_SPAN = 6;
const LONGEST_RESCUE = 7;
const FRAGMENT_WEIGHT = 0.82;
/** Below this score the ranking is too uncertain. */
const WEAK = 0.62;
const KEPT = 12;
const OPENING = { query: 34, score: 0.5, margin: -0.02, preferredUpTo: 115 };
const GLOBAL = { query: 80, score: 0.54, margin: -0.015, rescored: 320 };
const SHORT_OPENING = { query: 8, head: 10, score: 0.48, margin: -0.18, window: 12, least: 4, ratio: 0.72 };
const PREFILTER = { query: 4, least: 80, kept: 950 };

type Span = { readonly verses: readonly VerseRecord[]; readonly text: string; readonly ngrams: Ngrams };

const byScore = (one: MatchedVerse, other: MatchedVerse) => other.score - one.score;

/** Finds the verse, or the consecutive verses, of a whole transcript. */
export class JointMatcher {
  private readonly ngrams = new Map<VerseRecord, Ngrams>();
  private spans: Span[] | null = null;

  constructor(private readonly db: QuranDB) {}

  /**
   * A short opening verse goes first, whatever the top score. Otherwise a top match is returned at
   * once if it reaches WEAK, unless it is a run that starts after verse 1: such a run may have
   * missed the start of its surah, so the openings are tried as well.
   */
  bestJoint03Match(query: string): MatchedVerse | null {
    const [top] = this.matchPhonemeTextJoint03(query);
    if (!top) return null;
    const short = this.jointShortOpeningSpanCandidate(query, top.score);
    if (short) return short;
    const later = !!top.ayah_end && top.ayah > 1;
    if (!later && top.score >= WEAK) return top;

    const openings = this.jointSurahPrefixCandidates(query);
    const { length } = compact(query);
    if (later && length >= OPENING.query && length <= OPENING.preferredUpTo) {
      // An opening may replace the top run only if it ends at the same ayah or later. Openings
      // come sorted by score, so find takes the best of those.
      const reaches = ({ surah, ayah_end }: MatchedVerse) =>
        surah === top.surah && (ayah_end ?? 0) >= (top.ayah_end ?? 0);
      const preferred = openings.find(reaches);
      if (preferred) return preferred;
    }
    // The top match stands first and the sort is stable, so it wins ties and the pool is not
    // empty.
    const pool = [
      top,
      ...openings.filter(({ score }) => score >= top.score + OPENING.margin),
      ...this.jointGlobalSpanCandidates(query).filter(({ score }) => score >= top.score + GLOBAL.margin),
    ];
    return pool.sort(byScore)[0];
  }

  /** The best of several transcripts, with the one it was found by. */
  bestJoint03MatchForHypotheses(transcripts: readonly string[]) {
    const found = transcripts.flatMap((transcript) => {
      const match = this.bestJoint03Match(transcript);
      return match ? [{ transcript, match }] : [];
    });
    return found.sort((one, other) => byScore(one.match, other.match))[0] ?? null;
  }

  /** Single verses, and runs of them in the surahs that fit best. */
  matchPhonemeTextJoint03(query: string, count = RESULTS): MatchedVerse[] {
    if (!query.trim()) return [];
    const short = compact(query);
    const scored = this.jointCandidateVerses(short)
      .filter((verse) => verse.phonemes_joined)
      .map((verse) => ({ verse, score: verseScore(query, verse) }))
      .sort((one, other) => other.score - one.score);
    // A Set keeps insertion order, so the surahs come ranked by their best single verse. This uses
    // the scores from before the rescue below, which therefore has no say in where runs are
    // searched.
    const surahs = [...new Set(scored.map(({ verse }) => verse.surah))].slice(0, SPAN_SURAHS);
    const singles = scored
      .map(({ verse, score }) => ({ verse, score: rescued(short, verse, score, FRAGMENT_WEIGHT) }))
      .sort((one, other) => other.score - one.score)
      .slice(0, Math.max(count, SINGLES))
      .map(({ verse, score }) => ({ ...matchOf([verse], score, score), ayah_end: null }));
    const spans = surahs.flatMap((surah) =>
      spansOf(this.db.getSurah(surah), LONGEST_SPAN).map((verses) => {
        const score = ratio(query, joinedSpanPhonemes(verses));
        return matchOf(verses, score, score);
      }),
    );
    return [...singles, ...spans].sort(byScore).slice(0, count);
  }

  /** The verses that share most letters in a row with the query; all when too few do. */
  private jointCandidateVerses(query: string): readonly VerseRecord[] {
    const { verses } = this.db;
    // A query of fewer than four letters has at most two pairs and one triple, too little to
    // choose by.
    if (query.length < PREFILTER.query) return verses;
    const wanted = ngramsOf(query);
    const sharing = verses
      .map((verse) => ({ verse, shared: overlap(wanted, this.ngramsOf(verse)) }))
      .filter(({ shared }) => shared > 0)
      .sort((one, other) => other.shared - one.shared);
    return sharing.length < PREFILTER.least
      ? verses
      : sharing.slice(0, PREFILTER.kept).map(({ verse }) => verse);
  }

  private ngramsOf(verse: VerseRecord) {
    // Cached by record identity. A verse without this text gets empty sets, shares nothing and
    // drops out of the prefilter.
    const known = this.ngrams.get(verse) ?? ngramsOf(verse.phonemes_joined_ns ?? '');
    this.ngrams.set(verse, known);
    return known;
  }

  /** Every run of two to seven verses, surah by surah. */
  private get jointGlobalSpanTable() {
    this.spans ??= this.db.bySurah
      .flatMap((surah) => spansOf(surah, LONGEST_RESCUE))
      .map((verses) => {
        const text = joinedSpanPhonemes(verses);
        return { verses, text, ngrams: ngramsOf(compact(text)) };
      });
    return this.spans;
  }

  private get jointPrefixSpanTable() {
    return this.jointGlobalSpanTable.filter(({ verses }) => verses[0].ayah === 1);
  }

  private jointSurahPrefixCandidates(query: string) {
    if (compact(query).length < OPENING.query) return [];
    return this.blend(query, this.jointPrefixSpanTable, OPENING.score);
  }

  private jointGlobalSpanCandidates(query: string) {
    const short = compact(query);
    if (short.length < GLOBAL.query) return [];
    const wanted = ngramsOf(short);
    // The overlap of sets is cheap and the edit distance is not, so the whole table is ranked by
    // overlap and just the best 320 runs go on to be scored.
    const likely = this.jointGlobalSpanTable
      .map((span) => ({ span, shared: overlap(wanted, span.ngrams) }))
      .filter(({ shared }) => shared > 0)
      .sort((one, other) => other.shared - one.shared)
      .slice(0, GLOBAL.rescored);
    return this.blend(
      query,
      likely.map(({ span }) => span),
      GLOBAL.score,
    );
  }

  private blend(query: string, spans: readonly Span[], least: number) {
    return spans
      .map((span) => ({ span, ...blended(query, span) }))
      .filter(({ score }) => score >= least)
      .map(({ span, score, raw }) => matchOf(span.verses, score, raw))
      .sort(byScore)
      .slice(0, KEPT);
  }

  /** A surah whose first verse is a word or a few letters: the query begins with it and goes on with the second. */
  private jointShortOpeningSpanCandidate(query: string, best: number): MatchedVerse | null {
    const short = compact(query);
    if (short.length < SHORT_OPENING.query) return null;
    let held: MatchedVerse | null = null;
    for (const span of this.jointPrefixSpanTable) {
      const [first, second] = span.verses;
      const head = first.phonemes_joined_no_bsm_ns ?? first.phonemes_joined_ns ?? '';
      // The head has to match letter for letter, because its length decides where the second verse
      // is taken to begin.
      if (!head || head.length > SHORT_OPENING.head || !short.startsWith(head)) continue;
      const [rest, next] = [short.slice(head.length), second.phonemes_joined_ns ?? ''];
      // Compares the start of the second verse with what follows the head, over at most 12
      // letters. With a window of 4, two replaced letters give (8 - 2) / 8 = 0.75 and pass, three
      // give 0.625 and fail. Below 4 letters this test is skipped and the score alone decides.
      const window = Math.min(next.length, rest.length, SHORT_OPENING.window);
      if (
        window >= SHORT_OPENING.least &&
        ratio(rest.slice(0, window), next.slice(0, window)) < SHORT_OPENING.ratio
      )
        continue;
      const { score, raw } = blended(query, span);
      // A run may win although it scores less than the top match: against a top of 0.70 it needs
      // 0.52, against 0.60 the floor of 0.48 applies.
      const good = score >= SHORT_OPENING.score && score >= best + SHORT_OPENING.margin;
      if (good && (!held || score > held.score)) held = matchOf(span.verses, score, raw);
    }
    return held;
  }
}

/** The likeness of a query and a run of verses, lifted where the query is only a part of it. */
function blended(query: string, { text }: Span) {
  // Adds 82% of the gain when the query fits better as a part than as the whole: raw 0.4 and found
  // 0.9 give 0.4 + 0.82 * 0.5 = 0.81.
  const raw = ratio(query, text);
  const found = fragmentScore(compact(query), compact(text));
  return { raw, score: found > raw ? raw + FRAGMENT_WEIGHT * (found - raw) : raw };
}

/**
 * Sets ayah_end for a lone verse too. The caller that ranks single verses puts null over it, and
 * bestJoint03Match relies on that null to tell them from runs.
 */
function matchOf(verses: readonly VerseRecord[], score: number, raw: number): MatchedVerse {
  const [first, last] = [verses[0], verses[verses.length - 1]];
  return {
    surah: first.surah,
    ayah: first.ayah,
    ayah_end: last.ayah,
    text: verses.map((verse) => verse.text_uthmani).join(' '),
    phonemes_joined: verses.length > 1 ? joinedSpanPhonemes(verses) : first.phonemes_joined,
    score: roundTo(score, 4),
    raw_score: roundTo(raw, 4),
    bonus: 0,
  };
}
