import { clamp } from '@/core/numbers';
import type { Portion } from '@/core/quran/units';
import { isEnding, wereSaid, wordAhead } from './heard-words';
import type { ListenerState } from './listener';
import type { RecitationPrompt } from './prompt-policy';
import { type TasmiPrompt, TasmiSession } from './tasmi-session';

type TasmiPorts = {
  /** The shown words of an ayah of the portion. */
  wordsOf(ayah: number): readonly string[];
  /** One ayah went well, something went wrong, or the reciter is stuck. */
  feel(mark: 'clean' | 'slip' | 'stall' | 'tick'): void;
  /** Says words into the reciter's ear. */
  say(ayah: number, from: number, count: number): void;
  /** The last ayah was recited, or the listener failed. */
  end(afterMs: number): void;
};

/** What was said last is still being judged. */
const END_MS = 2500;
/** Whoever falls silent at the last word for so long has said it, though it wasn't understood. */
const QUIET_SECONDS = 3;
/** Another ayah than what is asked is being said once so many of its words were. */
const STRAY_WORDS = 3;
const SAID = { hint: 1, stall: 2, reveal: Number.POSITIVE_INFINITY };

/** One recitation from memory. It hears every state of the listener, and does what a teacher beside the reciter would. */
export class TasmiCheck {
  readonly session: TasmiSession;
  /** Clean ayahs were felt up to here. */
  private felt: number;
  private ending = false;
  /** The share of the last ayah that was passed. */
  private passed = 0;
  private strayed = false;

  constructor(
    readonly range: Portion,
    private readonly ports: TasmiPorts,
    /** The place where the listener was before the check began. */
    private last: Pick<ListenerState, 'prompt' | 'twin'> = { prompt: null, twin: null },
    at = range.from,
  ) {
    this.session = new TasmiSession(range);
    this.felt = at - 1;
  }

  follow(state: ListenerState) {
    const { session, range, last } = this;
    const { surah, ayah, prompt, twin } = state;
    if (surah === range.surah && ayah === range.to)
      this.passed = Math.max(this.passed, (state.wordIndex + 1) / (state.totalWords || 1));
    const astray = this.isAstray(state);
    if (astray) this.stray(state);
    else if (surah && ayah) session.cursor(surah, ayah);
    if (prompt && prompt !== last.prompt) this.help(state, prompt);
    if (twin && twin !== last.twin) session.twin(twin);
    this.last = { prompt: prompt ?? last.prompt, twin: twin ?? last.twin };
    if (surah === range.surah && !astray) this.feelClean(Math.min(ayah, range.to));

    const failed = state.phase === 'error';
    if (this.ending || !(failed || this.isOver(state, astray))) return;
    this.ending = true;
    // The last ayah was said, though the place may still stand before one that was left out.
    if (!failed && !astray) session.cursor(range.surah, range.to);
    this.ports.end(failed ? 0 : END_MS);
  }

  /** Half of an ayah makes it known, so its end must have been heard too. */
  private isOver(
    { surah, ayah, wordIndex, totalWords, quietFor, transcript, lastSounds }: ListenerState,
    astray: boolean,
  ) {
    const { to } = this.range;
    const silent = quietFor >= QUIET_SECONDS;
    if (astray) return silent;
    if (surah !== this.range.surah || ayah < to - 1) return false;
    if (ayah > to) return true;
    // Where the ayah before was left out, the listener may still look for it.
    if (ayah < to) return silent && wereSaid(transcript, lastSounds);
    const left = totalWords - 1 - wordIndex;
    return (left <= 0 && silent) || (left <= 1 && isEnding(transcript, lastSounds));
  }

  /** Before what is asked, or after it though its last ayah wasn't said. */
  private isAstray({ surah, ayah, matched }: ListenerState) {
    const { range, passed } = this;
    if (surah !== range.surah || ayah === 0) return false;
    const said = passed >= 0.5 || matched.some((each) => each.surah === surah && each.ayah === range.to);
    return ayah < range.from || (ayah > range.to && !said);
  }

  private stray({ surah, ayah, wordIndex, elapsedSeconds: t }: ListenerState) {
    const { from, to } = this.range;
    if (this.strayed || wordIndex < STRAY_WORDS) return;
    this.strayed = true;
    const { reached } = this.session.report(0);
    const missed = clamp(from, reached + 1, to);
    this.ports.feel('slip');
    this.session.prompt({ t, kind: ayah < from ? 'lost' : 'skip', surah, ayah: missed, word: -1 });
  }

  /** The reciter looked at the text. */
  peek(ayah: number, { wordIndex: word, ayahWords, elapsedSeconds: t }: ListenerState) {
    this.helped({ kind: 'peek', surah: this.range.surah, ayah, word, t }, ayahWords);
  }

  private help({ ayahWords }: ListenerState, prompt: RecitationPrompt) {
    const { ports, range, session } = this;
    const { kind, surah } = prompt;
    if (kind === 'tick') ports.feel('tick');
    else if (kind === 'hint') ports.feel('stall');
    else if (kind === 'skip' || kind === 'jump' || kind === 'lost' || kind === 'flag') ports.feel('slip');
    if (surah !== range.surah || !(kind === 'hint' || kind === 'stall' || kind === 'reveal'))
      return session.prompt(prompt);
    const { ayah, word } = this.helped(prompt, ayahWords);
    const left = ports.wordsOf(ayah).length - word;
    if (left > 0) ports.say(ayah, word, Math.min(SAID[kind], left));
  }

  /** Counts the help where it is needed, and tells from which shown word on. */
  private helped(prompt: TasmiPrompt, heard: readonly string[]) {
    const { range, session, ports } = this;
    const ayah = clamp(prompt.ayah, range.from, range.to);
    const ahead = wordAhead({ ayah, word: prompt.word }, heard, range.to, ports.wordsOf);
    session.prompt(ahead.ayah === ayah ? prompt : { ...prompt, ayah: ahead.ayah, word: -1 });
    return ahead;
  }

  /** Once for each ayah that was left behind. */
  private feelClean(at: number) {
    const { range, felt } = this;
    if (at <= felt + 1 && !(at > felt && at > range.from)) return;
    const { ayahs } = this.session.report(0);
    for (let ayah = Math.max(range.from, felt + 1); ayah < at; ayah++)
      if (ayahs[ayah - range.from].mark === 'clean') this.ports.feel('clean');
    this.felt = at - 1;
  }
}

/** The first ayah of those in a row that were heard before the found one. */
export function heardWhileFinding(
  matched: ListenerState['matched'],
  { surah, ayah }: { surah: number; ayah: number },
): number {
  const heard = new Set(matched.flatMap((each) => (each.surah === surah ? [each.ayah] : [])));
  let first = ayah;
  while (first > 1 && heard.has(first - 1)) first--;
  return first;
}
