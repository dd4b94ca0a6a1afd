import type { TasmiEvent, TasmiMark, TasmiReport, TasmiWord, TwinJump, WordPlace } from '@/core/hifz/report';
import { clamp } from '@/core/numbers';
import { ayahNumbers, type Portion } from '@/core/quran/units';
import type { RecitationPrompt } from './prompt-policy';

export type TasmiPrompt = Omit<RecitationPrompt, 'kind' | 'detail'> & {
  /** "peek": the reciter looked at the text. */
  kind: RecitationPrompt['kind'] | 'peek';
  detail?: string;
};

const STRAYED_KINDS = ['skip', 'jump', 'lost'];
const PROMPTED_KINDS = ['hint', 'stall', 'reveal', 'peek'];
const WEIGHTS: Record<string, number> = { hint: 0.5, stall: 1, reveal: 1.5, peek: 1.5 };

const FIRST_WORDS = 2;
const WORD_RANKS: readonly TasmiWord['kind'][] = ['hesitated', 'prompted', 'dropped'];

/** Collects what happens in a recitation from memory, and can report on it at any time. */
export class TasmiSession {
  private furthest = 0;
  /** Kept apart from `furthest`, which also passes ayahs that weren't recited. */
  private recited: ReadonlySet<number> = new Set();
  private readonly events: TasmiEvent[] = [];
  private twinSeen: TwinJump | null = null;

  constructor(private readonly range: Portion) {}

  cursor(surah: number, ayah: number) {
    const { range, furthest } = this;
    if (surah === range.surah) this.furthest = Math.max(furthest, Math.min(ayah, range.to));
  }

  /** Sets the ayahs recited so far. */
  heard(recited: readonly number[]) {
    this.recited = new Set(recited);
  }

  wasRecited(ayah: number) {
    return this.recited.has(ayah);
  }

  wasHelped(ayah: number) {
    const kinds = ['flag', ...PROMPTED_KINDS];
    return this.events.some((event) => event.ayah === ayah && kinds.includes(event.kind));
  }

  prompt({ kind, surah, ayah, word, t, detail }: TasmiPrompt) {
    const { from, to } = this.range;
    const inside = surah === this.range.surah && ayah >= 1;
    const counted = inside ? clamp(ayah, from, to) : Math.max(from, this.furthest);
    this.events.push({ ayah: counted, word: Math.max(word, -1), kind, t, ...(detail && { detail }) });
    this.furthest = Math.max(this.furthest, counted);
  }

  twin(jump: { t: number; from: WordPlace; to: WordPlace }) {
    this.twinSeen ??= jump;
  }

  report(seconds: number, at = Date.now()): TasmiReport {
    const { range } = this;
    const events = this.events.filter((event) => !this.belongsBefore(event));
    const ayahs = ayahNumbers(range).map((ayah) => {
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
      reached: this.furthest,
      seconds,
      at,
      words: wordsToStrengthen(events),
      twin: this.twinSeen,
      promptWeight: events.reduce((sum, { kind }) => sum + (WEIGHTS[kind] ?? 0), 0),
    };
  }

  /** A flag on the first words of an ayah is mostly caused by the ayah before it, if that was left out. */
  private belongsBefore({ ayah, word, kind }: TasmiEvent): boolean {
    return kind === 'flag' && word < FIRST_WORDS && ayah > this.range.from && !this.recited.has(ayah - 1);
  }

  private markOf(ayah: number, events: readonly TasmiEvent[]): TasmiMark {
    const had = (kinds: readonly string[]) => events.some(({ kind }) => kinds.includes(kind));
    if (had(STRAYED_KINDS)) return 'corrected';
    if (!this.recited.has(ayah)) return 'unheard';
    if (had(['flag'])) return 'corrected';
    return had(PROMPTED_KINDS) ? 'prompted' : 'clean';
  }
}

/** Lists each word once, with its worst event. */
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
