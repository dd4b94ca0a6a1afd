import { Mp3Encoder } from '@breezystack/lamejs';
import { expect, test } from 'vitest';
import { indexMp3 } from '@/core/other-devices/mp3-index';
import { continueAt, TimeStretch } from '@/core/other-devices/time-stretch';

const RATE = 16_000;
const tone = (seconds: number) =>
  Float32Array.from({ length: seconds * RATE }, (_, i) => 0.5 * Math.sin((2 * Math.PI * 200 * i) / RATE));
/** How often the wave goes up through zero each second. */
const pitch = (sound: Float32Array) =>
  (sound.filter((sample, i) => i > 0 && sample >= 0 && sound[i - 1] < 0).length * RATE) / sound.length;

test('sound is heard faster at the same pitch, goes on without a seam, and its frames are found', () => {
  const stretch = new TimeStretch(RATE, 1.5);
  const made: number[] = [];
  for (let at = 0; at < 3 * RATE; at += 1000) {
    stretch.push(tone(3).subarray(at, at + 1000));
    made.push(...stretch.pull());
  }
  made.push(...stretch.pull(true));
  expect(made.length / RATE).toBeCloseTo(2, 1);
  expect(pitch(Float32Array.from(made))).toBeCloseTo(200, -1);
  expect(stretch.pull(true)).toHaveLength(0);

  const sound = tone(1);
  expect(continueAt(sound.subarray(400, 800), sound, 805, 20)).toBe(800);
  expect(continueAt(new Float32Array(400), sound, 805, 20)).toBeNull();

  const encoder = new Mp3Encoder(1, 44_100, 64);
  const bytes = Uint8Array.from([
    ...encoder.encodeBuffer(Int16Array.from({ length: 44_100 }, (_, i) => 9000 * Math.sin(i / 30))),
    ...encoder.flush(),
  ]);
  const tagged = Uint8Array.from([0x49, 0x44, 0x33, 4, 0, 0, 0, 0, 0, 5, 1, 2, 3, 4, 5, ...bytes]);
  const index = indexMp3(tagged);
  expect(index).toMatchObject({ sampleRate: 44_100, samplesPerFrame: 1152, delaySamples: 0 });
  expect(index?.starts[0]).toBe(15);
  expect(index?.ends.at(-1)).toBe(tagged.length);
  expect(indexMp3(new Uint8Array(100))).toBeNull();
});
