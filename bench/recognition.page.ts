import { createZipformerSession } from '../recognition/session/create';
import { openListeningModel } from '../src/platform/listening-model';

const PACK = '/models/sorune/2/';

/** Runs in the browser: recognises a recording as if it came from a microphone, but without waiting. */
export async function listen(samples: number[]) {
  const sound = Float32Array.from(samples);
  const session = await createZipformerSession({
    ...(await openListeningModel(`${PACK}listener.int8.onnx`)),
    corpus: async () => (await fetch(`${PACK}phonemes.json`)).json(),
  });
  const steps: number[] = [];
  for (let at = 0; at < sound.length; at += 7680) {
    const start = performance.now();
    await session.feed(sound.subarray(at, at + 7680));
    steps.push(performance.now() - start);
  }
  await session.stop();
  return { steps, recited: session.verses.map(({ surah, ayah }) => `${surah}:${ayah}`) };
}
