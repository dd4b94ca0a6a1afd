import type { CorrectionIssue } from '../correcting/issues';
import type { QuranCorpus } from '../quran/corpus';
import { costTable } from '../quran/costs';
import { weightedLevenshtein } from '../quran/distance';
import type { AyahPlace, Passage } from '../quran/places';
import { BASMALA, ISTIADHA } from '../quran/preambles';
import { explainSegments, type Layout, layOut, type Match, type Segment } from './chain';
import { type StructuralIndexData, soundsOf } from './index-data';
import { pyRound } from './rounding';
import { type LoggedToken, segmentTokens } from './segments';

// Finds ayahs that the reciter left out.

/** A mistake that a structural rule found. */
export type StructuralFlag = AyahPlace & {
  readonly kind: CorrectionIssue['kind'];
  readonly word: number;
  readonly atSeconds: number;
  readonly source: 'ayah_order' | 'similar_verse';
};

export const AYAH_ORDER_PARAMS = {
  /** Frames of a pause. */
  gap: 12,
  minChars: 3,
  // What each costs is said in chain.ts.
  garbage: 0.5,
  wcost: 0.5,
  restart: 2,
  jump: 0.5,
  /** Ayahs looked at before and after the first that was heard. */
  back: 1,
  ahead: 4,
};

/** The work grows with the square of the window's words. */
const MOST_WORDS = 1500;

/** When a jump counts as a skipped ayah. Lengths are in sounds. */
type AyahOrderRule = {
  /** The least margin of the candidate; or else `rel`, its least share of `postChars`. */
  readonly margin: number;
  readonly rel: number;
  /** The greatest `fit0` and `fit1`. */
  readonly fit: number;
  /** The greatest `between`; `betweenRel` limits it to a share of `skipChars`. */
  readonly between: number;
  readonly betweenRel?: number;
  /** The least `postChars`. */
  readonly minPost: number;
  /** Never for an ayah with `ident`. */
  readonly noIdent: boolean;
  /** Never after `preRestart`, if `preOnSkipped` is at most `restartAlt`. */
  readonly noRestartPre?: boolean;
  readonly restartAlt?: number;
};

export const AYAH_ORDER_RULE: AyahOrderRule = {
  margin: 99,
  rel: 0.04,
  fit: 0.3,
  between: 8,
  minPost: 0,
  noIdent: true,
};
export const AYAH_ORDER_RULE_GUARDED: AyahOrderRule = {
  ...AYAH_ORDER_RULE,
  noRestartPre: true,
  restartAlt: 0.3,
  betweenRel: 0.2,
};

/** An ayah that the best match leaves out. `pre` is the segment heard before it, `post` the one after. */
export type AyahJump = AyahPlace & {
  /** What `pre` and `post` cost for each of their sounds: 0 is a perfect fit. */
  readonly fit0: number;
  readonly fit1: number;
  /** The unmatched sounds between the two. */
  readonly between: number;
  /** Whether the ayah was recited after all. */
  readonly readLater: boolean;
  /** When `post` was heard, in seconds. */
  readonly at: number;
  readonly postChars: number;
  readonly preChars: number;
  /** Whether `pre` repeats what was recited before, and ends with its ayah. */
  readonly preRestart: boolean;
  /** What `pre` would cost for each sound as the end of the left-out ayah. */
  readonly preOnSkipped: number;
  readonly skipChars: number;
  /** Whether the ayah stands word for word elsewhere. */
  readonly ident: boolean;
};

/** `margin`: how much better the recitation matches if ayahs may be left out. */
export type AyahOrderCandidate = {
  readonly margin: number;
  readonly jumps: readonly AyahJump[];
  readonly segs: number;
};

/** The ayahs among which one may have been left out. */
export function ayahOrderWindow(
  corpus: QuranCorpus,
  expected: Passage | null,
  first: AyahPlace | undefined,
  { back, ahead } = AYAH_ORDER_PARAMS,
): AyahPlace[] {
  const place = expected ?? first;
  if (!place) return [];
  const { surah, ayah } = place;
  const from = expected ? ayah : Math.max(1, ayah - back);
  const to = expected ? (expected.ayahEnd ?? ayah) : ayah + ahead;
  return Array.from({ length: Math.max(0, to - from + 1) }, (_, i) => ({ surah, ayah: from + i })).filter(
    (one) => corpus.hasAyah(one.surah, one.ayah),
  );
}

