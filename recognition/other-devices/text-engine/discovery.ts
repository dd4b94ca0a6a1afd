/*
 * Turns a window of recited audio into verse events while no verse is followed. handleDiscovery
 * transcribes the window, matches the text with verses and ranks further candidates; choose
 * settles on one of them, and a threshold and several gates decide whether commit reports it. A
 * transcript under five characters goes to rescueShortVerse instead. Both ways of committing
 * record the verse through take before tracking starts. Between calls the tracker carries the
 * state that the gates need: the last emitted verse, the leading match with its count, the
 * previous raw phonemes and the cycles since a commit.
 */
import type { AyahPlace } from '../../quran/places';
import { type SessionEvent, twoDecimals } from '../../session/events';
import { toVerseMatch } from '../../session/verse-texts';
import { compact } from './arabic';
import {
  DISCOVERY_EXPANDED_CANDIDATES,
  DISCOVERY_FUSION_SELECTION_GAP,
  DISCOVERY_MAX_SPAN,
  DISCOVERY_TOP_SINGLE_CANDIDATES,
  DISCOVERY_TOP_SURAHS,
  RAW_TRANSCRIPT_THRESHOLD,
  TRACKING_WEAK_COMMIT_CONFIDENCE,
} from './constants';
import { scoreCtcCandidates } from './ctc-scores';
import { tellDecision } from './diagnostics';
import { fromEnvironment } from './environment';
import { partialRatio, ratio, roundTo } from './measures';
import { figuresOf, type RankedCandidate, rankCandidates } from './ranking';
import { refKey } from './ref-key';
import type { RecitationTracker, TranscribeResult } from './tracker';
import {
  asMatch,
  getShortVerseCandidates,
  type MatchedVerse,
  matchVerse,
  retrieveCandidates,
} from './verse-candidates';

type Choice = {
  readonly match: MatchedVerse;
  readonly score: number;
  /**
   * Comes from the match's own ranked candidate if there is one, otherwise from the top candidate;
   * without any ranking it is 0.
   */
  readonly margin: number;
  readonly lengthFit: number;
};

const LEAST_TEXT = 5;
const RUNNERS_UP = 5;
/**
 * Read once, when the module loads. Only the value 1 turns the gate off, so an unset or unreadable
 * variable leaves it on.
 */
const STABILITY_GATE = fromEnvironment('DECODE_STABILITY_GATE_OFF', 0) !== 1;

/**
 * A missing end means a single ayah, which then counts as its own end.
 */
const lastAyah = ({ ayah, ayah_end }: MatchedVerse) => Math.max(ayah, ayah_end ?? ayah);

