/*
 * Follows the reciter through a known verse and moves on to the next when enough of it was heard.
 * handleTracking aligns the transcript with the verse's words, falls back on sound and then on
 * letters, and calls advance once the completion target is reached. The next verse can be held
 * back: it is already being followed, but its match goes out only when later audio confirms it or
 * release sends it at the end of the utterance. The held match, the emitted verses and the count
 * of advances live on the tracker; the word position lives in the followed verse.
 */
import type { SessionEvent } from '../../session/events';
import { toVerseMatch } from '../../session/verse-texts';
import { compact } from './arabic';
import { chooseLongestStablePrefix, scoreCtcCandidates, scoreCtcSequence } from './ctc-scores';
import { type Position, tellDecision, tellEmission } from './diagnostics';
import { ratio, roundTo } from './measures';
import { refKey } from './ref-key';
import type { Followed, RecitationTracker, TranscribeResult } from './tracker';
import type { VerseRecord } from './verse-database';

/** A held match waits for a second of the new verse, unless that is long. */
const DWELL = 16_000;
const LONG_VERSE = 12;
/**
 * The evidence recorded for a verse that was reached by advancing, without a search.
 */
const ADVANCED = { confidence: 0.99, acousticMargin: 1, strong: true };
/** After this many advances in a row without a search, the next one needs more evidence. */
const MOST_ADVANCES = 5;

/**
 * Words of one or two letters must be equal, because a single differing letter would already
 * change too much of them.
 */
export const wordsMatch = (a: string, b: string) =>
  a === b || (a.length > 2 && b.length > 2 && ratio(a, b) >= 0.7);

/** Walks the verse's words by those that were heard; each may be found a few words further on. */
export function alignPosition(heard: readonly string[], verse: readonly string[], from = 0, lookahead = 5) {
  const matchedIndices: number[] = [];
  let cursor = from;
  for (const word of heard) {
    // A word that isn't found leaves the cursor in place, so a misheard word costs nothing. In the
    // verse a b c d, hearing a x c matches 0, skips x, then finds c at 2; the position is 3.
    const ahead = verse.slice(cursor, cursor + lookahead).findIndex((one) => wordsMatch(word, one));
    if (ahead < 0) continue;
    matchedIndices.push(cursor + ahead);
    cursor += ahead + 1;
  }
  const last = matchedIndices.at(-1);
  return { position: last === undefined ? from : last + 1, matchedIndices };
}

