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

/** The recogniser's other doubts, such as one about a vowel, are no reason to interrupt. */
const PROMPT_FLAG_KINDS = ['possible_omission', 'possible_substitution', 'possible_skipped_ayah'];

export type PolicyOptions = {
  /** Quiet before the one prompt that there is without a ladder. */
  stallSeconds: number;
  /** More patience after the last word of an ayah, where one breathes. */
  waqfSeconds: number;
  /** Words that were left out when the place leaps ahead by so many. */
  jumpWords: number;
  /** A leap counts only after so many ticks: the follower may take it back. */
  holdTicks: number;
  tickSeconds: number;
  /** Being lost counts once it has lasted so long: mostly a few words were only misheard. */
  lostSeconds: number;
  /** After a place was found nothing is said about it for so long. */
  settleSeconds: number;
  ladderSeconds?: Ladder;
  /** Going back after so long counts as hesitation; 0 for never. */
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
  /** The furthest word of the surah. */
  best: 0,
  lastAdvance: 0,
  lastPhonemes: 0,
  settleUntil: 0,
  pendingJump: null as { t: number; pos: number } | null,
  lostSince: null as number | null,
  /** It was said that the place is lost, and no word was recognised since. */
  toldLost: false,
  stallOpen: false,
  ladderStep: 0,
  hesitated: false,
  now: 0,
};

/** Thresholds often fall right on a tick, and sums of tenths are a hair too small. */
const HAIR = 0.000001;
/** A voice that was heard so few seconds ago goes on. */
const STILL_RECITING = 2;
/** For ayahs that the book doesn't know. */
const USUAL_WORDS = 10;

/** Says when a reciter should be helped. It hears every message of the recogniser, and the time. */
export class PromptPolicy {
  /** Of an expected passage the recogniser itself tells what was left out: leaps prove nothing there. */
  expecting = false;
  private at = { ...START };

  constructor(
    private options: PolicyOptions = DEFAULT_POLICY,
    private readonly wordCount: (surah: number, ayah: number) => number | null = () => null,
  ) {}

  configure(options: Partial<PolicyOptions>) {
    this.options = { ...DEFAULT_POLICY, ...options };
  }

  reset() {
    this.at = { ...START };
  }

  get state() {
    const { locked, cur, stallOpen, ladderStep } = this.at;
    return {
      locked,
      ...cur,
      quietFor: locked ? Math.max(0, this.quiet()) : 0,
      stalled: stallOpen,
      ladderStep,
    };
  }

  event(message: RecitationMessage): RecitationPrompt[] {
    const { at } = this;
    const { t } = message;
    at.now = Math.max(at.now, t);
    const settled = t >= at.settleUntil;
    switch (message.type) {
      case 'located':
        at.locked = true;
        this.lock(t, message);
        return [];
      case 'relocated': {
        const { to } = message;
        const detail = `relocated ${at.cur.surah}:${at.cur.ayah} → ${to.surah}:${to.ayah}`;
        const prompts = at.locked ? [this.prompt(t, 'jump', detail)] : [];
        this.lock(t, to);
        return prompts;
      }
      case 'lost':
        at.lostSince = t;
        return [];
      case 'idle': {
        // Who recites on without getting any further in what is expected is somewhere else.
        const lost = message.reason === 'lost' || (this.expecting && this.quiet() < STILL_RECITING);
        return at.locked && lost ? this.lost(t, `engine idle: ${message.reason}`) : [];
      }
      case 'cursor':
        return at.locked && message.surah === at.lockSurah ? this.moved(message, settled) : [];
      case 'verse': {
        const { surah, ayah } = message;
        if (!at.locked || surah === at.lockSurah) return [];
        const prompt = this.prompt(t, 'jump', `verse in another surah ${surah}:${ayah}`);
        this.lock(t, { surah, ayah, word: 0 });
        return [prompt];
      }
      case 'phonemes':
        at.lastPhonemes = t;
        return [];
      case 'flag': {
        const { kind, surah, ayah, word } = message;
        if (!at.locked || !PROMPT_FLAG_KINDS.includes(kind)) return [];
        return [{ t, kind: 'flag', detail: `${kind} ${surah}:${ayah}@${word}`, surah, ayah, word: word - 1 }];
      }
    }
  }

