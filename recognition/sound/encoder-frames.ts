/** Keeps the model's last inner frames by the decoder's frame numbers. Allocates with the first ones. */
export class EncoderFrames {
  private start = 0;
  private end = 0;
  private data = new Float32Array();

  constructor(
    readonly dim = 512,
    readonly capacity = 20_000,
  ) {}

  get firstFrame() {
    return this.start;
  }

  get endFrame() {
    return this.end;
  }

  push(values: Float32Array, frames: number, startFrame: number) {
    if (startFrame !== this.end) this.clear(startFrame);
    if (!this.data.length) this.data = new Float32Array(this.capacity * this.dim);
    for (let frame = 0; frame < frames; frame++) {
      const row = values.subarray(frame * this.dim, (frame + 1) * this.dim);
      this.data.set(row, (this.end++ % this.capacity) * this.dim);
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

  /** One frame's values, valid until the ring buffer overwrites them. */
  row(frame: number) {
    const slot = (frame % this.capacity) * this.dim;
    return this.data.subarray(slot, slot + this.dim);
  }
}