/** Checks the window while no verse is followed. */
export async function handleDiscovery(tracker: RecitationTracker, final: boolean): Promise<SessionEvent[]> {
  const { config, db } = tracker;
  const skip = (reason: string) => {
    tracker.emitDiagnostic('silence_skip', { mode: 'discovery', reason });
    return [];
  };
  if (!tracker.hasSpeech) return skip('no speech detected');
  // Waiting for more audio returns before the counters below change, so cyclesSinceCommit counts
  // transcriptions, not calls. At the end of the utterance even a little new audio is checked.
  if (!final && tracker.fresh < tracker.samplesForSeconds(config.discoveryTriggerSec)) return [];
  tracker.fresh = 0;
  tracker.cyclesSinceCommit++;
  const result = await tracker.transcribe(tracker.window);
  const text = result.text.trim();
  if (text.length < LEAST_TEXT) return rescueShortVerse(tracker, result) ?? skip('transcript too short');
  const { last, evidence } = tracker.emitted;
  // After a strong commit, a live transcript that still resembles that verse is dropped unless it
  // is clearly longer. For a last text of 10 letters the limit is ceil(11.5) = 12, so only 13
  // letters or more go on to matching.
  if (last?.text && evidence?.strong && !final) {
    const residual = partialRatio(text, last.text);
    const longer = compact(text).length > Math.ceil(1.15 * compact(last.text).length);
    if (residual > 0.7 && !longer) return skip(`residual=${residual.toFixed(3)}`);
  }

  const found =
    result.championMatch ??
    matchVerse(db, text, RAW_TRANSCRIPT_THRESHOLD, DISCOVERY_MAX_SPAN, last, RUNNERS_UP);
  // A missing or barely sufficient text match widens the search below, and it also lets the top
  // candidate replace the match in choose.
  const weak = !found || found.score < config.verseMatchThreshold + 0.1;
  const candidates = retrieveCandidates(db, text, {
    maxSpan: DISCOVERY_MAX_SPAN,
    hint: last,
    singleLimit: weak ? DISCOVERY_EXPANDED_CANDIDATES : DISCOVERY_TOP_SINGLE_CANDIDATES,
    topSurahs: weak ? 2 * DISCOVERY_TOP_SURAHS : DISCOVERY_TOP_SURAHS,
    spanLimit: DISCOVERY_TOP_SINGLE_CANDIDATES,
  }).combined;
  const ranked = rankCandidates(candidates, result);
  tracker.emitDiagnostic('discovery_cycle', {
    text,
    final_flush: final,
    candidates: ranked.slice(0, 8).map(figuresOf),
  });
  const choice = choose(tracker, result, found, ranked, weak, final);
  const transcript: SessionEvent = {
    type: 'raw_transcript',
    text,
    confidence: twoDecimals(choice?.score ?? 0),
  };
  const threshold = last ? config.verseMatchThreshold : config.firstMatchThreshold;
  // Kept aside because lastRaw is overwritten on most ways out, while the stability check below
  // compares this window with the one before.
  const before = tracker.lastRaw;
  // Below the threshold only the transcript goes out. The leader stays as it is, so a weak cycle
  // in between doesn't reset its count.
  if (!choice || choice.score < threshold) {
    tracker.lastRaw = result.rawPhonemes;
    return [transcript];
  }

  const key = refKey(choice.match);
  // Counts the cycles in which the same reference was chosen; another reference starts again at 1.
  // Enough repeats can stand in for a clear margin and a stable transcript.
  const count = tracker.leader?.key === key ? tracker.leader.count + 1 : 1;
  tracker.leader = { key, count };
  const repeated = count >= config.discoveryRepeatCycles;
  const events = [candidateMessage(choice, ranked, repeated || final, final)];

  const continues = tracker.isContinuation(choice.match);
  // The verse expected next has a margin of its own to reach, and it also skips the stability gate
  // below.
  const needed = continues ? config.acousticContinuationMargin : config.acousticClearMargin;
  const clear = choice.lengthFit >= 0.6 && choice.margin >= needed;
  // Without phonemes from an earlier cycle nothing counts as stable, so a first match that isn't a
  // continuation must be repeated, or be final, to pass an active gate.
  const stable = !!before && ratio(before, result.rawPhonemes) >= config.decodeStabilityRatio;
  const gated = STABILITY_GATE && config.decodeStabilityEnabled && !continues && !stable;
  const jumps = !!last && !continues;
  const hasty =
    tracker.cyclesSinceCommit <= 2 && choice.score < config.nonContinuationJumpThreshold && !repeated;
  // A jump away from the expected verse is refused in every live cycle, even when it is clear or
  // repeated. At the end of the utterance it is refused only if it comes within two cycles of a
  // commit, scores low and has not been repeated.
  const refused = jumps && (!final || hasty);
  if (jumps && !final)
    blocked(tracker, last, refKey(choice.match), 'live non-continuation discovery blocked');
  const stands = clear && !gated;
  // A refusal outweighs everything else. Otherwise one of three grounds is enough: a clear and
  // ungated match, a repeated leader or the end of the utterance.
  if (refused || !(stands || repeated || final)) {
    tracker.lastRaw = result.rawPhonemes;
    return [...events, transcript];
  }
  // A choice that begins at the last emitted verse is not committed again; dropping ayah_end makes
  // a span comparable with that single verse.
  if (last && refKey(last) === refKey({ ...choice.match, ayah_end: null })) return events;
  tracker.lastRaw = result.rawPhonemes;
  const grounds = {
    threshold,
    clear_margin: stands,
    repeated_leader: repeated,
    final_flush_commit: final,
    is_continuation: continues,
  };
  return [...events, ...commit(tracker, choice, clear, ranked, grounds)];
}

