import type { Stop } from '@/core/hifz/course';
import type { RepeatVerdict } from '@/core/hifz/practice';
import { costTable } from '@/recognition/quran/costs';
import { stripPreambles } from '@/recognition/quran/preambles';
import { isEnding, letters, wereAllSaid, wereSaid } from './heard-words';
import type { ListenerState } from './listener';
import type { RecitationPrompt } from './prompt-policy';

/** The quiet that ends a recitation: after its last word, and after nearly as many sounds as it has. */
const QUIET_SECONDS = { ended: 1.6, long: 2.5 };
const NEARLY_ALL = 0.8;
const HELPED: readonly RecitationPrompt['kind'][] = ['stall', 'hint', 'reveal'];
const LIMIT = { seconds: 90, ayah: 25 };

/** Hears one repetition of a lesson, and says once how it went. */
export class Repetition {
  private readonly prompts = new Set<RecitationPrompt>();
  private peeked = false;
  private settled = false;
  /** What was heard last, and when. An ayah of one word is over before the listener has found the place. */
  private last = { transcript: '', at: 0 };

  constructor(
    private readonly stop: Stop,
    private readonly wordsOf: (ayah: number) => readonly string[],
  ) {}

  peek() {
    this.peeked = true;
  }

  /** Null while there is nothing to say. */
  follow(state: ListenerState): RepeatVerdict | null {
    if (this.settled) return null;
    const { prompt, phase, transcript, elapsedSeconds, besideSounds } = state;
    const { from, to } = this.stop;
    if (prompt && prompt.kind !== 'tick' && prompt.kind !== 'hesitate' && this.isMeant(prompt))
      this.prompts.add(prompt);
    if (transcript !== this.last.transcript) this.last = { transcript, at: elapsedSeconds };
    const late = elapsedSeconds > LIMIT.seconds + LIMIT.ayah * (to - from);
    const asked = this.asked(state);
    const over = this.isOver(state, asked, elapsedSeconds - this.last.at);
    if (phase !== 'error' && !late && !over) return null;
    this.settled = true;
    if (phase === 'error') return 'stall';
    const kinds = [...this.prompts].map(({ kind }) => kind);
    const slipped = kinds.some((kind) => !HELPED.includes(kind));
    const another = over && this.isAlone && !wereSaid(transcript, asked, besideSounds);
    const lacking = over && this.isAlone && !wereAllSaid(transcript, asked);
    if (slipped || another || lacking) return 'slip';
    return kinds.length > 0 || this.peeked || late ? 'stall' : 'clean';
  }

  private isOver(
    { transcript, ayah, wordIndex, totalWords }: ListenerState,
    asked: readonly string[],
    quiet: number,
  ) {
    if (transcript === '' || quiet < QUIET_SECONDS.ended) return false;
    // Ayahs often end alike: of several, the listener must have come to the last word.
    const atLast = ayah === this.stop.to && wordIndex >= totalWords - 1;
    if (isEnding(transcript, asked)) return this.isAlone || atLast;
    const recited = transcript.length - stripPreambles(transcript, costTable()).offset;
    const nearlyAll = this.isAlone ? recited >= NEARLY_ALL * asked.join('').length : atLast;
    return nearlyAll && quiet >= QUIET_SECONDS.long;
  }

  private get isAlone() {
    return this.stop.from === this.stop.to;
  }

  /** The sounds of the words that are to be said last: of the last ayah, or of its part. */
  private asked({ lastSounds }: ListenerState): readonly string[] {
    const { breath } = this.stop;
    return breath ? lastSounds.slice(this.wordsBefore(breath.from), this.wordsBefore(breath.to)) : lastSounds;
  }

  /** Of a part of an ayah, the listener may take what comes before it for left out. */
  private isMeant({ kind }: RecitationPrompt): boolean {
    return !this.stop.breath || kind !== 'flag';
  }

  /** As the recogniser counts them: without the signs. */
  private wordsBefore(at: number) {
    return this.wordsOf(this.stop.to).slice(0, at).filter(letters).length;
  }
}