  tick(t: number): RecitationPrompt[] {
    const { at, options } = this;
    at.now = Math.max(at.now, t);
    if (!at.locked) return [];
    const prompts: RecitationPrompt[] = [];
    if (at.pendingJump && t >= at.pendingJump.t + options.holdTicks * options.tickSeconds - HAIR) {
      prompts.push(this.prompt(t, 'skip', `cursor jumped ${options.jumpWords}+ words`));
      at.pendingJump = null;
    }
    if (at.lostSince !== null && t >= at.lostSince + options.lostSeconds - HAIR)
      prompts.push(...this.lost(t, 'tracker lost'));
    const atEnd = at.cur.total > 0 && at.cur.word >= at.cur.total - 1;
    const patience = atEnd ? options.waqfSeconds : 0;
    const quiet = t - Math.max(at.lastAdvance, at.lastPhonemes);
    const steps = options.ladderSeconds ?? [options.stallSeconds];
    if (quiet < steps[0] + patience - HAIR) {
      at.stallOpen = false;
      at.ladderStep = 0;
    }
    // Without a ladder an open stall is its only step.
    let step = options.ladderSeconds ? at.ladderStep : Number(at.stallOpen);
    const words = `quiet for ${quiet.toFixed(1)} s`;
    for (; step < steps.length && quiet >= steps[step] + patience - HAIR; step++) {
      at.stallOpen = true;
      if (options.ladderSeconds) {
        at.ladderStep = step + 1;
        prompts.push(this.prompt(t, LADDER_KINDS[step], `${words} · step ${step + 1}`));
      } else prompts.push(this.prompt(t, 'stall', words));
    }
    return prompts;
  }

  private moved(
    cursor: Extract<RecitationMessage, { type: 'cursor' }>,
    settled: boolean,
  ): RecitationPrompt[] {
    const { at, options } = this;
    const { t, surah, ayah, word, total } = cursor;
    const pos = this.pos(surah, ayah, word);
    const since = t - at.lastAdvance;
    const prompts: RecitationPrompt[] = [];
    if (ayah !== at.cur.ayah || word !== at.cur.word) Object.assign(at, { lostSince: null, toldLost: false });
    if (pos > at.best) {
      if (pos - at.best >= options.jumpWords && settled && !this.expecting) at.pendingJump = { t, pos };
      Object.assign(at, { best: pos, lastAdvance: t, stallOpen: false, ladderStep: 0, hesitated: false });
    } else if (at.pendingJump && pos < at.pendingJump.pos - (options.jumpWords - 1)) {
      at.pendingJump = null;
    } else if (
      pos < at.best &&
      ayah === at.cur.ayah &&
      !at.hesitated &&
      !at.stallOpen &&
      settled &&
      options.hesitationSeconds > 0 &&
      since >= options.hesitationSeconds
    ) {
      at.hesitated = true;
      const detail = `back to word ${word} after ${since.toFixed(1)} s`;
      prompts.push({ t, kind: 'hesitate', detail, surah, ayah, word });
    }
    at.cur = { surah, ayah, word, total };
    return prompts;
  }

  private lock(t: number, { surah, ayah, word }: WordPlace) {
    const { at } = this;
    at.lockSurah = surah;
    at.best = this.pos(surah, ayah, word);
    at.cur = { surah, ayah, word, total: this.wordCount(surah, ayah) ?? at.cur.total };
    at.lastAdvance = t;
    at.settleUntil = t + this.options.settleSeconds;
    at.pendingJump = null;
    at.lostSince = null;
    at.toldLost = false;
  }

  private lost(t: number, detail: string): RecitationPrompt[] {
    const { at } = this;
    const told = at.toldLost;
    Object.assign(at, { lostSince: null, toldLost: true });
    return told ? [] : [this.prompt(t, 'lost', detail)];
  }

  private pos(surah: number, ayah: number, word: number): number {
    let pos = word;
    for (let before = 1; before < ayah; before++) pos += this.wordCount(surah, before) ?? USUAL_WORDS;
    return pos;
  }

  private quiet = () => this.at.now - Math.max(this.at.lastAdvance, this.at.lastPhonemes);

  private prompt(t: number, kind: PromptKind, detail: string): RecitationPrompt {
    const { surah, ayah, word } = this.at.cur;
    return { t, kind, detail, surah, ayah, word };
  }
}
