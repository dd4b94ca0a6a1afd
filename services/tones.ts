/**
 * Replaces a voice by soft tones, one for each word, in a file as long as the recitation. Combines a few tones that are
 * already encoded.
 */
export type ToneBox = {
  frameMs: number;
  frameBytes: number;
  quiet: string;
  /** For each pitch the tones from short to long. */
  tones: { frames: number; sound: string }[][];
};

export type Tone = { ms: number; pitch: number };

type ToneMaker = (tones: readonly Tone[], endMs: number) => Generator<Buffer>;

/** `box` is the output of data/tones.mjs. */
export function toneMaker(box: ToneBox): ToneMaker {
  const quiet = Buffer.concat(Array<Buffer>(1000).fill(Buffer.from(box.quiet, 'base64')));
  const pitches = box.tones.map((lengths) =>
    lengths.map(({ frames, sound }) => ({ frames, sound: Buffer.from(sound, 'base64') })),
  );
  // A tone sounds one and a half frames after its start.
  const frameOf = (ms: number) => Math.max(Math.floor(ms / box.frameMs) - 1, 0);

  function* silence(frames: number) {
    for (let left = frames * box.frameBytes; left > 0; left -= quiet.length) yield quiet.subarray(0, left);
  }

  return function* make(tones, endMs) {
    const end = Math.ceil(endMs / box.frameMs);
    let at = 0;
    for (const [index, { ms, pitch }] of tones.entries()) {
      const begins = frameOf(ms);
      const room = (tones[index + 1] ? frameOf(tones[index + 1].ms) : end) - begins;
      const tone = pitches[pitch % pitches.length].findLast(({ frames }) => frames <= room);
      if (!tone) continue; // recited as one with the next word
      yield* silence(begins - at);
      yield tone.sound;
      at = begins + tone.frames;
    }
    yield* silence(end - at);
  };
}
