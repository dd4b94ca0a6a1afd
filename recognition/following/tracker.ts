import { type Config, DEFAULT_CONFIG } from '../config';
import type { QuranCorpus } from '../quran/corpus';
import { type CostTable, INSERT_DELETE_COST, UNIT, units } from '../quran/costs';
import type { HeardChar } from '../sound/decoder';

/** The words that the reciter is expected to stay in; `endWord` is one past the last. */
export type WordRange = { readonly firstWord: number; readonly endWord: number };

type Snapshot = {
  readonly length: number;
  readonly column: Int32Array;
  readonly cursorCell: number;
  readonly cursorLocalWord: number;
  readonly cursorCost: number;
  readonly lost: boolean;
};

const SNAPSHOT_EVERY = 32;
const SNAPSHOT_KEEP = 16;
/** With fewer characters the cost rate is too uncertain. */
const MIN_RATE_CHARS = 24;
const EDIT = units(INSERT_DELETE_COST);
const UNREACHED = 10 ** 9;

/**
 * Follows a reciter through one surah, character by character.
 *
 * Cell j of the column holds what it costs to explain everything heard by a recitation that has come to the surah's
 * j-th character; it may have jumped to the start of any word. The cheapest cell is the cursor. A word's start cell
 * still belongs to the word before it.
 */
export class Tracker {
  readonly firstWord: number;
  readonly endWord: number;
  /** Characters of the surah. */
  readonly len: number;
  readonly ref: Uint8Array;
  /** By the surah's own words: where each starts in it, and its ayah. */
  readonly wordStarts: Int32Array;
  readonly ayahAtStart: Int32Array;
  readonly localWordOfPos: Int32Array;

  cursorCell: number;
  /** -1 before the first character. */
  cursorLocalWord = -1;
  lost = false;
  /** One entry for each heard character: the cursor's cell after it, its cost, and the character. */
  readonly trail: number[] = [];
  readonly costs: number[] = [];
  readonly heard: HeardChar[] = [];
  /** Grows whenever heard characters are taken back. */
  revision = 0;

  /** The character that leads into each cell. */
  private readonly leading: Uint8Array;
  /** Where the reciter was found, by the surah's own words. */
  readonly startWord: number;
  private readonly startLocal: number;
  private readonly jumpExtra: Int32Array;
  /** Words can be skipped only in an expected passage: there that is likelier than a jump elsewhere. */
  private readonly skipWordCost: number;
  private readonly column: Int32Array;
  private cursorCost = 0;
  private snapshots: Snapshot[] = [];

  constructor(
    readonly corpus: QuranCorpus,
    private readonly table: CostTable,
    readonly surah: number,
    startWord: number,
    private readonly cfg: Config = DEFAULT_CONFIG,
    window: WordRange | null = null,
  ) {
    const { wordStart, wordAyah, text } = corpus;
    const { firstWord, endWord } = corpus.surahs[surah - 1];
    this.firstWord = firstWord;
    this.endWord = endWord;
    const from = wordStart[firstWord];
    this.len = wordStart[endWord] - from;
    this.ref = table.encode(text.slice(from, from + this.len));
    this.leading = new Uint8Array(this.len + 1);
    this.leading.set(this.ref, 1);
    this.wordStarts = wordStart.slice(firstWord, endWord).map((start) => start - from);
    this.ayahAtStart = wordAyah.slice(firstWord, endWord);
    this.localWordOfPos = new Int32Array(this.len);
    for (const [word, start] of this.wordStarts.entries()) this.localWordOfPos.fill(word, start);
    const outside = (word: number) => window && (word < window.firstWord || word >= window.endWord);
    this.jumpExtra = this.wordStarts.map((_, word) =>
      outside(firstWord + word) ? units(cfg.outsideJumpCost) : 0,
    );
    this.skipWordCost = window ? units(cfg.skipWordCost) : UNREACHED;
    this.startWord = startWord - firstWord;
    this.startLocal = Math.max(0, wordStart[startWord] - from);
    this.cursorCell = this.startLocal;
    this.column = new Int32Array(this.len + 1);
    this.resetColumn();
  }

  get cursorWordIndex() {
    return this.firstWord + Math.max(0, this.cursorLocalWord);
  }

  /** The surah's very last character need not be heard. */
  get reachedEnd() {
    return this.cursorCell >= this.len - 1;
  }

  /** How many counts the next sound is held. */
  get nextHeld() {
    const { ref, cursorCell } = this;
    let end = cursorCell;
    while (end < this.len && ref[end] === ref[cursorCell]) end++;
    return end - cursorCell;
  }

  wordOfCell(cell: number) {
    return cell === 0 ? 0 : this.localWordOfPos[Math.min(cell, this.len) - 1];
  }

  feed(heard: readonly HeardChar[]) {
    for (const char of heard) this.feedOne(char);
  }

