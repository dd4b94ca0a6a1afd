export type Mp3Index = {
  sampleRate: number;
  samplesPerFrame: number;
  /** Where each frame of sound begins and ends in the file. */
  starts: Int32Array;
  ends: Int32Array;
  /** Silence that the encoder and decoder put before the sound; 0 if unknown. */
  delaySamples: number;
};

type Frame = { bytes: number; sampleRate: number; samples: number };

const BITRATES = {
  first: [0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320],
  later: [0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160],
};
const SAMPLE_RATES = [44_100, 48_000, 32_000];
/** By the version's two bits: MPEG-2.5, none, MPEG-2, MPEG-1. */
const RATE_DIVISOR = [4, 0, 2, 1];
const LAYER_III = 1;
const DECODER_DELAY = 529;

/** The frames of an MP3 file, or null when there are none. */
export function indexMp3(bytes: Uint8Array): Mp3Index | null {
  const frames: { start: number; end: number }[] = [];
  let first: Frame | null = null;
  for (let at = soundStart(bytes); at + 4 <= bytes.length; ) {
    const frame = frameAt(bytes, at);
    const end = at + (frame?.bytes ?? 0);
    const isWhole = frame && end <= bytes.length && (end + 4 > bytes.length || frameAt(bytes, end));
    if (!isWhole || (first && frame.sampleRate !== first.sampleRate)) {
      at += 1;
      continue;
    }
    first ??= frame;
    frames.push({ start: at, end });
    at = end;
  }
  if (!first) return null;
  const delaySamples = encoderDelay(bytes.subarray(frames[0].start, frames[0].end));
  if (delaySamples !== null) frames.shift();
  return {
    sampleRate: first.sampleRate,
    samplesPerFrame: first.samples,
    starts: Int32Array.from(frames, ({ start }) => start),
    ends: Int32Array.from(frames, ({ end }) => end),
    delaySamples: delaySamples ?? 0,
  };
}

/** Skips the tag with title and cover. */
function soundStart(bytes: Uint8Array): number {
  if (bytes.length <= 10 || !says(bytes, 0, 'ID3')) return 0;
  const size = bytes.subarray(6, 10).reduce((sum, byte) => sum * 128 + (byte & 127), 0);
  return 10 + size + (bytes[5] & 16 ? 10 : 0);
}

function frameAt(bytes: Uint8Array, at: number): Frame | null {
  if (at + 4 > bytes.length || bytes[at] !== 0xff || bytes[at + 1] >> 5 !== 7) return null;
  const divisor = RATE_DIVISOR[(bytes[at + 1] >> 3) & 3];
  const bitrate = BITRATES[divisor === 1 ? 'first' : 'later'][bytes[at + 2] >> 4];
  const rate = SAMPLE_RATES[(bytes[at + 2] >> 2) & 3];
  if (((bytes[at + 1] >> 1) & 3) !== LAYER_III || !divisor || !bitrate || !rate) return null;
  const sampleRate = rate / divisor;
  const samples = divisor === 1 ? 1152 : 576;
  const padding = (bytes[at + 2] >> 1) & 1;
  return { bytes: Math.floor(((samples / 8) * bitrate * 1000) / sampleRate) + padding, sampleRate, samples };
}

/** Reads the silence at the start from an information frame; null for a frame of sound. */
function encoderDelay(frame: Uint8Array): number | null {
  const find = (words: readonly string[], from: number, to: number) => {
    for (let at = from; at + 4 <= to; at += 1) if (words.some((word) => says(frame, at, word))) return at;
    return -1;
  };
  if (find(['Xing', 'Info'], 4, Math.min(frame.length, 48)) < 0) return null;
  const encoder = find(['LAME', 'Lavc', 'Lavf'], 0, frame.length);
  if (encoder < 0 || encoder + 24 > frame.length) return 0;
  return ((frame[encoder + 21] << 4) | (frame[encoder + 22] >> 4)) + DECODER_DELAY;
}

const says = (bytes: Uint8Array, at: number, word: string) =>
  [...word].every((letter, i) => bytes[at + i] === letter.charCodeAt(0));