/** Chooses between the best match by text and the best by all scores; near the last verse, its continuation. */
function choose(
  tracker: RecitationTracker,
  { championMatch, acoustic }: TranscribeResult,
  found: MatchedVerse | null,
  ranked: readonly RankedCandidate[],
  weak: boolean,
  final: boolean,
): Choice | null {
  const [top] = ranked;
  // Provisional figures for a text match. They are replaced further down if the match itself turns
  // up in the ranking.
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
    // A champion match is never replaced in this branch. Another text match gives way if it is
    // weak, if the top leads by the selection gap, or if the top is a span of fitting length.
    const ahead = top.fusionScore - choice.score >= DISCOVERY_FUSION_SELECTION_GAP;
    const span = top.candidate.kind === 'span' && top.lengthFit >= 0.7;
    // The score never drops through the switch and is at least 0.5: a text match of 0.4 and a top
    // whose best score is 0.35 give 0.5.
    if (weak || ahead || span) choice = take(top, Math.max(choice.score, bestOf(top), 0.5));
  }

  const { last } = tracker.emitted;
  // True for a match that starts at or before the last emitted ayah and ends after it. With ayah 5
  // emitted, 4–6 and 5–6 overlap, but 6–7 doesn't.
  const overlaps = ({ match }: Choice) =>
    !!last && match.surah === last.surah && match.ayah <= last.ayah && lastAyah(match) > last.ayah;
  if (choice && top && last && !final && overlaps(choice)) {
    const on = top.candidate.surah === last.surah ? top.candidate.ayah - last.ayah : 0;
    const fits =
      (top.feasible || !acoustic) && top.lengthFit >= 0.6 && top.fusionScore >= choice.score + 0.05;
    // A well-fitting top two or three ayahs ahead is taken as it is; it no longer overlaps, so the
    // rebase below leaves it alone. A top one ayah ahead needs no case here, since the rebase
    // leads to that ayah anyway.
    if ((on === 2 || on === 3) && fits) choice = take(top, bestOf(top));
  }
  if (!choice) return null;
  const key = refKey(choice.match);
  const own = ranked.find(({ candidate }) => refKey(candidate) === key);
  if (own) choice = { ...choice, margin: own.acousticMargin, lengthFit: own.lengthFit };
  // Live, an overlapping span would report the emitted ayah again, so it is narrowed to the ayah
  // after it. If the database has no such ayah, the span stays.
  const next =
    last && !final && overlaps(choice) ? tracker.db.getVerse(last.surah, last.ayah + 1) : undefined;
  if (!next) return choice;
  blocked(tracker, choice.match, refKey(next), 'live span rebased to next ayah');
  const { surah, ayah, text_uthmani: text, phonemes_joined } = next;
  const { score } = choice;
  // Only the match changes; score, margin and length fit are still those of the span.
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
  // A Map keeps the last value set for a key. Reversing puts the choice in last, so a verse that
  // is also among the top four is listed once, with the choice's confidence; the second reversal
  // restores the order.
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

