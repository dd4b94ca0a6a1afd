/*
 * Collects the candidate lists that arrive with session events and picks one candidate from each,
 * so that the confidences plus the worth of the steps between them add up highest. Committed
 * verses are kept beside the lists and serve when there is no list at all. Building the final
 * event clears nothing, so the caller has to reset between utterances.
 */
import type { AyahPlace } from '../../quran/places';
import type { SessionEvent, VerseMatch } from '../../session/events';
import { fromEnvironment } from './environment';
import { roundTo } from './measures';

type Candidates = Extract<SessionEvent, { type: 'verse_candidate' }>['candidates'];
type Candidate = Candidates[number];
type Recited = AyahPlace & { readonly confidence: number };
type Path = { readonly score: number; readonly candidate: Candidate; readonly verses: readonly Recited[] };

const CYCLES = 80;
const CANDIDATES = 5;

const variable = (name: string, otherwise: number) =>
  fromEnvironment(`STREAMING_HYPOTHESIS_${name}`, otherwise);

/** What a step from one candidate to the next is worth. */
const WEIGHTS = {
  surahJumpHighConfidence: variable('SURAH_JUMP_HIGH_CONFIDENCE', -0.35),
  surahJump: variable('SURAH_JUMP', -1.25),
  sameAyah: variable('SAME_AYAH', 0.15),
  nextAyah: variable('NEXT_AYAH', 0.35),
  smallForwardPerAyah: variable('SMALL_FORWARD_PER_AYAH', -0.15),
  backward: variable('BACKWARD', -1),
  farForward: variable('FAR_FORWARD', -0.65),
};

const lastAyah = ({ ayah, ayah_end }: Candidate) => Math.max(ayah, ayah_end ?? ayah);

/**
 * Measures the step from the last ayah of the previous candidate, not from its first. With the
 * default weights, 5-7 followed by 8 is a step of 1 and earns 0.35, followed by 9 a step of 2 that
 * costs 0.3, and followed by 6 a step of -1 that counts as backward.
 */
export function transitionScore(previous: Candidate, current: Candidate) {
  if (previous.surah !== current.surah)
    return current.confidence >= 0.85 ? WEIGHTS.surahJumpHighConfidence : WEIGHTS.surahJump;
  const on = current.ayah - lastAyah(previous);
  if (on < 0) return WEIGHTS.backward;
  if (on > 3) return WEIGHTS.farForward;
  return [WEIGHTS.sameAyah, WEIGHTS.nextAyah][on] ?? WEIGHTS.smallForwardPerAyah * on;
}

const expandCandidate = (candidate: Candidate): Recited[] =>
  Array.from({ length: lastAyah(candidate) - candidate.ayah + 1 }, (_, i) => ({
    surah: candidate.surah,
    ayah: candidate.ayah + i,
    confidence: candidate.confidence,
  }));

/**
 * The strict comparison keeps the earlier path on a tie. The list must not be empty, since reduce
 * has no initial value here.
 */
const best = (paths: readonly Path[]) =>
  paths.reduce((one, other) => (other.score > one.score ? other : one));

/** Joins the candidates of an utterance into the likeliest run of verses. */
export class StreamingHypothesis {
  private cycles: Candidates[] = [];
  private committed: Recited[] = [];

  observe(event: SessionEvent) {
    // Empty lists are left out because best would throw on them.
    if (event.type === 'verse_candidate' && event.candidates.length)
      this.cycles = [...this.cycles, event.candidates.slice(0, CANDIDATES)].slice(-CYCLES);
    if (event.type === 'verse_match') this.observeCommit(event);
  }

  bestPath(): readonly Recited[] {
    const [first, ...rest] = this.cycles;
    if (!first) return [];
    const start = first.map(
      (candidate): Path => ({ candidate, score: candidate.confidence, verses: expandCandidate(candidate) }),
    );
    // For each candidate of a cycle just the best path ending in it survives, so the work grows
    // with the number of cycles and not with the number of possible paths.
    const end = rest.reduce<Path[]>(
      (paths, candidates) =>
        candidates.map((candidate) =>
          best(
            paths.map((path) => ({
              candidate,
              score: path.score + candidate.confidence + transitionScore(path.candidate, candidate),
              verses: [...path.verses, ...expandCandidate(candidate)],
            })),
          ),
        ),
      start,
    );
    return best(end).verses;
  }

  finalize(): SessionEvent | null {
    const path = this.bestPath();
    // A verse named by several cycles stands in the path several times; unique keeps its first
    // place and the confidence it had there.
    const verses = unique(path.length ? path : this.committed);
    if (!verses.length) return null;
    const total = verses.reduce((sum, { confidence }) => sum + confidence, 0);
    return { type: 'final_sequence', verses, confidence: roundTo(total / verses.length, 2) };
  }

  reset() {
    this.cycles = [];
    this.committed = [];
  }

  private observeCommit({ surah, ayah, confidence }: VerseMatch) {
    this.committed = unique([...this.committed, { surah, ayah, confidence }]);
  }
}

const unique = (verses: readonly Recited[]) =>
  verses.filter(
    ({ surah, ayah }, i) => i === verses.findIndex((other) => other.surah === surah && other.ayah === ayah),
  );
