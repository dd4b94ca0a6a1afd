// Makes soft tones that replace the words of a recitation. Each MP3 frame is independent, so that the pack server can
// combine them to hours of sound without encoding.
import { Mp3Encoder } from '@breezystack/lamejs';

const RATE = 16_000;
const KBITS = 32;
const FRAME_SAMPLES = 576;
export const FRAME_MS = 36;
const FRAME_BYTES = (KBITS / 8) * FRAME_MS;

/** The delay of encoder and decoder, in samples. */
const CODEC_DELAY = 1105;
const LEAD_FRAMES = 2;
/** A tone begins in the middle of its second frame, because a frame also affects the sound of the next one. */
const QUIET_FRAMES = 1.5;

/** A calm scale on D, in Hz. */
const SCALE = [146.83, 164.81, 196, 220, 246.94, 293.66];
/** Lengths in frames. A word gets the longest tone that fits. */
const LENGTHS = [4, 6, 9, 12, 17, 23, 31, 42];
const LOUDNESS = 0.28;
const RISE_MS = 20;

export function documents() {
  const tones = SCALE.map((hertz) =>
    LENGTHS.map((frames) => ({ frames, sound: tone(hertz, frames).toString('base64') })),
  );
  const quiet = encode(new Int16Array(8 * FRAME_SAMPLES), 4, 1).toString('base64');
  return { 'tones.json': { frameMs: FRAME_MS, frameBytes: FRAME_BYTES, quiet, tones } };
}

function tone(hertz, frames) {
  const samples = new Int16Array((frames + LEAD_FRAMES + 2) * FRAME_SAMPLES);
  const start = (LEAD_FRAMES + QUIET_FRAMES) * FRAME_SAMPLES - CODEC_DELAY;
  const sounding = (frames - 2) * FRAME_SAMPLES; // the last frames are for fading out
  for (let at = 0; at < sounding; at += 1) {
    const ms = (at * 1000) / RATE;
    const rise = Math.sin((Math.min(1, ms / RISE_MS) * Math.PI) / 2) ** 2;
    const fall = (1 - at / sounding) ** 1.5;
    samples[start + at] = 32_767 * LOUDNESS * rise * fall * voice(ms / 1000, hertz);
  }
  return encode(samples, LEAD_FRAMES, frames);
}

function voice(seconds, hertz) {
  const turn = 2 * Math.PI * hertz * seconds;
  return 0.75 * Math.sin(turn) + 0.18 * Math.sin(2 * turn) + 0.07 * Math.sin(3 * turn);
}

function encode(samples, from, frames) {
  const encoder = new Mp3Encoder(1, RATE, KBITS);
  const bytes = Buffer.concat(
    [encoder.encodeBuffer(samples), encoder.flush()].map((part) => Buffer.from(part)),
  );
  return bytes.subarray(from * FRAME_BYTES, (from + frames) * FRAME_BYTES);
}
