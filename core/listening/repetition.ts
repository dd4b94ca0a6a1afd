import type { Stop } from '@/core/hifz/course';
import type { RepeatVerdict } from '@/core/hifz/practice';
import { heardTokens } from './heard-words';
import type { ListenerState } from './listener';
import type { RecitationPrompt } from './prompt-policy';

/** Ends a recitation once its last word is known. */
const QUIET_SECONDS = 1.2;
const LIMIT = { seconds: 90, ayah: 25 };

/** Hears one repetition of a lesson, and says once how it went. */
export class Repetition {
  private readonly prompts = new Set<RecitationPrompt>();
  private peeked = false;
  private settled = false;

  constructor(
    private readonly surah: number,
    private readonly stop: Stop,
    private readonly wordsOf: (ayah: number) => readonly string[],
  ) {}

  peek() {
    this.peeked = true;
  }

  /** Null while there is nothing to say. */
  follow(state: ListenerState): RepeatVerdict | null {
    if (this.settled) return null;
    const { prompt, phase, quietFor, elapsedSeconds } = state;
    const { from, to } = this.stop;
    if (prompt && prompt.kind !== 'tick' && prompt.kind !== 'hesitate') this.prompts.add(prompt);
    const late = elapsedSeconds > LIMIT.seconds + LIMIT.ayah * (to - from);
    const over = this.isAtEnd(state) && quietFor >= QUIET_SECONDS;
    if (phase !== 'error' && !late && !over) return null;
    this.settled = true;
    if (phase === 'error') return 'stall';
    const helped = ['stall', 'hint', 'reveal'];
    if ([...this.prompts].some(({ kind }) => !helped.includes(kind))) return 'slip';
    return this.prompts.size > 0 || this.peeked || late ? 'stall' : 'clean';
  }

  private isAtEnd({ matched, surah, ayah, ayahWords, wordIndex, totalWords }: ListenerState): boolean {
    const { to, breath } = this.stop;
    if (!breath && matched.some((each) => each.surah === this.surah && each.ayah >= to)) return true;
    if (surah !== this.surah || ayah !== to) return false;
    if (breath) return heardTokens(ayahWords, this.wordsOf(to), wordIndex) >= breath.to;
    return totalWords > 0 && wordIndex >= totalWords - 1;
  }
}
