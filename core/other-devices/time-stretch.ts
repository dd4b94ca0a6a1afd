const WINDOW_SECONDS = 0.03;
const SEEK_SECONDS = 0.012;
const SILENCE = 1e-7;
const TINY = 1e-9;

/**
 * Speeds mono sound up or slows it down without changing its pitch: short windows are laid over each other where their
 * waves agree best.
 */
export class TimeStretch {
  readonly n: number;
  readonly hop: number;
  readonly seek: number;
  private readonly win: Float32Array;
  private tail: Float32Array;
  private buf = new Float32Array(0);
  private len = 0;
  /** The place of the buffer's first sample in all that was pushed. */
  private base = 0;
  private ideal = 0;
  private prev = -1;
  private inputEnd = -1;
  private ended = false;

  constructor(
    sampleRate: number,
    readonly rate: number,
  ) {
    this.hop = Math.max(16, Math.round((WINDOW_SECONDS * sampleRate) / 2));
    this.n = 2 * this.hop;
    this.seek = Math.max(4, Math.round(SEEK_SECONDS * sampleRate));
    this.win = Float32Array.from(
      { length: this.n },
      (_, i) => 0.5 - 0.5 * Math.cos((2 * Math.PI * i) / this.n),
    );
    this.tail = new Float32Array(this.hop);
  }

  push(samples: Float32Array) {
    if (this.len + samples.length > this.buf.length) {
      const target = Math.round(this.ideal);
      const needed = Math.min(target - this.seek, this.prev < 0 ? target : this.prev + this.hop);
      const from = Math.min(this.len, Math.max(0, needed - this.base));
      const kept = this.buf.subarray(from, this.len);
      const buf = new Float32Array(2 * (kept.length + samples.length));
      buf.set(kept);
      this.buf = buf;
      this.base += from;
      this.len = kept.length;
    }
    this.buf.set(samples, this.len);
    this.len += samples.length;
  }

  /** Returns the sound that is ready; with `final`, also the end. */
  pull(final = false): Float32Array {
    const made: Float32Array[] = [];
    if (final && this.inputEnd < 0) this.inputEnd = this.base + this.len;
    while (!this.ended) {
      const target = Math.round(this.ideal);
      if (final && target >= this.inputEnd) {
        this.ended = true;
        made.push(this.tail.slice());
        break;
      }
      const isFirst = this.prev < 0;
      const natural = isFirst ? target : this.prev + this.hop;
      const low = isFirst ? target : Math.max(this.base, target - this.seek);
      const high = isFirst ? target : target + this.seek;
      const missing = Math.max(high, natural) + this.n - (this.base + this.len);
      if (missing > 0) {
        if (!final) break;
        this.push(new Float32Array(missing));
      }
      const start = isFirst ? target : this.bestStart(natural, low, high);
      made.push(this.frame(start));
      this.prev = start;
      this.ideal += this.hop * this.rate;
    }
    return joined(made);
  }

  private frame(start: number): Float32Array {
    const { hop, win, tail } = this;
    const frame = this.buf.subarray(start - this.base, start - this.base + this.n);
    const out = tail.map((sample, i) => sample + frame[i] * win[i]);
    this.tail = tail.map((_, i) => frame[hop + i] * win[hop + i]);
    return out;
  }

  private bestStart(natural: number, low: number, high: number): number {
    const wanted = this.buf.subarray(natural - this.base, natural - this.base + this.n);
    const score = (start: number) => likeness(this.buf, start - this.base, wanted, 4);
    let best = low;
    let most = score(low);
    const consider = (start: number) => {
      const likely = score(start);
      if (likely > most) [best, most] = [start, likely];
    };
    for (let start = low + 2; start <= high; start += 2) consider(start);
    const coarse = best;
    for (const start of [coarse - 1, coarse + 1, natural]) if (start >= low && start <= high) consider(start);
    return best;
  }
}

/** Finds where new sound best continues the last one: an offset into `buffer`, or null for silence. */
export function continueAt(
  tail: Float32Array,
  buffer: Float32Array,
  expected: number,
  radius: number,
): number | null {
  const power = tail.reduce((sum, sample) => sum + sample * sample, 0) / tail.length;
  if (!(power >= SILENCE)) return null;
  let best: number | null = null;
  let most = -Infinity;
  const last = Math.min(buffer.length, expected + radius);
  for (let end = Math.max(tail.length, expected - radius); end <= last; end += 1) {
    const likely = likeness(buffer, end - tail.length, tail, 2);
    if (likely > most) [best, most] = [end, likely];
  }
  return best;
}

/** How similar the sound from `at` on is to `wanted`, whatever its loudness. */
function likeness(sound: Float32Array, at: number, wanted: Float32Array, step: number): number {
  let product = 0;
  let energy = 0;
  for (let i = 0; i < wanted.length; i += step) {
    const sample = sound[at + i];
    product += sample * wanted[i];
    energy += sample * sample;
  }
  return product / Math.sqrt(TINY + energy);
}

function joined(pieces: readonly Float32Array[]): Float32Array {
  const all = new Float32Array(pieces.reduce((sum, { length }) => sum + length, 0));
  let at = 0;
  for (const piece of pieces) {
    all.set(piece, at);
    at += piece.length;
  }
  return all;
}