/** Reports the choice as recited: live only its first ayah, at the end of the utterance all of it. */
function commit(
  tracker: RecitationTracker,
  choice: Choice,
  clear: boolean,
  ranked: readonly RankedCandidate[],
  grounds: { readonly final_flush_commit: boolean; readonly [ground: string]: unknown },
): SessionEvent[] {
  const { db } = tracker;
  const final = grounds.final_flush_commit;
  const { match, score, margin, lengthFit } = choice;
  const { surah, ayah } = match;
  // Good sound can lift the confidence above the text score, up to 0.99. A margin of 0.2 with a
  // length fit of 1 gives 0.45 + 0.2 + 0.2 = 0.85, which replaces a score of 0.6 but not one of
  // 0.9.
  const confidence = Math.max(score, Math.min(0.99, 0.45 + margin + 0.2 * lengthFit));
  const end = final ? lastAyah(match) : ayah;
  const collapsed = !final && lastAyah(match) > ayah;
  if (collapsed) blocked(tracker, match, refKey({ surah, ayah }), 'live span collapsed to first ayah');
  // The ayahs after the first, without those the database lacks. A final span 3–5 has length 2 and
  // yields 4 and 5; live the length is 0.
  const later = Array.from({ length: end - ayah }, (_, i) => db.getVerse(surah, ayah + i + 1)).filter(
    (one) => !!one,
  );
  const first = toVerseMatch(db, match, confidence);
  const events = [
    { ...first, verse_text: first.verse_text || match.text },
    ...later.map((verse) => toVerseMatch(db, verse, confidence)),
  ];
  // Tracking goes on from the last ayah reported, or from the first if that one can't be found.
  const verse = db.getVerse(surah, end) ?? db.getVerse(surah, ayah);
  // The strong flag set here decides whether the next live cycles may drop a transcript as a
  // remainder of this verse.
  take(tracker, { surah, ayah: end }, verse?.phonemes_joined ?? match.phonemes_joined, {
    confidence,
    acousticMargin: margin,
    strong: confidence >= TRACKING_WEAK_COMMIT_CONFIDENCE && lengthFit >= 0.8 && clear,
  });
  // A rebased ayah may be absent from the ranking. The index is then -1, the lookup gives
  // undefined and the selected figures are reported as null.
  const rank = ranked.findIndex(({ candidate }) => refKey(candidate) === refKey(match));
  const [selected, top] = [ranked[rank], ranked[0]];
  const fusionOf = (one: RankedCandidate | undefined) => (one ? roundTo(one.fusionScore, 3) : null);
  tracker.emitDiagnostic('commit', {
    ref: refKey(collapsed ? { surah, ayah } : match),
    reason: collapsed ? 'live_span_collapsed' : clear ? 'acoustic_margin' : 'repeat_leader',
    confidence: roundTo(confidence, 3),
    origin: 'discovery',
    selected_rank: selected ? rank + 1 : null,
    selected_feasible: selected?.feasible ?? null,
    selected_fusion: fusionOf(selected),
    top_ref: top ? refKey(top.candidate) : null,
    top_fusion: fusionOf(top),
    effective_score: roundTo(score, 3),
    acoustic_margin: roundTo(margin, 3),
    length_fit: roundTo(lengthFit, 3),
    ...grounds,
  });
  if (verse) tracker.enterTracking(verse);
  else tracker.retainTailAfterCommit();
  return events;
}

/**
 * Records a commit made by searching: the former last verse moves to previous, and the leader and
 * both counters start afresh, so evidence gathered for one verse can't count towards the next.
 */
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

/** Finds a transcript of a few letters by its sound, among the shortest verses. */
function rescueShortVerse(
  tracker: RecitationTracker,
  { acoustic, tokenIds }: TranscribeResult,
): SessionEvent[] | null {
  const { db, config, emitted } = tracker;
  // Needs model output, at least two tokens and a second cycle since the last commit, so that the
  // tail of a verse just reported isn't taken for a short one.
  if (!acoustic || tokenIds.length < 2 || tracker.cyclesSinceCommit <= 1) return null;
  const short = getShortVerseCandidates(db).map((meta) => ({ ids: meta.phoneme_token_ids, meta }));
  const [best, second] = scoreCtcCandidates(acoustic, short).filter(({ feasible }) => feasible);
  // Scores are costs per token with the lowest first, so the difference is how far the best leads.
  // A lone candidate gets -Infinity and is refused, as nothing shows that it stands out.
  const margin = second ? second.acousticScore - best.acousticScore : -Infinity;
  const verse = best && db.getVerse(best.meta.surah, best.meta.ayah);
  if (!verse || margin < config.acousticClearMargin) return null;
  if (emitted.last && refKey(emitted.last) === refKey({ ...verse, ayah_end: null })) return null;
  // A margin of 0.2 gives 0.7; from 0.35 on the confidence stays at 0.85.
  const confidence = Math.min(0.85, 0.5 + margin);
  take(tracker, verse, verse.phonemes_joined, { confidence, acousticMargin: margin, strong: margin >= 0.3 });
  tracker.emitDiagnostic('commit', {
    ref: refKey({ surah: verse.surah, ayah: verse.ayah }),
    reason: 'short_rescue',
    confidence,
    origin: 'short_rescue',
    acoustic_margin: roundTo(margin, 3),
  });
  tracker.enterTracking(verse);
  return [toVerseMatch(db, verse, confidence)];
}

/**
 * Passes no margin or position, so the report says blocked, with a null margin and a position of
 * zeros.
 */
const blocked = (tracker: RecitationTracker, from: AyahPlace, to_ref: string, reason: string) =>
  tellDecision(tracker, refKey(from), to_ref, reason);
