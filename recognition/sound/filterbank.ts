import { FBANK_BINS, FRAME_LENGTH, FRAME_SHIFT } from '../config';
import { fourier } from './fourier';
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

const transform = fourier(TRANSFORM);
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
  private readonly windowed = new Float64Array(FRAME_LENGTH);
  private readonly real = new Float64Array(TRANSFORM);
  private readonly imaginary = new Float64Array(TRANSFORM);

  /** The frames that these samples complete. Each is a new array that nobody changes afterwards. */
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
    this.real.fill(0);
    this.imaginary.fill(0);
    for (let i = 0; i < FRAME_LENGTH; i++) this.real[i] = this.windowed[i] * shape[i];
    transform(this.real, this.imaginary);

    const features = new Float32Array(FBANK_BINS);
    bands.forEach(({ first, weights }, band) => {
      let energy = 0;
      for (let i = 0; i < weights.length; i++) {
        const bin = first + i;
        energy += (this.real[bin] ** 2 + this.imaginary[bin] ** 2) * weights[i];
      }
      features[band] = Math.log(Math.max(energy, FLOOR));
    });
    return features;
  }

  /** Takes a frame's samples without their mean, the high tones raised as a speaker's voice lowers them. */
  private cut(start: number, end: number) {
    const { windowed } = this;
    let sum = 0;
    for (let i = 0; i < FRAME_LENGTH; i++) {
      windowed[i] = this.buffer[mirrored(start + i, end) - this.sampleOffset];
      sum += windowed[i];
    }
    const mean = sum / FRAME_LENGTH;
    for (let i = 0; i < FRAME_LENGTH; i++) windowed[i] -= mean;
    for (let i = FRAME_LENGTH - 1; i > 0; i--) windowed[i] -= PRE_EMPHASIS * windowed[i - 1];
    windowed[0] -= PRE_EMPHASIS * windowed[0];
  }
}

/** Where a sample before the first or past the last one is taken from. */
function mirrored(index: number, end: number) {
  let at = index;
  while (at < 0 || at >= end) at = at < 0 ? -at - 1 : 2 * end - 1 - at;
  return at;
}
