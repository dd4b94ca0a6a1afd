import { clamp } from '@/core/numbers';
import type { Portion } from '@/core/quran/units';
import { isEnding, wereSaid, wordAhead } from './heard-words';
import type { ListenerState } from './listener-state';
import type { RecitationPrompt } from './prompt-policy';
import { type TasmiPrompt, TasmiSession } from './tasmi-session';

export type TasmiPorts = {
  /** The shown words of an ayah of the portion. */
  wordsOf(ayah: number): readonly string[];
  /** Signals an ayah that went well, a mistake, or that the reciter is stuck. */
  playHaptic(mark: 'clean' | 'slip' | 'stall' | 'tick'): void;
  /** Plays words to help the reciter. */
  reciteWords(ayah: number, from: number, count: number): void;
  /** Called when the last ayah was recited, or the listener failed. */
  endCheck(afterMs: number): void;
};

/** Time for the recogniser to judge the last words. */
const END_MS = 1500;
/** The quiet that ends the check after the last word; a long one ends it even if that word wasn't recognised. */
const QUIET_SECONDS = { ended: 1, long: 3 };
/** After this many words, an ayah outside the portion counts as a mistake. */
const STRAY_WORDS = 3;
const SAID = { hint: 1, stall: 2, reveal: Number.POSITIVE_INFINITY };

/** Checks one recitation from memory: follows the listener's states, and helps as a teacher would. */
export class TasmiCheck {
  readonly session: TasmiSession;
  /** The listener's last prompt and twin. Only new ones count. */
  private last: Pick<ListenerState, 'prompt' | 'twin'>;
  /** Ayahs before this one get no haptic. */
  private readonly from: number;
  /** Ayahs that were already confirmed by a haptic. */
  private readonly confirmed = new Set<number>();
  private ending = false;
  private strayed = false;
  /** Whether the last ayah was heard to its end, by its place or by its sounds alone. */
  private lastSaid = false;

  constructor(
    readonly range: Portion,
    private readonly ports: TasmiPorts,
    /** The listener's state if the check begins in the middle of a recitation. */
    found: ListenerState | null = null,
  ) {
    this.session = new TasmiSession(range);
    this.last = found ?? { prompt: null, twin: null };
    this.from = found?.ayah ?? range.from;
  }

  follow(state: ListenerState) {
    const { session, range, last } = this;
    const { surah, ayah, prompt, twin } = state;
    const recited = this.recited(state);
    session.heard(recited);
    const astray = this.isAstray(state);
    if (astray) this.reportStray(state);
    else if (surah && ayah) session.cursor(surah, ayah);
    if (prompt && prompt !== last.prompt) this.help(state, prompt);
    if (twin && twin !== last.twin) session.twin(twin);
    this.last = { prompt: prompt ?? last.prompt, twin: twin ?? last.twin };
    if (surah === range.surah && !astray) this.confirmClean(recited.filter((each) => each < ayah));

    this.lastSaid ||= this.isAtEnd(state);
    const failed = state.phase === 'error';
    if (this.ending || !(failed || this.isOver(state, astray))) return;
    this.ending = true;
    this.lastSaid ||= isLastSaid(state);
    this.ports.endCheck(failed ? 0 : END_MS);
  }

  /** Call this after the listener has stopped, since it recognises the last words only then. */
  finish(state: ListenerState) {
    this.lastSaid ||= this.isAtEnd(state);
    this.session.heard(this.recited(state));
  }

  /** The recited ayahs. Half of an ayah is enough, but the last one must be complete. */
  private recited(state: ListenerState): number[] {
    const { surah, to } = this.range;
    const ayahs = state.recited.filter((each) => each.surah === surah).map(({ ayah }) => ayah);
    if (this.lastSaid) return [...ayahs, to];
    // If the last word was shown, or flagged as left out, it may be missing.
    const left = this.session.wasHelped(to) ? 1 : 0;
    return state.ayah === to && wordsLeft(state) > left ? ayahs.filter((ayah) => ayah !== to) : ayahs;
  }

