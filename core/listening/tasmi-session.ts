import type { TasmiEvent, TasmiMark, TasmiReport, TasmiWord, TwinJump, WordPlace } from '@/core/hifz/report';
import { clamp } from '@/core/numbers';
import type { Portion } from '@/core/quran/units';
import type { RecitationPrompt } from './prompt-policy';

export type TasmiPrompt = Omit<RecitationPrompt, 'kind' | 'detail'> & {
  /** "peek": the reciter looked at the text. */
  kind: RecitationPrompt['kind'] | 'peek';
  detail?: string;
};

const CORRECTED_KINDS = ['skip', 'jump', 'lost', 'flag'];
const PROMPTED_KINDS = ['hint', 'stall', 'reveal', 'peek'];
const WEIGHTS: Record<string, number> = { hint: 0.5, stall: 1, reveal: 1.5, peek: 1.5 };

/** Of an ayah after one that was left out. */
const FIRST_WORDS = 2;
const SKIPPED = /^possible_skipped_ayah \d+:(\d+)/;
const WORD_RANKS: readonly TasmiWord['kind'][] = ['hesitated', 'prompted', 'dropped'];

/** Gathers how a recitation from memory goes, and reports on it at any moment. */
export class TasmiSession {
  private furthest = 0;
  private readonly events: TasmiEvent[] = [];
  private twinSeen: TwinJump | null = null;
  /** Ayahs that the place leapt over. Short ones pass so fast that only a prompt makes them left out. */
  private leapt: number[] = [];
  private readonly leftOut = new Set<number>();

  constructor(private readonly range: Portion) {}

  cursor(surah: number, ayah: number) {
    const { range, furthest } = this;
    if (surah !== range.surah || ayah < 1) return;
    const at = Math.min(ayah, range.to);
    this.leftOut.delete(at);
    if (furthest > 0 && at > furthest + 1) this.leapt = ayahsOf(furthest + 1, at - 1);
    else if (this.leapt.includes(at)) this.leapt = [];
    this.furthest = Math.max(furthest, at);
  }

  prompt({ kind, surah, ayah, word, t, detail }: TasmiPrompt) {
    const { from, to } = this.range;
    // What seems to lack there mostly belongs to the ayah before, which was left out.
    const isAfterGap = this.events.some(
      (event) => event.ayah === ayah - 1 && SKIPPED.test(event.detail ?? ''),
    );
    if (isAfterGap && kind === 'flag' && word < FIRST_WORDS && !SKIPPED.test(detail ?? '')) return;
    const inside = surah === this.range.surah && ayah >= 1;
    const counted = inside ? clamp(ayah, from, to) : Math.max(from, this.furthest);
    this.events.push({ ayah: counted, word: Math.max(word, -1), kind, t, ...(detail && { detail }) });
    this.furthest = Math.max(this.furthest, counted);
    if (kind === 'skip') {
      for (const left of this.leapt) this.leftOut.add(left);
      this.leapt = [];
    }
    const [, named] = SKIPPED.exec(detail ?? '') ?? [];
    if (named) this.leftOut.add(Number(named));
  }

  twin(jump: { t: number; from: WordPlace; to: WordPlace }) {
    this.twinSeen ??= jump;
  }

  report(seconds: number, at = Date.now()): TasmiReport {
    const { range, events, furthest } = this;
    const ayahs = ayahsOf(range.from, range.to).map((ayah) => {
      const own = events.filter((event) => event.ayah === ayah);
      return { ayah, mark: this.markOf(ayah, own), events: own };
    });
    const count = (mark: TasmiMark) => ayahs.filter((ayah) => ayah.mark === mark).length;
    return {
      range,
      ayahs,
      clean: count('clean'),
      prompted: count('prompted'),
      corrected: count('corrected'),
      unheard: count('unheard'),
      reached: furthest,
      seconds,
      at,
      words: wordsToStrengthen(events),
      twin: this.twinSeen,
      promptWeight: events.reduce((sum, { kind }) => sum + (WEIGHTS[kind] ?? 0), 0),
    };
  }

  private markOf(ayah: number, events: readonly TasmiEvent[]): TasmiMark {
    if (ayah > this.furthest || this.leftOut.has(ayah)) return 'unheard';
    if (events.some(({ kind }) => CORRECTED_KINDS.includes(kind))) return 'corrected';
    return events.some(({ kind }) => PROMPTED_KINDS.includes(kind)) ? 'prompted' : 'clean';
  }
}

const ayahsOf = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, i) => from + i);

/** Each word once, with the worst that happened there. */
function wordsToStrengthen(events: readonly TasmiEvent[]): TasmiWord[] {
  const words: TasmiWord[] = [];
  for (const event of events) {
    const kind = wordKind(event);
    if (!kind) continue;
    const { ayah, word, t } = event;
    const known = words.find((each) => each.ayah === ayah && each.word === word);
    if (!known) words.push({ ayah, word, kind, t });
    else if (WORD_RANKS.indexOf(kind) > WORD_RANKS.indexOf(known.kind)) known.kind = kind;
  }
  return words;
}

function wordKind({ kind, detail = '' }: TasmiEvent): TasmiWord['kind'] | null {
  if (kind === 'hesitate') return 'hesitated';
  if (PROMPTED_KINDS.includes(kind)) return 'prompted';
  return kind === 'skip' || (kind === 'flag' && /omission|substitution/.test(detail)) ? 'dropped' : null;
}
