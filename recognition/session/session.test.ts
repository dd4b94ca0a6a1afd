import { beforeEach, expect, test } from 'vitest';
import { ISTIADHA } from '../quran/preambles';
import { corpusJson, recited, wordsOf } from '../testing/quran';
import { deafSession, type Spoken, speak } from '../testing/speaker';
import type { SessionEvent } from './events';

const session = deafSession(corpusJson, { debug: true });

beforeEach(() => {
  session.reset();
  session.setMode('tracking');
  session.setExpected(null);
});

const CHUNK = 7680;

async function listen(...spoken: Spoken[]): Promise<SessionEvent[]> {
  const sound = speak(...spoken);
  const events: SessionEvent[] = [];
  for (let at = 0; at < sound.length; at += CHUNK)
    events.push(...(await session.feed(sound.subarray(at, at + CHUNK))));
  return [...events, ...(await session.stop())];
}

const only = <Type extends SessionEvent['type']>(events: SessionEvent[], type: Type) =>
  events.filter((event): event is Extract<SessionEvent, { type: Type }> => event.type === type);

test('names the surah, follows its words and tells each ayah once', async () => {
  const events = await listen(ISTIADHA, recited(1, 1), recited(112, 1, 4), 1.5);
  const places = only(events, 'debug').map(({ event }) => event);
  expect(places).toEqual(['located', 'completed']);
  expect(only(events, 'verse_match').map(({ surah, ayah }) => `${surah}:${ayah}`)).toEqual([
    '112:1',
    '112:2',
    '112:3',
    '112:4',
  ]);
  expect(only(events, 'word_progress').at(-1)).toMatchObject({ ayah: 4, matched_indices: [0, 1, 2, 3, 4] });
  expect(events.slice(-2).map(({ type }) => type)).toEqual(['final_sequence', 'raw_transcript']);
  expect(only(events, 'final_sequence')[0].confidence).toBe(1);
});

test('stops at a word that is left out of the expected passage, and goes on after it', async () => {
  session.setMode('correction');
  session.setExpected({ surah: 2, ayah: 255, ayahEnd: 256 });
  const words = wordsOf(2, 255);
  const left = [...words.slice(0, 19), ...words.slice(20)];
  const sound = speak(left.join(''));
  const events = await session.feed(sound);
  expect(only(events, 'correction').map(({ state }) => state.issue)).toMatchObject([
    { ayah: 255, word: 19, kind: 'possible_omission' },
  ]);
  expect(await session.feed(sound)).toEqual([]);
  expect(session.correct('continue')).toEqual([]);
  expect(session.correct('close')).toMatchObject([{ state: { phase: 'idle', outcome: 'deferred' } }]);
});