  private isOver(state: ListenerState, astray: boolean) {
    const { surah, ayah, quietFor } = state;
    const { range } = this;
    const silent = quietFor >= QUIET_SECONDS.long;
    const left = wordsLeft(state);
    // After the end, the reciter falls silent or begins again.
    if (this.lastSaid) return quietFor >= QUIET_SECONDS.ended || ayah !== range.to || left > 1;
    if (astray) return silent;
    if (surah !== range.surah || ayah < range.to - 1) return false;
    if (ayah > range.to) return true;
    // If the ayah before was left out, the listener may still be there.
    if (ayah < range.to) return silent && isLastSaid(state);
    return silent && left <= 0;
  }

  private isAtEnd(state: ListenerState) {
    const { surah, to } = this.range;
    if (state.surah !== surah || state.ayah !== to || wordsLeft(state) > 1) return false;
    const known = this.session.wasRecited(to) || isLastSaid(state);
    return known && isEnding(state.transcript, state.lastSounds);
  }

  /** Whether the reciter is before the portion, or after it without having said its last ayah. */
  private isAstray({ surah, ayah }: ListenerState) {
    const { range, session } = this;
    if (surah !== range.surah || ayah === 0) return false;
    return ayah < range.from || (ayah > range.to && !session.wasRecited(range.to));
  }

  private reportStray({ surah, ayah, wordIndex, elapsedSeconds: t }: ListenerState) {
    const { from, to } = this.range;
    if (this.strayed || wordIndex < STRAY_WORDS) return;
    this.strayed = true;
    const { reached } = this.session.report(0);
    const missed = clamp(from, reached + 1, to);
    this.ports.playHaptic('slip');
    this.session.prompt({ t, kind: ayah < from ? 'lost' : 'skip', surah, ayah: missed, word: -1 });
  }

  /** Call this when the reciter looks at the text. */
  peek(ayah: number, { wordIndex: word, ayahWords, elapsedSeconds: t }: ListenerState) {
    this.helped({ kind: 'peek', surah: this.range.surah, ayah, word, t }, ayahWords);
  }

  private help({ ayahWords }: ListenerState, prompt: RecitationPrompt) {
    const { ports, range, session } = this;
    const { kind, surah } = prompt;
    if (kind === 'tick') ports.playHaptic('tick');
    else if (kind === 'hint') ports.playHaptic('stall');
    else if (kind === 'skip' || kind === 'jump' || kind === 'lost' || kind === 'flag')
      ports.playHaptic('slip');
    if (surah !== range.surah || !(kind === 'hint' || kind === 'stall' || kind === 'reveal'))
      return session.prompt(prompt);
    const { ayah, word } = this.helped(prompt, ayahWords);
    const left = ports.wordsOf(ayah).length - word;
    if (left > 0) ports.reciteWords(ayah, word, Math.min(SAID[kind], left));
  }

  /** Records the help at the ayah where it was needed. Returns the next word to say. */
  private helped(prompt: TasmiPrompt, heard: readonly string[]) {
    const { range, session, ports } = this;
    const ayah = clamp(prompt.ayah, range.from, range.to);
    const ahead = wordAhead({ ayah, word: prompt.word }, heard, range.to, ports.wordsOf);
    session.prompt(ahead.ayah === ayah ? prompt : { ...prompt, ayah: ahead.ayah, word: -1 });
    return ahead;
  }

  /** Confirms each completed ayah once, if it went well. */
  private confirmClean(behind: readonly number[]) {
    const fresh = behind.filter((ayah) => ayah >= this.from && !this.confirmed.has(ayah));
    if (fresh.length === 0) return;
    const { ayahs } = this.session.report(0);
    for (const ayah of fresh) {
      this.confirmed.add(ayah);
      if (ayahs.find((each) => each.ayah === ayah)?.mark === 'clean') this.ports.playHaptic('clean');
    }
  }
}

const wordsLeft = ({ wordIndex, totalWords }: ListenerState) => totalWords - 1 - wordIndex;

const isLastSaid = ({ transcript, lastSounds, besideSounds }: ListenerState) =>
  wereSaid(transcript, lastSounds, besideSounds);

/** The first of the consecutive ayahs that were heard up to the found one. */
export function heardWhileFinding(
  matched: ListenerState['matched'],
  { surah, ayah }: { surah: number; ayah: number },
): number {
  const heard = new Set(matched.flatMap((each) => (each.surah === surah ? [each.ayah] : [])));
  let first = ayah;
  while (first > 1 && heard.has(first - 1)) first--;
  return first;
}
