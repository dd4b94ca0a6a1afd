import type { Stop } from '@/core/hifz/course';
import type { RepeatVerdict } from '@/core/hifz/practice';
import { costTable } from '@/recognition/quran/costs';
import { BASMALA, preambleLength, withoutClosing } from '@/recognition/quran/preambles';
import { belongs, isEnding, letters, wereAllSaid, wereSaid, wordAhead } from './heard-words';
import type { ListenerState } from './listener-state';
import type { RecitationPrompt } from './prompt-policy';

/**
 * Seconds of quiet that end a repetition. "ended": after its last word; "long": after nearly all sounds, or quite
 * other ones; "stuck": after too few sounds for the listener to find the place and to help.
 */
const QUIET_SECONDS = { ended: 1.6, long: 2.5, stuck: 6 };
const NEARLY_ALL = 0.8;
const HELPED: readonly RecitationPrompt['kind'][] = ['stall', 'hint', 'reveal'];
const LIMIT = { seconds: 90, ayah: 25 };

/** Follows one repetition of a lesson, and gives one verdict at its end. */
export class Repetition {
  private readonly prompts = new Set<RecitationPrompt>();
  private peeked = false;
  private settled = false;
  /**
   * What was heard last, and when. The sounds count, since an ayah of one word is over before the listener finds the
   * place; and the place, since the listener tells it before its sounds.
   */
  private lastHeard = { what: '', at: 0 };

  constructor(
    private readonly stop: Stop,
    private readonly wordsOf: (ayah: number) => readonly string[],
  ) {}

  peek() {
    this.peeked = true;
  }

  /** Null until the repetition is over. */
  follow(state: ListenerState): RepeatVerdict | null {
    if (this.settled) return null;
    const { prompt, phase, surah, ayah, wordIndex, transcript, elapsedSeconds, besideSounds } = state;
    const { from, to } = this.stop;
    if (prompt && prompt.kind !== 'tick' && prompt.kind !== 'hesitate' && this.isRelevant(prompt))
      this.prompts.add(prompt);
    const what = [surah, ayah, wordIndex, transcript].join();
    if (what !== this.lastHeard.what) this.lastHeard = { what, at: elapsedSeconds };
    const late = elapsedSeconds > LIMIT.seconds + LIMIT.ayah * (to - from);
    const asked = this.expectedSounds(state);
    const quiet = elapsedSeconds - this.lastHeard.at;
    const said = quiet < QUIET_SECONDS.ended ? '' : ownSounds(transcript, asked);
    const over = said !== '' && this.isOver(state, said, asked, quiet);
    if (phase !== 'error' && !late && !over) return null;
    this.settled = true;
    if (phase === 'error') return 'stall';
    const kinds = [...this.prompts].map(({ kind }) => kind);
    const slipped = kinds.some((kind) => !HELPED.includes(kind));
    const another = over && this.isAlone && !wereSaid(said, asked, besideSounds);
    const lacking = over && !(this.isAlone ? wereAllSaid(said, asked) : this.wereAllRecited(state));
    if (slipped || another || lacking) return 'slip';
    return kinds.length > 0 || this.peeked || late ? 'stall' : 'clean';
  }

  private isOver(
    { surah, ayah, wordIndex, totalWords }: ListenerState,
    said: string,
    asked: readonly string[],
    quiet: number,
  ) {
    // Ayahs often end alike, so with several ayahs the listener must also have reached the last word.
    const atLast = ayah === this.stop.to && wordIndex >= totalWords - 1;
    if (isEnding(said, asked) && (this.isAlone || atLast)) return true;
    if (quiet < QUIET_SECONDS.long) return false;
    if (surah === 0 && quiet >= QUIET_SECONDS.stuck) return true;
    if (!this.isAlone) return atLast || this.wasLost || (surah > 0 && !isWithin(ayah, this.stop));
    return said.length >= NEARLY_ALL * asked.join('').length || !belongs(said, asked);
  }

  private wereAllRecited({ surah, recited }: ListenerState) {
    const { from, to } = this.stop;
    const own = recited.filter((each) => each.surah === surah && isWithin(each.ayah, this.stop));
    return new Set(own.map(({ ayah }) => ayah)).size > to - from;
  }

  private get wasLost() {
    return [...this.prompts].some(({ kind }) => kind === 'lost' || kind === 'jump');
  }

  private get isAlone() {
    return this.stop.from === this.stop.to;
  }

  /** The sounds that the repetition must end with: those of the last ayah, or of its part. */
  private expectedSounds({ lastSounds }: ListenerState): readonly string[] {
    const { breath } = this.stop;
    return breath ? lastSounds.slice(this.wordsBefore(breath.from), this.wordsBefore(breath.to)) : lastSounds;
  }

  /** In a part of an ayah, flags don't count: the listener may take the words before the part for left out. */
  private isRelevant({ kind }: RecitationPrompt): boolean {
    return !this.stop.breath || kind !== 'flag';
  }

  /** Counts words as the recogniser does, without the signs. */
  private wordsBefore(at: number) {
    return this.wordsOf(this.stop.to).slice(0, at).filter(letters).length;
  }
}

/** What was heard of the repetition itself, without what reciters say before and after it. */
function ownSounds(transcript: string, asked: readonly string[]): string {
  const table = costTable();
  const ayah = asked.join('');
  const said = transcript.slice(preambleLength(transcript, ayah === BASMALA, table));
  const ended = withoutClosing(said, table);
  const endsAlike = withoutClosing(ayah, table) !== ayah;
  return endsAlike && !isEnding(ended, asked) ? said : ended;
}

const isWithin = (ayah: number, { from, to }: Stop) => ayah >= from && ayah <= to;

const SHOWN = { hint: 1, stall: 2, reveal: Number.POSITIVE_INFINITY };

/** The words to show when the reciter is stuck: the next ones, or the first ones if another ayah was said. */
export function stuckAt(state: ListenerState, stop: Stop, wordsOf: (ayah: number) => readonly string[]) {
  const { ayah, ayahWords, prompt, stalled, quietFor } = state;
  const kind = prompt?.kind;
  if (!stalled || !(kind === 'hint' || kind === 'stall' || kind === 'reveal')) return null;
  const next = isWithin(ayah, stop)
    ? wordAhead({ ayah, word: prompt?.word ?? 0 }, ayahWords, stop.to, wordsOf)
    : { ayah: stop.from, word: stop.breath?.from ?? 0 };
  return { ayah: next.ayah, from: next.word, to: next.word + SHOWN[kind], seconds: Math.round(quietFor) };
}
