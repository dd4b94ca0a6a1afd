const MINUTE = 1500;

/** The model's last minute of output, by the decoder's frame numbers. */
export class FramePosteriors {
  private start = 0;
  private end = 0;
  private readonly data: Float32Array;
  private readonly best: Float32Array;
  private readonly bestId: Int32Array;

  constructor(
    readonly classes: number,
    readonly capacity = MINUTE,
  ) {
    this.data = new Float32Array(capacity * classes);
    this.best = new Float32Array(capacity);
    this.bestId = new Int32Array(capacity);
  }

  get firstFrame() {
    return this.start;
  }

  get endFrame() {
    return this.end;
  }

  push(logProbs: Float32Array, frames: number, startFrame: number) {
    if (startFrame !== this.end) this.clear(startFrame);
    for (let frame = 0; frame < frames; frame++) {
      const row = logProbs.subarray(frame * this.classes, (frame + 1) * this.classes);
      const slot = this.end % this.capacity;
      this.data.set(row, slot * this.classes);
      let best = 0;
      for (let c = 1; c < row.length; c++) if (row[c] > row[best]) best = c;
      this.best[slot] = row[best];
      this.bestId[slot] = best;
      this.end++;
    }
    this.start = Math.max(this.start, this.end - this.capacity);
  }

  clear(startFrame = 0) {
    this.start = startFrame;
    this.end = startFrame;
  }

  has(from: number, to: number) {
    return from >= this.start && to <= this.end && from <= to;
  }

  logp(frame: number, id: number) {
    return this.data[(frame % this.capacity) * this.classes + id];
  }

  bestLogp(frame: number) {
    return this.best[frame % this.capacity];
  }

  argmax(frame: number) {
    return this.bestId[frame % this.capacity];
  }
}
