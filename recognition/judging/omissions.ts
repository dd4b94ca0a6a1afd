import type { Tracker } from '../following/tracker';
import type { CostTable } from '../quran/costs';
import { prefixCost, weightedLevenshtein } from '../quran/distance';
import type { WordSpan, WordSpans } from './spans';

/** How many heard words on each side are compared together with a doubtful one. */
const AROUND = 2;
/** How many words a reciter may repeat after a breath. */
const MAX_REPEATED = 5;
/** Words further apart than this don't influence each other. */
const FAR = 40;

/** Words are missing if the text fits better without them: by this share of their sounds, and this many sounds. */
const LEAST_SHARE = 0.7;
const LEAST_SOUNDS = 3;
/**
 * So many sounds are hardly ever all misheard. A shorter word only counts as missing if there was no time to say it, or
 * a breath next to it.
 */
const MANY_SOUNDS = 7;
const BESIDE_BREATH = 4;
/** The least time for each sign of a word. Many sounds are spelled with two. */
const UNHEARD_STEPS = 0.36;
/** With half a second of silence before a recitation, the listener can't have missed its first word. */
const AWAITED_FRAMES = 12;
/** The sounds around them must fit the text: this is the most they may cost for each sound. */
const MOST_REST = 0.22;
/** An ayah of which more was heard, for its length, wasn't left out as a whole. */
const MOST_OF_AYAH = 0.5;

/** `word` is counted from the surah's first, as everywhere here. */
type HeardWord = WordSpan & { readonly word: number };
type WordRange = readonly [from: number, to: number];
type Missing = 'word' | 'ayah' | null;

/** Decides whether a doubtful word was left out or only misheard, by matching the sounds with the text without it. */
export class OmissionFinder {
  private readonly found = new Map<number, Missing>();
  private readonly answers = new Map<string, boolean>();

  constructor(
    private readonly tracker: Tracker,
    private readonly spans: WordSpans,
    private readonly table: CostTable,
  ) {}

  forget() {
    this.found.clear();
    this.answers.clear();
  }

  /** Whether a doubtful word is missing, alone or with its whole ayah. Far behind the reciter, the last answer stays. */
  find(word: number): Missing {
    const near = Math.abs(this.tracker.cursorLocalWord - word) <= FAR;
    if (near) this.found.set(word, this.search(word));
    return this.found.get(word) ?? null;
  }

  /** Whether the reciter went back, and said an earlier word in its place. */
  isRepeated(word: number): boolean {
    const [before] = this.heardBeside(word, -1);
    const after = this.heardBeside(word, 1);
    const last = after.at(-1);
    if (!before || !last || last.to <= before.to || after[0].word - before.word > MAX_REPEATED) return false;
    const question = ['again', word, before.to, after[0].word, last.to].join();
    const known = this.answers.get(question);
    if (known !== undefined) return known;
    const heard = this.tracker.heard.slice(before.to, last.to);
    const said = Uint8Array.from(heard, ({ ch }) => this.table.id(ch));
    const costFrom = (start: number) => prefixCost(said, this.sounds(start, last.word + 1), this.table);
    const onwards = Math.min(costFrom(word), costFrom(after[0].word));
    const back = Array.from({ length: Math.min(MAX_REPEATED, word) }, (_, i) => costFrom(word - 1 - i));
    const answer = Math.min(...back) <= onwards;
    this.answers.set(question, answer);
    return answer;
  }

  private search(word: number): Missing {
    const ayah = this.ayahOf(word);
    const isAyahMissing = (ayah: WordRange) => this.isMissing(ayah, MOST_OF_AYAH);
    if (isAyahMissing(ayah)) return 'ayah';
    // The word may have been matched with the remains of a missing ayah next to it.
    const [from, to] = ayah;
    if (word === from && from > 0 && isAyahMissing(this.ayahOf(from - 1))) return null;
    if (word === to - 1 && to < this.tracker.wordStarts.length && isAyahMissing(this.ayahOf(to))) return null;
    return this.isMissing([word, word + 1]) ? 'word' : null;
  }

