import type { AyahPlace } from '../quran/places';
import { type SessionEvent, twoDecimals } from '../session/events';
import { toVerseMatch } from '../session/verse-texts';
import { compact, words } from './arabic';
import { scoreCtcCandidates } from './ctc-scores';
import { fromEnvironment } from './environment';
import { partialRatio, ratio, roundTo } from './measures';
import { refKey } from './ref-key';
import type { RecitationTracker, TranscribeResult } from './tracker';
import {
  asMatch,
  getShortVerseCandidates,
  type MatchedVerse,
  matchVerse,
  retrieveCandidates,
  type VerseCandidate,
} from './verse-candidates';

/** A candidate weighed by its text, its sound and its length. */
type RankedCandidate = {
  readonly candidate: VerseCandidate;
  readonly acousticScore: number;
  readonly acousticMargin: number;
  readonly feasible: boolean;
  readonly lengthFit: number;
  readonly fusionScore: number;
};

type Choice = {
  readonly match: MatchedVerse;
  readonly score: number;
  readonly margin: number;
  readonly lengthFit: number;
};

const LEAST_TEXT = 5;
const MATCH = { threshold: 0.25, longest: 4, runnersUp: 5 };
/** Weights of text, sound and length; a short text says less. */
const WEIGHTS = { long: [0.6, 0.25, 0.15], short: [0.45, 0.4, 0.15] };
const STABILITY_GATE = fromEnvironment('DECODE_STABILITY_GATE_OFF', 0) !== 1;

const lastAyah = ({ ayah, ayah_end }: MatchedVerse) => Math.max(ayah, ayah_end ?? ayah);

/** One look at the window while no verse is followed. */
export async function handleDiscovery(tracker: RecitationTracker, final: boolean): Promise<SessionEvent[]> {
  const { config, db } = tracker;
  const skip = (reason: string) => {
    tracker.emitDiagnostic('silence_skip', { mode: 'discovery', reason });
    return [];
  };
  if (!tracker.hasSpeech) return skip('no speech detected');
  if (!final && tracker.fresh < tracker.samplesForSeconds(config.discoveryTriggerSec)) return [];
  tracker.fresh = 0;
  tracker.cyclesSinceCommit++;
  const result = await tracker.transcribe(tracker.window);
  const text = result.text.trim();
  if (text.length < LEAST_TEXT) return rescueShortVerse(tracker, result) ?? skip('transcript too short');
  const { last, evidence } = tracker.emitted;
  if (last?.text && evidence?.strong && !final) {
    const residual = partialRatio(text, last.text);
    const longer = compact(text).length > Math.ceil(1.15 * compact(last.text).length);
    if (residual > 0.7 && !longer) return skip(`residual=${residual.toFixed(3)}`);
  }

  const found =
    result.championMatch ?? matchVerse(db, text, MATCH.threshold, MATCH.longest, last, MATCH.runnersUp);
  const weak = !found || found.score < config.verseMatchThreshold + 0.1;
  const candidates = retrieveCandidates(db, text, {
    maxSpan: MATCH.longest,
    hint: last,
    singleLimit: weak ? 200 : 64,
    topSurahs: weak ? 10 : 5,
    spanLimit: 64,
  }).combined;
  const ranked = rankCandidates(candidates, result);
  tracker.emitDiagnostic('discovery_cycle', {
    text,
    final_flush: final,
    candidates: ranked
      .slice(0, 8)
      .map((one) => ({ ref: refKey(one.candidate), fusion: roundTo(one.fusionScore, 3) })),
  });
  const choice = choose(tracker, result, found, ranked, weak, final);
  const transcript: SessionEvent = {
    type: 'raw_transcript',
    text,
    confidence: twoDecimals(choice?.score ?? 0),
  };
  const threshold = last ? config.verseMatchThreshold : config.firstMatchThreshold;
  const before = tracker.lastRaw;
  if (!choice || choice.score < threshold) {
    tracker.lastRaw = result.rawPhonemes;
    return [transcript];
  }

  const key = refKey(choice.match);
  const count = tracker.leader?.key === key ? tracker.leader.count + 1 : 1;
  tracker.leader = { key, count };
  const repeated = count >= config.discoveryRepeatCycles;
  const events = [candidateMessage(choice, ranked, repeated || final, final)];

  const continues = tracker.isContinuation(choice.match);
  const needed = continues ? config.acousticContinuationMargin : config.acousticClearMargin;
  const clear = choice.lengthFit >= 0.6 && choice.margin >= needed;
  const stable = !!before && ratio(before, result.rawPhonemes) >= config.decodeStabilityRatio;
  const gated = STABILITY_GATE && config.decodeStabilityEnabled && !continues && !stable;
  const jumps = !!last && !continues;
  const hasty =
    tracker.cyclesSinceCommit <= 2 && choice.score < config.nonContinuationJumpThreshold && !repeated;
  const refused = jumps && (!final || hasty);
  if (jumps && !final)
    blocked(tracker, last, refKey(choice.match), 'live non-continuation discovery blocked');
  if (refused || !((clear && !gated) || repeated || final)) {
    tracker.lastRaw = result.rawPhonemes;
    return [...events, transcript];
  }
  if (last && refKey(last) === refKey({ ...choice.match, ayah_end: null })) return events;
  tracker.lastRaw = result.rawPhonemes;
  return [...events, ...commit(tracker, choice, clear, final)];
}