/** Checks the window while a verse is followed. */
export async function handleTracking(
  tracker: RecitationTracker,
  now: Followed,
  final: boolean,
): Promise<SessionEvent[]> {
  const { config } = tracker;
  if (!final && tracker.fresh < tracker.samplesForSeconds(config.trackingTriggerSec)) {
    // Only long silence ends tracking here. The rollback comes before the exit, as it does on the
    // stale way out below.
    if (tracker.silence >= tracker.samplesForSeconds(config.trackingSilenceTimeoutSec)) {
      tracker.rollbackWeakCommit('tracking silence timeout');
      tracker.exitTracking();
    }
    return [];
  }
  tracker.fresh = 0;
  const result = await tracker.transcribe(tracker.window);
  const text = result.text.trim();
  // An empty live transcript doesn't count as a stale cycle.
  if (!text && !final) return [];
  if (final && mayRelease(tracker)) return release(tracker);

  const verse = now.verse.phoneme_words;
  // The search starts at the word reached last, not after it, so that word may be heard again;
  // alone it doesn't count as an advance. Before the first word the index can be negative.
  const from = Math.max(0, now.lastWord);
  const heard = text.split(' ').filter(Boolean);
  let { matchedIndices } = alignPosition(heard, verse, from, config.lookaheadWords);
  const wordMatches = matchedIndices.length;
  const ref = refKey(placeOf(now.verse));
  // This copy outlives confirm, which clears tracker.held; further down it still tells that a
  // match was waiting when the cycle began.
  const { held } = tracker;
  const dwelt = !tracker.held || verse.length > LONG_VERSE || tracker.total - tracker.held.since >= DWELL;
  const events: SessionEvent[] = [];
  const confirm = () => {
    if (!held) return;
    events.push(held.message);
    tellEmission(tracker, held, 'confirmed', ref, matchedIndices);
    tracker.held = null;
  };
  let confirmed = false;
  // Runs before the fallbacks below, so that only words really matched in the transcript confirm a
  // held verse early. Their single index is no proof that the verse's beginning was heard.
  if (
    tracker.held &&
    dwelt &&
    hasStrongPendingPrefixEvidence(matchedIndices, verse.length) &&
    tracker.total > tracker.held.since
  ) {
    confirm();
    confirmed = true;
  }
  // The finders run in order, and each only while there are no matched indices. A hit by sound
  // therefore rules out the search by letters, and a word match rules out both, even if it only
  // repeats the last word.
  const [acousticWord, charWord] = [resolveTrackingAcousticWord, charLevelProgress].map((find) => {
    const word = matchedIndices.length ? -1 : find(result, text, now, config.trackingPrefixTolerance);
    if (word <= now.lastWord) return null;
    matchedIndices = [word];
    return word;
  });

  const reached = matchedIndices.at(-1) ?? -1;
  const advanced = reached > now.lastWord;
  // Turns an index into a count of words. With word 3 reached before and word 5 now, the position
  // is 6, which in a verse of 10 words is a coverage of 0.6.
  const wordPosition = Math.max(reached, now.lastWord) + 1;
  const coverage = roundTo(wordPosition / verse.length, 3);
  tracker.emitDiagnostic('tracking_cycle', {
    ref,
    text_length: text.length,
    word_matches: wordMatches,
    acoustic_word: acousticWord,
    char_word: charWord,
    advanced,
    final_flush: final,
    word_position: wordPosition,
    total_words: verse.length,
    coverage,
    pending: !!tracker.held,
  });
  if (!advanced) {
    now.staleCycles++;
    // Live, a few cycles without progress are tolerated; at the end of the utterance the first one
    // ends tracking. Events already gathered, such as a confirmed match, are still returned.
    if (!final && now.staleCycles < config.staleCycleLimit) return events;
    tracker.emitDiagnostic('stale_exit', { ref, stale_cycles: now.staleCycles });
    tracker.rollbackWeakCommit(final ? 'final silence flush' : 'stale tracking');
    tracker.exitTracking();
    return events;
  }
  const position: Position = {
    word_position: wordPosition,
    total_words: verse.length,
    coverage,
    completion_target: Math.ceil(verse.length * config.trackingCompletionCoverage),
    final_word: reached >= verse.length - 1,
  };
  // Returns before lastWord moves, so the same words can be matched again and count as progress
  // once the wait is over.
  if (tracker.held && !dwelt) {
    tellDecision(tracker, ref, null, 'pending confirmation dwell', { position });
    return events;
  }
  now.staleCycles = 0;
  now.advanced = true;
  now.lastWord = reached;
  const complete = wordPosition >= position.completion_target;
  // Reaching the completion target confirms a held verse even without a clear beginning.
  if (complete && tracker.held) {
    confirm();
    confirmed = true;
  }
  // Progress is reported only when no match is held, since the verse itself has not been reported
  // before that. word_index counts from 1, matched_indices from 0.
  if (!tracker.held)
    events.push({
      type: 'word_progress',
      ...placeOf(now.verse),
      word_index: reached + 1,
      total_words: verse.length,
      matched_indices: matchedIndices,
    });
  if (!complete) return events;
  // A verse confirmed in this very cycle may not also complete in it unless its final word was
  // reached. Otherwise one window could carry the tracker through several verses in a row.
  if (held && confirmed && !position.final_word) {
    tellEmission(tracker, { ...held, margin: Infinity }, 'cascade_blocked', ref, matchedIndices);
    tellDecision(tracker, ref, null, 'pending confirmed before final word', { position });
    return events;
  }
  return [...events, ...advance(tracker, now.verse, result, position)];
}

const placeOf = ({ surah, ayah }: VerseRecord) => ({ surah, ayah });

/**
 * The margin is the next verse's cost minus the finished verse's, so lower is better. Infinity,
 * stored when the two couldn't be compared, never passes.
 */
const mayRelease = ({ held, config }: RecitationTracker) =>
  !!held && held.margin < config.advanceFlushStrictMargin;

/** At the end of the utterance, reports a held match if the sound was clear. */
function release(tracker: RecitationTracker): SessionEvent[] {
  const { held } = tracker;
  if (!held) return [];
  const ref = refKey({ surah: held.message.surah, ayah: held.message.ayah });
  tracker.emitDiagnostic('commit', {
    ref,
    reason: 'final_flush_pending_emit',
    confidence: held.message.confidence,
  });
  tellEmission(tracker, held, 'final_flush_emit', ref);
  tracker.held = null;
  tracker.exitTracking();
  return [held.message];
}

/** Whether the words show the reciter at the verse's beginning. */
const hasStrongPendingPrefixEvidence = (indices: readonly number[], words: number) =>
  words <= 3 ? indices[0] === 0 : indices.length >= 2 && indices[0] <= 1;

/**
 * Returns the index of the word reached, counted from 0, or -1 if none was found.
 */
type Find = (result: TranscribeResult, text: string, now: Followed, tolerance: number) => number;

/** The word that the sound reaches. */
const resolveTrackingAcousticWord: Find = ({ acoustic }, _, { prefixes, lastWord }, tolerance) => {
  if (!acoustic) return -1;
  // Prefixes before the last reached word are left out. The prior score puts the longer of two
  // equally likely prefixes first.
  const ahead = prefixes
    .slice(Math.max(0, lastWord))
    .map((prefix) => ({ ...prefix, priorScore: prefix.wordIndex + 1 }));
  return chooseLongestStablePrefix(scoreCtcCandidates(acoustic, ahead), tolerance)?.wordIndex ?? -1;
};

