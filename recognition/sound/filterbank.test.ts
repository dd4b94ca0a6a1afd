import { expect, test } from 'vitest';
import { KaldiFbank } from './filterbank';
import expected from './filterbank.expected.json';

/** A rising tone with a little noise. */
const sound = (() => {
  let seed = 1;
  return Float32Array.from({ length: 3300 }, (_, i) => {
    seed = (seed * 48271) % 2147483647;
    return 0.4 * Math.sin((i * i) / 900) + 0.1 * (seed / 2147483647 - 0.5);
  });
})();

function framesOf(samples: Float32Array, chunk = samples.length) {
  const bank = new KaldiFbank();
  const frames: Float32Array[] = [];
  for (let at = 0; at < samples.length; at += chunk)
    frames.push(...bank.acceptWaveform(samples.subarray(at, at + chunk)));
  return [...frames, ...bank.inputFinished()];
}

// Made by torchaudio 0.13: compliance.kaldi.fbank(sound, num_mel_bins=80, low_freq=20, high_freq=-400,
// snip_edges=False, dither=0), some of its 21 frames.
test('hears what another filterbank hears', () => {
  const frames = framesOf(sound);
  expect(frames).toHaveLength(21);
  for (const [frame, bands] of Object.entries(expected))
    for (const [band, energy] of bands.entries()) expect(frames[Number(frame)][band]).toBeCloseTo(energy, 2);
});

test('gives the same frames for sound in any pieces, also long ones and after a reset', () => {
  const long = Float32Array.from({ length: 20_000 }, (_, i) => sound[i % sound.length]);
  const whole = framesOf(long);
  expect(whole).toHaveLength(125);
  expect(framesOf(long, 777)).toEqual(whole);
  const bank = new KaldiFbank();
  bank.acceptWaveform(sound);
  bank.reset();
  expect([...bank.acceptWaveform(long), ...bank.inputFinished()]).toEqual(whole);
});

test.each([
  [79, 0],
  [80, 1],
  [239, 1],
  [240, 2],
])('%i samples in all make %i frames', (samples, frames) => {
  expect(framesOf(sound.subarray(0, samples))).toHaveLength(frames);
});