function rankCandidates(
  candidates: readonly VerseCandidate[],
  { acoustic, text, tokenIds }: TranscribeResult,
): RankedCandidate[] {
  if (!acoustic) {
    const none = { acousticScore: 0, acousticMargin: 0, feasible: false, lengthFit: 1 };
    return candidates
      .map((candidate) => ({ candidate, ...none, fusionScore: candidate.stage_a_score }))
      .sort((one, other) => other.fusionScore - one.fusionScore);
  }
  const short = words(text).length <= 4 || words(text).join('').length <= 18;
  const [byText, bySound, byLength] = WEIGHTS[short ? 'short' : 'long'];
  const scored = scoreCtcCandidates(
    acoustic,
    candidates.map((meta) => ({ ids: meta.phoneme_token_ids, meta, priorScore: meta.stage_a_score })),
  );
  const scores = scored.filter(({ feasible }) => feasible).map(({ acousticScore }) => acousticScore);
  const [low, high] = scores.length ? [scores[0], scores[scores.length - 1]] : [0, 1];
  const range = Math.max(high - low, 1e-6);
  return scored
    .map(({ meta, ids, acousticScore, feasible }, i) => {
      const [own, heard] = [Math.max(1, ids.length), Math.max(1, tokenIds.length)];
      const lengthFit = Math.min(own, heard) / Math.max(own, heard);
      const sound = feasible ? 1 - (acousticScore - low) / range : 0;
      const fusion = byText * meta.stage_a_score + bySound * sound + byLength * lengthFit;
      const acousticMargin = i + 1 < scored.length ? scored[i + 1].acousticScore - acousticScore : 0;
      return {
        candidate: meta,
        acousticScore,
        acousticMargin,
        feasible,
        lengthFit,
        fusionScore: Math.min(1, fusion),
      };
    })
    .sort(
      (one, other) =>
        other.fusionScore - one.fusionScore ||
        other.candidate.stage_a_score - one.candidate.stage_a_score ||
        one.acousticScore - other.acousticScore,
    );
}

/** Between what the text says and what ranks first by all; near the last verse, what goes on from it. */
function choose(
  tracker: RecitationTracker,
  { championMatch, acoustic }: TranscribeResult,
  found: MatchedVerse | null,
  ranked: readonly RankedCandidate[],
  weak: boolean,
  final: boolean,
): Choice | null {
  const [top] = ranked;
  const figures = { margin: top?.acousticMargin ?? 0, lengthFit: top?.lengthFit ?? 1 };
  const bestOf = (one: RankedCandidate) => Math.max(one.fusionScore, one.candidate.stage_a_score);
  const take = (one: RankedCandidate, score: number): Choice => ({
    match: asMatch(one.candidate, score),
    score,
    margin: one.acousticMargin,
    lengthFit: one.lengthFit,
  });
  let choice: Choice | null = found && { match: found, score: found.score, ...figures };
  if (!choice) choice = top ? take(top, bestOf(top)) : null;
  else if (top && refKey(top.candidate) === refKey(choice.match))
    choice = { ...choice, score: Math.max(choice.score, bestOf(top)) };
  else if (top && !championMatch) {
    const ahead = top.fusionScore - choice.score >= 0.08;
    const span = top.candidate.kind === 'span' && top.lengthFit >= 0.7;
    if (weak || ahead || span) choice = take(top, Math.max(choice.score, bestOf(top), 0.5));
  }

  const { last } = tracker.emitted;
  const overlaps = ({ match }: Choice) =>
    !!last && match.surah === last.surah && match.ayah <= last.ayah && lastAyah(match) > last.ayah;
  if (choice && top && last && !final && overlaps(choice)) {
    const on = top.candidate.surah === last.surah ? top.candidate.ayah - last.ayah : 0;
    const fits =
      (top.feasible || !acoustic) && top.lengthFit >= 0.6 && top.fusionScore >= choice.score + 0.05;
    if ((on === 2 || on === 3) && fits) choice = take(top, bestOf(top));
  }
  if (!choice) return null;
  const key = refKey(choice.match);
  const own = ranked.find(({ candidate }) => refKey(candidate) === key);
  if (own) choice = { ...choice, margin: own.acousticMargin, lengthFit: own.lengthFit };
  const next =
    last && !final && overlaps(choice) ? tracker.db.getVerse(last.surah, last.ayah + 1) : undefined;
  if (!next) return choice;
  blocked(tracker, choice.match, refKey(next), 'live span rebased to next ayah');
  const { surah, ayah, text_uthmani: text, phonemes_joined } = next;
  const { score } = choice;
  return {
    ...choice,
    match: { surah, ayah, ayah_end: null, text, phonemes_joined, score, raw_score: score, bonus: 0 },
  };
}

