import { beforeEach, expect, test } from 'vitest';
import { ISTIADHA } from '../quran/preambles';
import { corpusJson, recited, wordsOf } from '../testing/quran';
import { type Spoken, sessionWithoutModel, speak } from '../testing/speaker';
import type { SessionEvent } from './events';

const session = sessionWithoutModel(corpusJson, { debug: true });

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

test('names the surah, follows its words and reports each ayah once', async () => {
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

const places = (events: SessionEvent[]) =>
  only(events, 'debug').map(({ event, data }) => {
    if (event === 'relocated') return `relocated ${data.to.surah}:${data.to.ayah}`;
    return event === 'located' ? `located ${data.surah}:${data.ayah}` : event;
  });
const recitedIn = (events: SessionEvent[]) =>
  only(events, 'final_sequence')[0].verses.map(({ surah, ayah }) => `${surah}:${ayah}`);
const issuesIn = (events: SessionEvent[]) =>
  only(events, 'correction').map(
    ({ state }) => `${state.issue?.kind} ${state.issue?.ayah}:${state.issue?.word}`,
  );

test('a cough, a restart and a pause lose nothing', async () => {
  const words = wordsOf(67, 2);
  const events = await listen(
    recited(67, 1),
    'ححهه', // a cough
    words.slice(0, 7).join(''),
    3,
    words.slice(4).join(''),
    recited(67, 3),
  );
  expect(places(events)).toEqual(['located 67:1']);
  expect(recitedIn(events)).toEqual(['67:1', '67:2', '67:3']);
  const last = only(events, 'word_progress').findLast(({ ayah }) => ayah === 2);
  expect(last?.matched_indices).toHaveLength(words.length);
});

test('after a long silence the reciter can go on anywhere', async () => {
  const events = await listen(recited(67, 1, 2), 9, recited(12, 4));
  expect(places(events)).toEqual(['located 67:1', 'idle', 'located 12:4']);
  expect(recitedIn(events)).toEqual(['67:1', '67:2', '12:4']);
});

test('an ayah recited twice is reported once, with a confidence of at most 1', async () => {
  const events = await listen(recited(112, 1, 4), 2, recited(112, 1, 4), 2);
  expect(only(events, 'verse_match')).toHaveLength(4);
  expect(only(events, 'final_sequence')[0]).toMatchObject({
    confidence: 1,
    verses: Array(4).fill({ confidence: 1 }),
  });
});

test('a slide into a similar passage of another surah is followed', async () => {
  // "Enter this town, and say: relieve us" stands in both surahs.
  const events = await listen(recited(2, 57, 58), recited(7, 162, 165));
  expect(places(events).slice(-2)).toEqual(['lost', 'relocated 7:162']);
  expect(recitedIn(events)).toEqual(expect.arrayContaining(['2:58', '7:163', '7:164', '7:165']));
});

test('ayahs that lie far behind still count, and cost nothing more', async () => {
  const sound = speak(recited(18, 1, 30));
  const lengths: number[] = [];
  for (let at = 0; at < sound.length; at += 7680) {
    await session.feed(sound.subarray(at, at + 7680));
    lengths.push(session.verdicts().length);
  }
  await session.stop();
  const missed = session.tallies.map(({ ayah, ok, words }) => [ayah, words - ok]);
  expect(missed).toEqual(Array.from({ length: 30 }, (_, i) => [i + 1, 0]));
  expect(Math.max(...lengths)).toBeLessThan(200);
});

test("a recitation too short to follow is found by its sound, and mumbling isn't", async () => {
  const short = await listen(recited(20, 1));
  expect(only(short, 'verse_match')).toMatchObject([{ surah: 20, ayah: 1, confidence: 1 }]);
  expect(recitedIn(short)).toEqual(['20:1']);
  session.reset();
  const broken = await listen(wordsOf(60, 1).slice(0, 16).join(''), 1); // a whole ayah elsewhere begins like it
  expect([places(broken), recitedIn(broken)]).toEqual([['located 60:1'], []]);
  session.reset();
  const mumbled = await listen('قققخخخششش', 1, 'ظظظ');
  expect([recitedIn(mumbled), only(mumbled, 'final_sequence')[0].confidence]).toEqual([[], 0]);
});

test("a reset during an event doesn't lose the remaining events", async () => {
  const told: string[] = [];
  const own = sessionWithoutModel(corpusJson, {
    onEvent: ({ type }) => {
      told.push(type);
      own.reset();
    },
  });
  const events = await own.feed(speak(recited(112, 1, 2)));
  expect(told).toEqual(events.map(({ type }) => type));
  expect([told.length > 5, own.transcript]).toEqual([true, '']);
});

function expecting(surah: number, ayah: number, ayahEnd: number) {
  session.setMode('correction');
  session.setExpected({ surah, ayah, ayahEnd });
}

test('stops at a word that is left out of the expected passage, and goes on after it', async () => {
  expecting(2, 255, 256);
  const words = wordsOf(2, 255);
  const left = [...words.slice(0, 19), ...words.slice(20)];
  const sound = speak(left.join(''));
  const events = await session.feed(sound);
  expect(issuesIn(events)).toEqual(['possible_omission 255:19']);
  expect(await session.feed(sound)).toEqual([]);
  expect(session.correct('continue')).toEqual([]);
  expect(session.correct('close')).toMatchObject([{ state: { phase: 'idle', outcome: 'deferred' } }]);
});

test('a perfect reading is never stopped, with the preambles before it', async () => {
  expecting(2, 1, 5);
  const events = await listen(ISTIADHA, recited(1, 1), recited(2, 1, 5));
  expect([issuesIn(events), only(events, 'debug')[0].data]).toEqual([
    [],
    expect.objectContaining({ surah: 2, ayah: 1, word: 0 }),
  ]);
});

test('finds a replaced word, a skipped ayah, and a mistake right before the end', async () => {
  const words = wordsOf(67, 2);
  expecting(67, 1, 6);
  expect(issuesIn(await listen(recited(67, 1), words.with(6, 'غَفُۥۥرُن').join(''), recited(67, 3)))).toEqual([
    'possible_substitution 2:6',
  ]);
  session.reset();
  expect(issuesIn(await listen(recited(67, 1, 2), recited(67, 4, 5)))).toEqual(['possible_skipped_ayah 3:0']);
  session.reset();
  expect(issuesIn(await listen(recited(67, 1), words.toSpliced(6, 1).slice(0, 9).join('')))).toEqual([
    'possible_omission 2:6',
  ]);
  // The words before the mistake count once, although it was found at the end.
  expect(session.tallies.map(({ ayah, ok }) => [ayah, ok])).toEqual([
    [1, wordsOf(67, 1).length],
    [2, 8],
  ]);
});

test.each([
  ['inside', 104, 6, 1],
  ['of more sounds than all that follows', 111, 4, 1],
  ['at its end', 98, 2, 5],
  ['at its end, a short one', 103, 2, 3],
  ['at its beginning', 113, 4, 0],
])('a short ayah lacks a word %s: %i:%i, word %i', async (_, surah, ayah, word) => {
  const said = wordsOf(surah, ayah).toSpliced(word, 1).join('');
  const rest = recited(surah, ayah + 1);
  expecting(surah, ayah - 1, ayah + 1);
  const events = await listen(recited(surah, ayah - 1), 0.5, said, 0.5, rest);
  expect(issuesIn(events)).toEqual([`possible_omission ${ayah}:${word}`]);
  session.reset();
  expecting(surah, ayah, ayah + 1);
  expect(issuesIn(await listen(1, said, 0.5, rest))).toEqual([`possible_omission ${ayah}:${word}`]);
});

test('words that are said again after a breath are no mistake', async () => {
  const asr = wordsOf(103, 3); // the sixth word is also the eighth
  expecting(103, 3, 3);
  expect(issuesIn(await listen(1, asr.slice(0, 6).join(''), 0.2, asr.slice(5).join(''), 1))).toEqual([]);
  session.reset();
  const insan = wordsOf(76, 28);
  expecting(76, 28, 29);
  const begun = insan.slice(0, 3).join('');
  const unclear = insan.slice(3).with(1, 'وَءِاا').join('');
  expect(issuesIn(await listen(1, begun, 'ءَسرَمُم', 1.1, unclear, 0.5, recited(76, 29)))).toEqual([]);
});

test('the first word counts as said if the reciter began before the listener', async () => {
  expecting(113, 4, 5);
  expect(issuesIn(await listen(wordsOf(113, 4).slice(1).join(''), 0.5, recited(113, 5)))).toEqual([]);
});

test('an ayah that was repeated correctly is done', async () => {
  expecting(67, 1, 3);
  const words = wordsOf(67, 2);
  await session.feed(speak(recited(67, 1), words.toSpliced(6, 1).join('')));
  expect(session.correct('retry')).toMatchObject([
    { state: { phase: 'retrying' }, totalWords: words.length },
  ]);
  const tried = await session.feed(speak(words.join(''), 1));
  expect(only(tried, 'correction')).toMatchObject([{ state: { phase: 'corrected', outcome: 'corrected' } }]);
  expect(session.correct('continue')).toMatchObject([{ state: { phase: 'idle' } }]);
  const rest = await listen(recited(67, 2, 3));
  expect([issuesIn(rest), recitedIn(rest)]).toEqual([[], ['67:1', '67:2', '67:3']]);
});
