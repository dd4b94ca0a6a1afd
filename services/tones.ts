/**
 * Sounds in the place of a voice: one soft tone for each word, in a file as long as the recitation. A file is put
 * together out of a few tones that lie ready encoded.
 */
export type ToneBox = {
  frameMs: number;
  frameBytes: number;
  quiet: string;
  /** By pitch, each from short to long. */
  tones: { frames: number; sound: string }[][];
};

export type Tone = { ms: number; pitch: number };

type ToneMaker = (tones: readonly Tone[], endMs: number) => Generator<Buffer>;

/** `box` is what data/tones.mjs makes. */
export function toneMaker(box: ToneBox): ToneMaker {
  const quiet = Buffer.concat(Array<Buffer>(1000).fill(Buffer.from(box.quiet, 'base64')));
  const pitches = box.tones.map((lengths) =>
    lengths.map(({ frames, sound }) => ({ frames, sound: Buffer.from(sound, 'base64') })),
  );
  // A tone is heard one frame and a half after its beginning.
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
      if (!tone) continue; // said together with the next one
      yield* silence(begins - at);
      yield tone.sound;
      at = begins + tone.frames;
    }
    yield* silence(end - at);
  };
}