/** The word that the transcript's letters reach, in a long verse. */
const charLevelProgress: Find = (_, text, { verse }) => {
  const [query, letters] = [compact(text), compact(verse.phonemes_joined)];
  const { length } = query;
  // Needs at least ten words in the verse and a query of three letters or more that is shorter
  // than the verse; otherwise there is no room to slide a window.
  if (text.length < 5 || verse.phoneme_words.length < 10 || length < 3 || length >= letters.length) return -1;
  const step = Math.max(1, Math.floor(length / 5));
  let best = { ratio: 0, start: 0 };
  const look = (first: number, last: number, by: number) => {
    for (let start = first; start <= last; start += by) {
      const found = ratio(query, letters.slice(start, start + length));
      if (found > best.ratio) best = { ratio: found, start };
    }
  };
  // Searches coarsely first, then letter by letter around the best hit. A query of 23 letters
  // moves in steps of 4, and the second pass covers 4 letters to either side. On a tie the earlier
  // start wins.
  look(0, letters.length - length, step);
  if (step > 1) look(Math.max(0, best.start - step), Math.min(letters.length - length, best.start + step), 1);
  if (best.ratio < 0.55) return -1;
  let sum = 0;
  // Finds the word in which the matched stretch ends. With words of 4, 3 and 5 letters, a start of
  // 2 and a length of 4, the end is 6; the sums 4 and 7 give index 1.
  const reached = verse.phoneme_words.findIndex((word) => {
    sum += word.length;
    return sum >= best.start + length;
  });
  return reached < 0 ? verse.phoneme_words.length - 1 : reached;
};

/** Moves on from a complete verse to the next one, unless the sound contradicts it. */
function advance(
  tracker: RecitationTracker,
  verse: VerseRecord,
  { acoustic }: TranscribeResult,
  position: Position,
): SessionEvent[] {
  const { config, db } = tracker;
  const next = db.getNextVerse(verse.surah, verse.ayah);
  const [own, others] = [verse.phoneme_token_ids ?? [], next?.phoneme_token_ids ?? []];
  // Compares the next verse's first tokens with the end of this one in the same window. Costs of
  // 0.9 and 0.7 give 0.2, and a negative margin means the next verse fits better. Without tokens
  // or model output it is Infinity, which counts as no objection.
  const margin =
    acoustic && own.length && others.length
      ? scoreCtcSequence(acoustic, others.slice(0, config.advancePrefixTokens)) -
        scoreCtcSequence(acoustic, own.slice(-config.advancePrefixTokens))
      : Infinity;
  const { previous, evidence } = tracker.emitted;
  const recited = { ...placeOf(verse), text: verse.phonemes_joined };
  // The finished verse becomes the last one even if the advance fails, so a later search starts
  // from it.
  tracker.emitted = { previous, evidence, last: recited };
  tracker.exitTracking();
  const armed = margin === Infinity || margin < config.advanceRelativeMargin;
  const covered = position.final_word ? 'final word reached' : 'completion coverage reached';
  const reason = armed ? covered : 'advance margin failed';
  if (next)
    tellDecision(tracker, refKey(placeOf(verse)), refKey(placeOf(next)), reason, { armed, margin, position });
  if (!next || !armed) {
    tracker.retainTailAfterCommit();
    return [];
  }
  const message = toVerseMatch(db, next, ADVANCED.confidence);
  // Here before holds the state with the finished verse as the last one, and since marks where the
  // audio of the new verse begins to count for the dwell.
  const held = { message, margin, before: tracker.emitted, since: tracker.total };
  tellEmission(tracker, held, 'armed', refKey(placeOf(next)));
  const autoAdvances = tracker.autoAdvances + 1;
  tracker.held = held;
  tracker.emitted = {
    previous: recited,
    last: { ...placeOf(next), text: next.phonemes_joined },
    evidence: ADVANCED,
  };
  tracker.enterTracking(next);
  // Worked out before enterTracking and written back after it, so the count holds whatever that
  // call does to it. A commit found by searching sets it back to 0.
  tracker.autoAdvances = autoAdvances;
  if (autoAdvances >= MOST_ADVANCES)
    tracker.emitted = { ...tracker.emitted, evidence: { ...ADVANCED, strong: false } };
  // Deferred, nothing goes out until the match is confirmed; immediate, the match goes out now and
  // nothing stays held. In any other mode a candidate is shown while the match waits.
  if (config.nextVerseEmitMode === 'deferred_confirm') return [];
  if (config.nextVerseEmitMode === 'immediate_on_completion') {
    tracker.held = null;
    return [message];
  }
  const candidate = { ...placeOf(next), ayah_end: null, confidence: 0.99, rank: 1, source: 'tracking' };
  return [{ type: 'verse_candidate', candidates: [candidate], stable: true, final_flush: false }];
}
