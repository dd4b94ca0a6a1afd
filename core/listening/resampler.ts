export const SAMPLE_RATE = 16_000;

/** Converts sound of any rate to the recogniser's, without clicks between buffers. */
export class Resampler {
  /** The end of the last buffer, which the next one continues. */
  private rest = new Float32Array(0);
  private offset = 0;

  take(samples: Float32Array, rate: number): Float32Array {
    if (rate === SAMPLE_RATE) return samples;
    const step = rate / SAMPLE_RATE;
    const input = new Float32Array(this.rest.length + samples.length);
    input.set(this.rest);
    input.set(samples, this.rest.length);
    const count = Math.max(0, Math.floor((input.length - 1 - this.offset) / step));
    const output = new Float32Array(count);
    for (let i = 0; i < count; i++) {
      const at = this.offset + i * step;
      const before = Math.floor(at);
      output[i] = input[before] + (input[before + 1] - input[before]) * (at - before);
    }
    const next = this.offset + count * step;
    this.rest = input.slice(Math.floor(next));
    this.offset = next % 1;
    return output;
  }
}