/** Matches a recitation with the ayahs of the window, once in full and once with ayahs left out. */
export function ayahOrderCandidate(
  corpus: QuranCorpus,
  index: StructuralIndexData,
  tokens: readonly LoggedToken[],
  window: readonly AyahPlace[],
  params = AYAH_ORDER_PARAMS,
): AyahOrderCandidate | null {
  if (window.length < 3 || tokens.length < 4) return null;
  const heard = segmentTokens(tokens, params.gap, params.minChars);
  if (heard.length < 2) return null;
  const layout = layOut(window.map((ayah) => soundsOf(corpus, ayah)));
  if (layout.words > MOST_WORDS) return null;
  const segments = heard.map(({ text }) => measure(text, layout));
  const straight = explainSegments(segments, layout, params, false);
  const leaping = explainSegments(segments, layout, params, true);
  const jumps = leaping.matches.flatMap((match, m) => {
    const after = leaping.matches[m + 1];
    if (!after) return [];
    return layout.between(match.last, after.first).map((slot): AyahJump => {
      const { surah, ayah } = window[slot];
      const { first, last } = layout.slots[slot];
      const [pre, post] = [segments[match.segment], segments[after.segment]];
      const onSkipped = Math.min(
        ...Array.from({ length: last - first + 1 }, (_, w) => pre.spans[(first + w) * layout.words + last]),
      );
      return {
        surah,
        ayah,
        fit0: fit(pre, match, layout),
        fit1: fit(post, after, layout),
        between: segments
          .slice(match.segment + 1, after.segment)
          .reduce((sum, { length }) => sum + length, 0),
        readLater: leaping.matches.slice(m + 1).some((one) => one.first <= last && one.last >= first),
        at: pyRound(heard[after.segment].t, 2),
        postChars: post.length,
        preChars: pre.length,
        preRestart:
          leaping.matches.slice(0, m).some((one) => one.last >= match.first) &&
          layout.slots.some((one) => one.last === match.last),
        preOnSkipped: pyRound(onSkipped / Math.max(1, pre.length), 3),
        skipChars: layout.starts[last + 1] - layout.starts[first],
        ident: index.ident.includes(`${surah}:${ayah}`),
      };
    });
  });
  return { margin: pyRound(straight.cost - leaping.cost, 3), jumps, segs: heard.length };
}

/** Returns the jumps that are clear enough to report a skipped ayah. */
export function ayahOrderFlags(
  candidate: AyahOrderCandidate | null,
  rule = AYAH_ORDER_RULE,
): StructuralFlag[] {
  if (!candidate || candidate.margin <= 0) return [];
  const { margin } = candidate;
  const { restartAlt = 99, betweenRel = Infinity } = rule;
  return candidate.jumps
    .filter(
      (jump) =>
        (margin >= rule.margin || margin / Math.max(1, jump.postChars) >= rule.rel) &&
        Math.max(jump.fit0, jump.fit1) <= rule.fit &&
        jump.between <= Math.min(rule.between, betweenRel * jump.skipChars) &&
        jump.postChars >= rule.minPost &&
        !jump.readLater &&
        !(rule.noIdent && jump.ident) &&
        !(rule.noRestartPre && jump.preRestart && jump.preOnSkipped <= restartAlt),
    )
    .map(({ surah, ayah, at }) => ({
      kind: 'possible_skipped_ayah',
      surah,
      ayah,
      word: 0,
      atSeconds: at,
      source: 'ayah_order',
    }));
}

const fit = ({ spans, length }: Segment, { first, last }: Match, { words }: Layout) =>
  pyRound(spans[first * words + last] / Math.max(1, length), 3);

/** What a segment costs over each stretch of whole words, and as a preamble. */
function measure(text: string, { sounds, starts, words }: Layout): Segment {
  const table = costTable();
  const ids = table.encode(text);
  const preamble = Math.min(
    ...[ISTIADHA, BASMALA, ISTIADHA + BASMALA].map((one) =>
      weightedLevenshtein(ids, table.encode(one), table),
    ),
  );
  return { spans: spanCosts(ids, table.encode(sounds), starts, words), preamble, length: ids.length };
}

/** The cost of a segment over the words from i to e, at i × words + e. No stretch is much longer than the segment. */
function spanCosts(segment: Uint8Array, ref: Uint8Array, starts: readonly number[], words: number) {
  const { matrix, size } = costTable();
  const longest = Math.trunc(segment.length * 2 + 12);
  const costs = new Float64Array(words * words).fill(Infinity);
  for (let i = 0; i < words; i++) {
    const reach = Math.min(ref.length - starts[i], longest);
    if (reach <= 0) continue;
    const row = Float64Array.from({ length: reach + 1 }, (_, j) => j);
    for (const [h, heard] of segment.entries()) {
      let diagonal = row[0];
      row[0] = h + 1;
      for (let j = 1; j <= reach; j++) {
        const matched = diagonal + matrix[heard * size + ref[starts[i] + j - 1]];
        diagonal = row[j];
        row[j] = Math.min(matched, row[j] + 1, row[j - 1] + 1);
      }
    }
    for (let e = i; e < words && starts[e + 1] - starts[i] <= reach; e++)
      costs[i * words + e] = row[starts[e + 1] - starts[i]];
  }
  return costs;
}