function candidateMessage(
  { match, score }: Choice,
  ranked: readonly RankedCandidate[],
  stable: boolean,
  final_flush: boolean,
): SessionEvent {
  const others = ranked
    .slice(0, 4)
    .map(({ candidate, fusionScore }) => ({ one: candidate, confidence: fusionScore }));
  const listed = new Map(
    [{ one: match, confidence: score }, ...others].toReversed().map((entry) => [refKey(entry.one), entry]),
  );
  const candidates = [...listed.values()].toReversed().map(({ one, confidence }, i) => ({
    surah: one.surah,
    ayah: one.ayah,
    ayah_end: one.ayah_end ?? null,
    confidence: twoDecimals(Math.min(1, Math.max(0, confidence))),
    rank: i + 1,
    source: 'discovery',
  }));
  return { type: 'verse_candidate', candidates, stable, final_flush };
}

/** Takes the choice as recited: live only its first ayah, at the end of the utterance all of it. */
function commit(tracker: RecitationTracker, choice: Choice, clear: boolean, final: boolean): SessionEvent[] {
  const { db } = tracker;
  const { match, score, margin, lengthFit } = choice;
  const { surah, ayah } = match;
  const confidence = Math.max(score, Math.min(0.99, 0.45 + margin + 0.2 * lengthFit));
  const end = final ? lastAyah(match) : ayah;
  if (!final && lastAyah(match) > ayah)
    blocked(tracker, match, refKey({ surah, ayah }), 'live span collapsed to first ayah');
  const later = Array.from({ length: end - ayah }, (_, i) => db.getVerse(surah, ayah + i + 1)).filter(
    (one) => !!one,
  );
  const first = toVerseMatch(db, match, confidence);
  const events = [
    { ...first, verse_text: first.verse_text || match.text },
    ...later.map((verse) => toVerseMatch(db, verse, confidence)),
  ];
  const verse = db.getVerse(surah, end) ?? db.getVerse(surah, ayah);
  take(tracker, { surah, ayah: end }, verse?.phonemes_joined ?? match.phonemes_joined, {
    confidence,
    acousticMargin: margin,
    strong: confidence >= 0.6 && lengthFit >= 0.8 && clear,
  });
  tracker.emitDiagnostic('commit', {
    ref: refKey({ surah, ayah }),
    confidence: roundTo(confidence, 3),
    origin: 'discovery',
  });
  if (verse) tracker.enterTracking(verse);
  else tracker.retainTailAfterCommit();
  return events;
}

function take(
  tracker: RecitationTracker,
  { surah, ayah }: AyahPlace,
  text: string,
  evidence: NonNullable<RecitationTracker['emitted']['evidence']>,
) {
  tracker.emitted = { previous: tracker.emitted.last, last: { surah, ayah, text }, evidence };
  tracker.leader = null;
  tracker.cyclesSinceCommit = 0;
  tracker.autoAdvances = 0;
}

/** A transcript of a few letters is told by its sound, among the shortest verses. */
function rescueShortVerse(
  tracker: RecitationTracker,
  { acoustic, tokenIds }: TranscribeResult,
): SessionEvent[] | null {
  const { db, config, emitted } = tracker;
  if (!acoustic || tokenIds.length < 2 || tracker.cyclesSinceCommit <= 1) return null;
  const short = getShortVerseCandidates(db).map((meta) => ({ ids: meta.phoneme_token_ids, meta }));
  const [best, second] = scoreCtcCandidates(acoustic, short).filter(({ feasible }) => feasible);
  const margin = second ? second.acousticScore - best.acousticScore : -Infinity;
  const verse = best && db.getVerse(best.meta.surah, best.meta.ayah);
  if (!verse || margin < config.acousticClearMargin) return null;
  if (emitted.last && refKey(emitted.last) === refKey({ ...verse, ayah_end: null })) return null;
  const confidence = Math.min(0.85, 0.5 + margin);
  take(tracker, verse, verse.phonemes_joined, { confidence, acousticMargin: margin, strong: margin >= 0.3 });
  tracker.emitDiagnostic('commit', {
    ref: refKey({ surah: verse.surah, ayah: verse.ayah }),
    confidence,
    origin: 'short_rescue',
  });
  tracker.enterTracking(verse);
  return [toVerseMatch(db, verse, confidence)];
}

const blocked = (tracker: RecitationTracker, from: AyahPlace, to_ref: string, reason: string) =>
  tracker.emitDiagnostic('advance_decision', { from_ref: refKey(from), to_ref, action: 'blocked', reason });