  /** `mostHeard`: how many sounds may have been heard between the neighbours, for each sound of the words. */
  private isMissing([from, to]: WordRange, mostHeard = Number.POSITIVE_INFINITY): boolean {
    const after = this.heardBeside(to - 1, 1);
    const before = this.heardBeside(from, -1);
    if (!before.length && this.wasAwaited(from)) before.push({ word: from - 1, from: 0, to: 0, run: 0 });
    if (!before.length || !after.length) return false;
    const between = after[0].from - before[0].to;
    if (between < 0 || between > mostHeard * this.sounds(from, to).length) return false;
    const question = [
      from,
      ...[...before, ...after].flatMap(({ word, from, to }) => [word, from, to]),
    ].join();
    const known = this.answers.get(question);
    if (known !== undefined) return known;
    const answer = this.compare([from, to], before, after);
    this.answers.set(question, answer);
    return answer;
  }

  /** The nearest first. */
  private heardBeside(word: number, step: 1 | -1): HeardWord[] {
    const found: HeardWord[] = [];
    for (let at = word + step; Math.abs(at - word) <= FAR && found.length < AROUND; at += step) {
      const span = this.spans.of(at);
      if (span) found.push({ word: at, ...span });
    }
    return found;
  }

  private compare([from, to]: WordRange, before: readonly HeardWord[], after: readonly HeardWord[]): boolean {
    const [first, last] = [before[before.length - 1], after[after.length - 1]];
    const begin = first.to === 0 ? from : first.word;
    const heard = this.tracker.heard.slice(first.from, last.to);
    const said = Uint8Array.from(heard, ({ ch }) => this.table.id(ch));
    const without = (from: number, to: number) => {
      const text = [...this.sounds(begin, from), ...this.sounds(to, last.word + 1)];
      return { from, to, cost: weightedLevenshtein(said, Uint8Array.from(text), this.table) };
    };
    // Tries the text without these words, without all that is missing around them, and without one of their
    // neighbours.
    const best = [
      without(from, to),
      without(before[0].word + 1, after[0].word),
      without(Math.max(begin, from - 1), from),
      without(to, to + 1),
    ].reduce((one, other) => (other.cost < one.cost ? other : one));
    if (from < best.from || to > best.to) return false;

    const gain = without(from, from).cost - best.cost;
    const missing = this.sounds(best.from, best.to);
    const clear = gain >= LEAST_SHARE * missing.length && best.cost <= MOST_REST * (said.length + gain);
    if (!clear || gain < LEAST_SOUNDS) return false;
    // A held sound is written up to six times.
    const sounds = missing.filter((sound, i) => sound !== missing[i - 1] || sound !== missing[i - 2]);
    const [begins, ends] = this.ayahOf(from);
    const isFirst = to === from + 1 && from === begins;
    const isLast = to === from + 1 && to === ends;
    if (sounds.length >= MANY_SOUNDS && !isFirst) return true;
    // Next to a breath, silence is no evidence. The word counts as missing only if nothing of it was heard.
    if (isFirst || isLast) return sounds.length >= BESIDE_BREATH && gain > missing.length - 1;
    return !this.hadTime(before[0], after[0], heard, sounds.length);
  }

  /** Whether the recitation was to begin with this word, and was listened to before it began. */
  private wasAwaited(word: number) {
    const { heard, startWord } = this.tracker;
    return word === startWord && heard[0]?.frame >= AWAITED_FRAMES;
  }

  /** Whether, at the reciter's pace, there was time to say this many sounds between two words. */
  private hadTime({ to }: HeardWord, { from }: HeardWord, around: Tracker['heard'], sounds: number) {
    const steps = around.flatMap(({ frame }, i) =>
      i > 0 && frame > around[i - 1].frame ? [frame - around[i - 1].frame] : [],
    );
    const usual = steps.sort((one, other) => one - other)[steps.length >> 1] ?? 0;
    const { heard } = this.tracker;
    const between = heard[from].frame - heard[Math.max(0, to - 1)].frame;
    return between > (1 + UNHEARD_STEPS * sounds) * usual;
  }

  private ayahOf(word: number): WordRange {
    const { ayahAtStart } = this.tracker;
    let [from, to] = [word, word + 1];
    while (ayahAtStart[from - 1] === ayahAtStart[word]) from--;
    while (ayahAtStart[to] === ayahAtStart[word]) to++;
    return [from, to];
  }

  private sounds(from: number, to: number) {
    const { ref, wordStarts, len } = this.tracker;
    return ref.subarray(wordStarts[from] ?? len, wordStarts[to] ?? len);
  }
}
