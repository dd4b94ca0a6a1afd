import { beforeAll, expect, test } from 'vitest';
import { corpusJson } from '../testing/quran';
import { openModel, recording } from '../testing/recordings';
import { createZipformerSession } from './create';
import type { SessionEvent } from './events';
import type { ZipformerSession } from './session';

// A made voice, heard by the real model.

let session: ZipformerSession;
beforeAll(async () => {
  session = await createZipformerSession({ ...(await openModel()), corpus: () => corpusJson });
});

async function listen(sound: Float32Array, chunk: number): Promise<SessionEvent[]> {
  session.reset();
  const events: SessionEvent[] = [];
  for (let at = 0; at < sound.length; at += chunk)
    events.push(...(await session.feed(sound.subarray(at, at + chunk))));
  return [...events, ...(await session.stop())];
}

test('a surah is named and followed to its end, in whatever pieces its sound comes', async () => {
  const sound = recording('ikhlas');
  const events = await listen(sound, 7680);
  const sequence = events.find((event) => event.type === 'final_sequence');
  expect(sequence?.verses).toEqual([1, 2, 3, 4].map((ayah) => ({ surah: 112, ayah, confidence: 1 })));
  expect(await listen(sound, 999)).toEqual(events);
  expect(await listen(sound, sound.length)).toEqual(events);
});

test('a recited ayah stays recited while the reciter begins again', async () => {
  session.setMode('correction');
  session.setExpected({ surah: 112, ayah: 1, ayahEnd: 4 });
  session.reset();
  const sound = recording('ikhlas').subarray(3520); // cut so that steps end inside the words of the second ayah
  const steps: string[] = [];
  for (const round of [sound, sound.subarray(0, 4 * 16_000)])
    for (let at = 0; at < round.length; at += 7680) {
      await session.feed(round.subarray(at, at + 7680));
      steps.push(session.recited.map(({ ayah }) => ayah).join());
    }
  expect([...new Set(steps)]).toEqual(['', '1', '1,2', '1,2,3', '1,2,3,4']);
});

test('a word that was left out is noticed', async () => {
  session.setMode('correction');
  session.setExpected({ surah: 97, ayah: 4 });
  const events = await listen(recording('qadr-without-a-word'), 7680);
  const issues = events.flatMap((event) => (event.type === 'correction' ? [event.state.issue] : []));
  expect(issues).toMatchObject([{ surah: 97, ayah: 4, word: 2, kind: 'possible_omission' }]);
});

test('a session needs a model and the sounds that belong to it', async () => {
  const model = { run: async () => ({}) };
  const create = (options: object) => createZipformerSession({ corpus: corpusJson, ...options });
  await expect(create({ session: model })).rejects.toThrow("also needs the runtime's `Tensor`");
  await expect(create({})).rejects.toThrow('either `runtime` with `model`, or `session` with `Tensor`');
  await expect(create({ session: model, Tensor: Object, corpus: { v: 1 } })).rejects.toThrow('must be v2');
});
