import { FBANK_BINS, FRAME_LENGTH, FRAME_SHIFT } from '../config';
import { powerSpectrum } from './fourier';
import { melBands } from './mel';

const TRANSFORM = 512;
const PRE_EMPHASIS = 0.97;
/** The smallest energy that still has a logarithm: single precision's epsilon. */
const FLOOR = 2 ** -23;
/** A frame is centred on its own stretch of sound, so it begins before it. */
const LEAD = (FRAME_LENGTH - FRAME_SHIFT) / 2;
/** Samples that no later frame needs are dropped once there are this many. */
const TRIM_FROM = 1600;
const LEAST_CAPACITY = 4096;

const spectrum = powerSpectrum(TRANSFORM);
const bands = melBands(TRANSFORM);
const shape = Float64Array.from(
  { length: FRAME_LENGTH },
  (_, i) => (0.5 - 0.5 * Math.cos((2 * Math.PI * i) / (FRAME_LENGTH - 1))) ** 0.85,
);

/** Turns sound into what the model hears: the logarithms of 80 mel energies, 100 times a second. */
export class KaldiFbank {
  private buffer = new Float32Array();
  private stored = 0;
  /** Number of the buffer's first sample since the last reset. */
  private sampleOffset = 0;
  private framesProduced = 0;
  /** A frame's samples, and zeros up to the length of the transform. */
  private readonly windowed = new Float64Array(TRANSFORM);

  /** Returns the frames that these samples complete. Each is a new array. */
  acceptWaveform(samples: ArrayLike<number>): Float32Array[] {
    this.append(samples);
    const frames: Float32Array[] = [];
    while (this.framesProduced * FRAME_SHIFT - LEAD + FRAME_LENGTH <= this.received)
      frames.push(this.frame(this.framesProduced++, Infinity));
    this.trim();
    return frames;
  }

  /** The frames that reach past the last sample; the sound is mirrored there. */
  inputFinished(): Float32Array[] {
    const total = Math.floor((this.received + FRAME_SHIFT / 2) / FRAME_SHIFT);
    const frames: Float32Array[] = [];
    while (this.framesProduced < total) frames.push(this.frame(this.framesProduced++, this.received));
    return frames;
  }

  reset() {
    this.buffer = new Float32Array();
    this.stored = 0;
    this.sampleOffset = 0;
    this.framesProduced = 0;
  }

  private get received() {
    return this.sampleOffset + this.stored;
  }

  private append(samples: ArrayLike<number>) {
    const needed = this.stored + samples.length;
    if (needed > this.buffer.length) {
      const grown = new Float32Array(Math.max(this.buffer.length * 2, needed, LEAST_CAPACITY));
      grown.set(this.buffer.subarray(0, this.stored));
      this.buffer = grown;
    }
    this.buffer.set(samples, this.stored);
    this.stored = needed;
  }

  private trim() {
    const from = Math.max(0, this.framesProduced * FRAME_SHIFT - LEAD) - this.sampleOffset;
    if (from <= TRIM_FROM) return;
    this.buffer.copyWithin(0, from, this.stored);
    this.stored -= from;
    this.sampleOffset += from;
  }

  private frame(number: number, end: number): Float32Array {
    this.cut(number * FRAME_SHIFT - LEAD, end);
    const power = spectrum(this.windowed);
    const features = new Float32Array(FBANK_BINS);
    let band = 0;
    for (const { first, weights } of bands) {
      const { length } = weights;
      let energy = 0;
      for (let i = 0; i < length; i++) energy += power[first + i] * weights[i];
      features[band++] = Math.log(Math.max(energy, FLOOR));
    }
    return features;
  }

  /** Takes a frame's samples without their mean, the high tones raised as a speaker's voice lowers them. */
  private cut(start: number, end: number) {
    const { windowed, buffer, sampleOffset } = this;
    // Local constants are much faster on a phone's script engine.
    const [length, emphasis, window] = [FRAME_LENGTH, PRE_EMPHASIS, shape];
    const inside = start >= 0 && start + length <= end;
    let sum = 0;
    for (let i = 0; i < length; i++) {
      const sample = buffer[(inside ? start + i : mirrored(start + i, end)) - sampleOffset];
      windowed[i] = sample;
      sum += sample;
    }
    const mean = sum / length;
    let before = windowed[0] - mean;
    for (let i = 0; i < length; i++) {
      const sample = windowed[i] - mean;
      windowed[i] = (sample - emphasis * before) * window[i];
      before = sample;
    }
  }
}

/** Where a sample before the first or past the last one is taken from. */
function mirrored(index: number, end: number) {
  let at = index;
  while (at < 0 || at >= end) at = at < 0 ? -at - 1 : 2 * end - 1 - at;
  return at;
}
