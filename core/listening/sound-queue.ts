import { Resampler, SAMPLE_RATE } from './resampler';

/** The sound for one step of the recogniser. */
export const CHUNK_SAMPLES = 7680;

/** Holds sound until the recogniser is ready for it, at the recogniser's sample rate. */
export class SoundQueue {
  private readonly resampler = new Resampler();
  private buffers: Float32Array[] = [];

  /** Adds sound of any rate, and returns it as it was added. */
  add(samples: Float32Array, rate: number): Float32Array {
    const resampled = this.resampler.take(samples, rate);
    this.buffers.push(resampled);
    return resampled;
  }

  get hasChunk() {
    return this.length >= CHUNK_SAMPLES;
  }

  get seconds() {
    return this.length / SAMPLE_RATE;
  }

  /** Takes the sound for the next step, or returns null while there isn't enough. */
  takeChunk(): Float32Array | null {
    const { buffers } = this;
    if (!this.hasChunk) return null;
    const chunk = new Float32Array(CHUNK_SAMPLES);
    for (let at = 0; at < CHUNK_SAMPLES; ) {
      const part = buffers[0].subarray(0, CHUNK_SAMPLES - at);
      chunk.set(part, at);
      at += part.length;
      if (part.length === buffers[0].length) buffers.shift();
      else buffers[0] = buffers[0].subarray(part.length);
    }
    return chunk;
  }

  /** Takes all sound that is left. */
  takeAll(): Float32Array[] {
    return this.buffers.splice(0);
  }

  private get length() {
    return this.buffers.reduce((all, { length }) => all + length, 0);
  }
}