  feedOne(char: HeardChar) {
    this.advance(this.table.id(char.ch));
    this.trail.push(this.cursorCell);
    this.costs.push(this.cursorCost / UNIT);
    this.heard.push(char);
    this.lost = (this.costRate() ?? 0) >= this.cfg.lostRate;
    if (this.heard.length % SNAPSHOT_EVERY === 0) this.keepSnapshot();
  }

  /** What each of the last characters cost, or null while too few were heard. */
  costRate(window = this.cfg.lostWindow): number | null {
    const { costs } = this;
    if (costs.length < MIN_RATE_CHARS) return null;
    const counted = Math.min(window, costs.length);
    const before = costs.length > counted ? costs[costs.length - counted - 1] : 0;
    return (costs[costs.length - 1] - before) / counted;
  }

  /** Takes the last characters back, as if they had never been heard. */
  retract(count: number) {
    if (count <= 0) return;
    this.revision++;
    const keep = Math.max(0, this.heard.length - count);
    const snapshot = this.snapshots.findLast(({ length }) => length <= keep);
    if (snapshot) this.restore(snapshot);
    else this.resetColumn();
    const from = snapshot?.length ?? 0;
    const again = this.heard.slice(from, keep);
    for (const list of [this.heard, this.trail, this.costs]) list.length = from;
    this.feed(again);
  }

  private restore(snapshot: Snapshot) {
    this.column.set(snapshot.column);
    this.cursorCell = snapshot.cursorCell;
    this.cursorLocalWord = snapshot.cursorLocalWord;
    this.cursorCost = snapshot.cursorCost;
    this.lost = snapshot.lost;
    this.snapshots.length = this.snapshots.indexOf(snapshot) + 1;
  }

  /** Nothing heard yet: the reciter is at the start word, or for the price of a jump at any other. */
  private resetColumn() {
    const { column, wordStarts, jumpExtra, startLocal, cfg } = this;
    column.fill(UNREACHED);
    for (let word = 0; word < wordStarts.length; word++)
      column[wordStarts[word]] = wordStarts[word] === startLocal ? 0 : units(cfg.jumpCost) + jumpExtra[word];
    for (let j = 1; j <= this.len; j++) column[j] = Math.min(column[j], column[j - 1] + EDIT);
    this.cursorCell = startLocal;
    this.cursorLocalWord = -1;
    this.cursorCost = 0;
    this.lost = false;
    this.snapshots = [];
  }

  private keepSnapshot() {
    const { cursorCell, cursorLocalWord, cursorCost, lost } = this;
    const column = this.column.slice();
    this.snapshots.push({ length: this.heard.length, column, cursorCell, cursorLocalWord, cursorCost, lost });
    if (this.snapshots.length > SNAPSHOT_KEEP) this.snapshots.shift();
  }

  /** Moves the column on by a character, and finds its cheapest cell. Each time this goes through the whole surah. */
  private advance(id: number) {
    const { column, leading, wordStarts, ayahAtStart, jumpExtra, len } = this;
    const costs = this.table.units.subarray(id * this.table.size, (id + 1) * this.table.size);
    const from = this.cursorCell;
    const ayah = this.cursorLocalWord < 0 ? -1 : ayahAtStart[this.cursorLocalWord];
    // The cursor stood at the old column's least cost. Within its ayah, going back costs less than a jump.
    const jump = this.cursorCost + units(this.cfg.jumpCost);
    const repeat = this.cursorCost + units(this.cfg.repeatCost);
    const skip = this.skipWordCost;
    const edit = EDIT; // a local constant is faster on a phone's script engine
    const words = wordStarts.length;

    // The cursor's own cell costs one edit more at most, so the new cursor is among the cells up to that.
    const most = this.cursorCost + edit;
    const cheap: number[] = [];
    let cell = UNREACHED;
    let old = UNREACHED;
    let before = UNREACHED;
    let start = 0;
    for (let word = 0; word < words; word++) {
      const end = word + 1 < words ? wordStarts[word + 1] : len + 1;
      const entry = start <= from && ayahAtStart[word] === ayah ? repeat : jump + jumpExtra[word];
      if (entry - edit < cell) cell = entry - edit;
      if (before + skip - edit < cell) cell = before + skip - edit;
      for (let j = start; j < end; j++) {
        // One before the character is missing, or it matches or replaces an expected one, or is one too many.
        cell += edit;
        old += costs[leading[j]];
        if (old < cell) cell = old;
        old = column[j];
        if (cell !== old) {
          if (old + edit < cell) cell = old + edit;
          column[j] = cell; // only if it changed, since a phone's script engine writes slowly
        }
        if (cell <= most) cheap.push(j);
      }
      before = column[start];
      start = end;
    }

    let least = UNREACHED;
    let cursor = 0;
    for (const j of cheap) {
      const cost = column[j];
      // Of equally cheap cells the one nearest to where the cursor was.
      if (cost < least || (cost === least && Math.abs(j - from) < Math.abs(cursor - from))) {
        least = cost;
        cursor = j;
      }
    }
    this.cursorCell = cursor;
    this.cursorLocalWord = this.wordOfCell(cursor);
    this.cursorCost = least;
  }
}
