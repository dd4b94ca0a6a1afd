// Makes the sounds of the adhan out of soft tones, one for each phrase and as long as it: npx tsx art/sounds.mts
// A recording that takes a file's place keeps its name, and gets its own measures in core/adhan/recordings.ts.
import { writeFileSync } from 'node:fs';
import { Mp3Encoder } from '@breezystack/lamejs';
import { ADHAN_PHRASES, ADHAN_RECORDINGS, DUA_RECORDING, type Span } from '../core/adhan/recordings';

const RATE = 16_000;
const KBITS = 16;
const LOUDNESS = 0.4;
const FADE_MS = 600;
const SILENCE_AFTER_MS = 500;
/** How much later a sound comes out of a player than it went into the encoder, in samples. */
const CODEC_DELAY = 1105;

/** A calm scale on D, in Hz. */
const SCALE = [146.83, 164.81, 174.61, 196, 220, 233.08, 261.63];
const PHRASES = Object.keys(ADHAN_PHRASES);

const pitchOfPhrase = ({ phrase }: { phrase: string }) => SCALE[PHRASES.indexOf(phrase)];
const { standard, fajr } = ADHAN_RECORDINGS;
write(
  'public/sounds/adhan_standard.mp3',
  standard.cues.map((cue) => ({ ...cue, pitch: pitchOfPhrase(cue) })),
);
write(
  'public/sounds/adhan_fajr.mp3',
  fajr.cues.map((cue) => ({ ...cue, pitch: pitchOfPhrase(cue) })),
);
write(
  'src/assets/audio/dua-after-adhan.mp3',
  DUA_RECORDING.lines.map((line, at) => ({ ...line, pitch: SCALE[3 - at] })),
);

function write(file: string, tones: (Span & { pitch: number })[]) {
  const lengthMs = Math.max(...tones.map(({ endMs }) => endMs)) + SILENCE_AFTER_MS;
  const samples = new Int16Array((lengthMs * RATE) / 1000);
  for (const { startMs, endMs, pitch } of tones) {
    for (let at = Math.ceil((startMs * RATE) / 1000); at < (endMs * RATE) / 1000; at += 1) {
      const ms = (at * 1000) / RATE;
      const edge = Math.min(1, (ms - startMs) / FADE_MS, (endMs - ms) / FADE_MS);
      samples[at] = 32_767 * LOUDNESS * Math.sin((edge * Math.PI) / 2) ** 2 * voice(ms / 1000, pitch);
    }
  }
  const encoder = new Mp3Encoder(1, RATE, KBITS);
  const parts = [encoder.encodeBuffer(samples.subarray(CODEC_DELAY)), encoder.flush()];
  writeFileSync(file, Buffer.concat(parts.map((part) => Buffer.from(part))));
}

/** A warm tone that breathes slowly. */
function voice(seconds: number, pitch: number): number {
  const turn = 2 * Math.PI * pitch * seconds;
  const breath = 0.85 + 0.15 * Math.sin(2 * Math.PI * 0.4 * seconds);
  return breath * (0.7 * Math.sin(turn) + 0.2 * Math.sin(2 * turn) + 0.1 * Math.sin(3 * turn));
}
