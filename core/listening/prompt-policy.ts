import type { HifzHint } from '@/core/document/terms';
import type { WordPlace } from '@/recognition/quran/places';
import type { RecitationMessage } from './messages';

type PromptKind = 'tick' | 'hint' | 'stall' | 'reveal' | 'skip' | 'jump' | 'lost' | 'flag' | 'hesitate';

/** A moment at which a reciter needs help, and the place they had reached. */
export type RecitationPrompt = WordPlace & { t: number; kind: PromptKind; detail: string };

/** Seconds of quiet before each step of help. */
export type Ladder = readonly [tick: number, hint: number, stall: number, reveal: number];

export const LADDER_KINDS = ['tick', 'hint', 'stall', 'reveal'] as const;

export const HIFZ_LADDERS: Record<HifzHint, Ladder> = {
  gentle: [3, 5, 7, 10],
  standard: [4, 6, 9, 12],
  firm: [6, 9, 12, 15],
};

/** The recogniser's other flags, such as a doubtful vowel, don't interrupt the reciter. */
const PROMPT_FLAG_KINDS = ['possible_omission', 'possible_substitution', 'possible_skipped_ayah'];

export type PolicyOptions = {
  /** Without a ladder: the quiet before the only prompt. */
  stallSeconds: number;
  /** Extra time after the last word of an ayah, where the reciter breathes. */
  waqfSeconds: number;
  /** Words count as left out if the place jumps ahead by this many. */
  jumpWords: number;
  /** A jump counts only after this many ticks, since the recogniser may take it back. */
  holdTicks: number;
  tickSeconds: number;
  /** The place counts as lost only after this long: mostly a few words were just misheard. */
  lostSeconds: number;
  /** How long after a place was found jumps and hesitation are ignored. */
  settleSeconds: number;
  ladderSeconds?: Ladder;
  /** Going back after this long counts as hesitation; 0 for never. */
  hesitationSeconds: number;
};

export const DEFAULT_POLICY: PolicyOptions = {
  stallSeconds: 4.5,
  waqfSeconds: 1,
  jumpWords: 4,
  holdTicks: 2,
  tickSeconds: 0.3,
  lostSeconds: 4,
  settleSeconds: 2,
  hesitationSeconds: 0,
};

type Place = WordPlace & { total: number };

const START = {
  locked: false,
  lockSurah: 0,
  cur: { surah: 0, ayah: 0, word: 0, total: 0 } as Place,
  /** The furthest word that the reciter has reached, counted from the surah's first. */
  best: 0,
  lastAdvance: 0,
  lastPhonemes: 0,
  settleUntil: 0,
  pendingJump: null as { t: number; pos: number } | null,
  lostSince: null as number | null,
  /** A prompt said that the place is lost, and no word was recognised since. */
  reportedLost: false,
  stallOpen: false,
  ladderStep: 0,
  hesitated: false,
  now: 0,
};

/** Thresholds often fall right on a tick, and sums of tenths are slightly too small. */
const ROUNDING = 0.000001;
/** If a sound came within this many seconds, the reciter is still reciting. */
const STILL_RECITING = 2;
/** Assumed for ayahs that the word book doesn't have. */
const USUAL_WORDS = 10;

/** Decides when a reciter needs help, from the recogniser's messages and the time. */
export class PromptPolicy {
  /** True for an expected passage: there the recogniser itself flags what was left out, so jumps are ignored. */
  expecting = false;
  private progress = { ...START };

  constructor(
    private options: PolicyOptions = DEFAULT_POLICY,
    private readonly wordCount: (surah: number, ayah: number) => number | null = () => null,
  ) {}

  configure(options: Partial<PolicyOptions>) {
    this.options = { ...DEFAULT_POLICY, ...options };
  }

  reset() {
    this.progress = { ...START };
  }

  get state() {
    const { locked, cur, stallOpen, ladderStep } = this.progress;
    return {
      locked,
      ...cur,
      quietFor: locked ? Math.max(0, this.quiet()) : 0,
      stalled: stallOpen,
      ladderStep,
    };
  }

  event(message: RecitationMessage): RecitationPrompt[] {
    const { progress } = this;
    const { t } = message;
    progress.now = Math.max(progress.now, t);
    const settled = t >= progress.settleUntil;
    switch (message.type) {
      case 'located':
        progress.locked = true;
        this.lock(t, message);
        return [];
      case 'relocated': {
        const { to } = message;
        const detail = `relocated ${progress.cur.surah}:${progress.cur.ayah} → ${to.surah}:${to.ayah}`;
        const prompts = progress.locked ? [this.prompt(t, 'jump', detail)] : [];
        this.lock(t, to);
        return prompts;
      }
      case 'lost':
        progress.lostSince = t;
        return [];
      case 'idle': {
        // A reciter who goes on without getting further in the expected passage is reciting something else.
        const lost = message.reason === 'lost' || (this.expecting && this.quiet() < STILL_RECITING);
        return progress.locked && lost ? this.reportLost(t, `engine idle: ${message.reason}`) : [];
      }
      case 'cursor':
        return progress.locked && message.surah === progress.lockSurah ? this.moved(message, settled) : [];
      case 'verse': {
        const { surah, ayah } = message;
        if (!progress.locked || surah === progress.lockSurah) return [];
        const prompt = this.prompt(t, 'jump', `verse in another surah ${surah}:${ayah}`);
        this.lock(t, { surah, ayah, word: 0 });
        return [prompt];
      }
      case 'phonemes':
        progress.lastPhonemes = t;
        return [];
      case 'flag': {
        const { kind, surah, ayah, word } = message;
        if (!progress.locked || !PROMPT_FLAG_KINDS.includes(kind)) return [];
        return [{ t, kind: 'flag', detail: `${kind} ${surah}:${ayah}@${word}`, surah, ayah, word: word - 1 }];
      }
    }
  }

  tick(t: number): RecitationPrompt[] {
    const { progress, options } = this;
    progress.now = Math.max(progress.now, t);
    if (!progress.locked) return [];
    const prompts: RecitationPrompt[] = [];
    if (
      progress.pendingJump &&
      t >= progress.pendingJump.t + options.holdTicks * options.tickSeconds - ROUNDING
    ) {
      prompts.push(this.prompt(t, 'skip', `cursor jumped ${options.jumpWords}+ words`));
      progress.pendingJump = null;
    }
    if (progress.lostSince !== null && t >= progress.lostSince + options.lostSeconds - ROUNDING)
      prompts.push(...this.reportLost(t, 'tracker lost'));
    const atEnd = progress.cur.total > 0 && progress.cur.word >= progress.cur.total - 1;
    const patience = atEnd ? options.waqfSeconds : 0;
    const quiet = t - Math.max(progress.lastAdvance, progress.lastPhonemes);
    const steps = options.ladderSeconds ?? [options.stallSeconds];
    if (quiet < steps[0] + patience - ROUNDING) {
      progress.stallOpen = false;
      progress.ladderStep = 0;
    }
    // Without a ladder, the stall prompt is the only step.
    let step = options.ladderSeconds ? progress.ladderStep : Number(progress.stallOpen);
    const words = `quiet for ${quiet.toFixed(1)} s`;
    for (; step < steps.length && quiet >= steps[step] + patience - ROUNDING; step++) {
      progress.stallOpen = true;
      if (options.ladderSeconds) {
        progress.ladderStep = step + 1;
        prompts.push(this.prompt(t, LADDER_KINDS[step], `${words} · step ${step + 1}`));
      } else prompts.push(this.prompt(t, 'stall', words));
    }
    return prompts;
  }

  private moved(
    cursor: Extract<RecitationMessage, { type: 'cursor' }>,
    settled: boolean,
  ): RecitationPrompt[] {
    const { progress, options } = this;
    const { t, surah, ayah, word, total } = cursor;
    const pos = this.pos(surah, ayah, word);
    const since = t - progress.lastAdvance;
    const prompts: RecitationPrompt[] = [];
    if (ayah !== progress.cur.ayah || word !== progress.cur.word)
      Object.assign(progress, { lostSince: null, reportedLost: false });
    if (pos > progress.best) {
      if (pos - progress.best >= options.jumpWords && settled && !this.expecting)
        progress.pendingJump = { t, pos };
      Object.assign(progress, {
        best: pos,
        lastAdvance: t,
        stallOpen: false,
        ladderStep: 0,
        hesitated: false,
      });
    } else if (progress.pendingJump && pos < progress.pendingJump.pos - (options.jumpWords - 1)) {
      progress.pendingJump = null;
    } else if (
      pos < progress.best &&
      ayah === progress.cur.ayah &&
      !progress.hesitated &&
      !progress.stallOpen &&
      settled &&
      options.hesitationSeconds > 0 &&
      since >= options.hesitationSeconds
    ) {
      progress.hesitated = true;
      const detail = `back to word ${word} after ${since.toFixed(1)} s`;
      prompts.push({ t, kind: 'hesitate', detail, surah, ayah, word });
    }
    progress.cur = { surah, ayah, word, total };
    return prompts;
  }

  private lock(t: number, { surah, ayah, word }: WordPlace) {
    const { progress } = this;
    progress.lockSurah = surah;
    progress.best = this.pos(surah, ayah, word);
    progress.cur = { surah, ayah, word, total: this.wordCount(surah, ayah) ?? progress.cur.total };
    progress.lastAdvance = t;
    progress.settleUntil = t + this.options.settleSeconds;
    progress.pendingJump = null;
    progress.lostSince = null;
    progress.reportedLost = false;
  }

  private reportLost(t: number, detail: string): RecitationPrompt[] {
    const { progress } = this;
    const wasReported = progress.reportedLost;
    Object.assign(progress, { lostSince: null, reportedLost: true });
    return wasReported ? [] : [this.prompt(t, 'lost', detail)];
  }

  private pos(surah: number, ayah: number, word: number): number {
    let pos = word;
    for (let before = 1; before < ayah; before++) pos += this.wordCount(surah, before) ?? USUAL_WORDS;
    return pos;
  }

  private quiet = () => this.progress.now - Math.max(this.progress.lastAdvance, this.progress.lastPhonemes);

  private prompt(t: number, kind: PromptKind, detail: string): RecitationPrompt {
    const { surah, ayah, word } = this.progress.cur;
    return { t, kind, detail, surah, ayah, word };
  }
}
