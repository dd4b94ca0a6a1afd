import { expect, test } from 'vitest';
import type { QuranText } from '@/core/quran/text';
import { createI18n } from '@/core/text/i18n';
import { BASMALA, ISTIADHA } from '@/recognition/quran/preambles';
import { finalHifzEar, liveHifzEar } from './hifz-ear';
import { INITIAL_LISTENER_STATE, type ListenerState } from './listener-state';
import { Repetition } from './repetition';
import { reportView, sharedRun, summaryText } from './report-view';
import { heardWhileFinding, TasmiCheck } from './tasmi-check';
import { TasmiSession } from './tasmi-session';

const range = { surah: 2, from: 3, to: 8 };
const at = (ayah: number, kind: 'hint' | 'skip' | 'flag' | 'hesitate' | 'jump' | 'stall', more = {}) => ({
  kind,
  surah: 2,
  ayah,
  word: 1,
  t: 10,
  detail: '',
  ...more,
});
const recited = (...ayahs: number[]) => ayahs.map((ayah) => ({ surah: 2, ayah }));
const sounds = ['قُل', 'هُوَ', 'للَااهُ', 'ءَحَد'];
const all = sounds.join('');
const marks = (session: TasmiSession) =>
  session
    .report(60, 0)
    .ayahs.map(({ mark }) => mark[0])
    .join('');

test('each ayah is marked by its worst event', () => {
  const session = new TasmiSession(range);
  expect(marks(session)).toBe('uuuuuu');
  session.cursor(2, 6);
  expect(marks(session)).toBe('uuuuuu'); // the place alone proves nothing
  session.heard([3, 4, 5, 6]);
  session.prompt(at(3, 'hesitate'));
  session.prompt(at(4, 'hint'));
  session.prompt(at(5, 'stall', { t: 20 }));
  session.prompt(at(5, 'skip', { t: 21 }));
  session.prompt(at(1, 'jump', { surah: 3 })); // counts where the reciter was
  expect(marks(session)).toBe('cpccuu');
  const report = session.report(60, 0);
  expect(report).toMatchObject({
    clean: 1,
    prompted: 1,
    corrected: 2,
    unheard: 2,
    reached: 6,
    promptWeight: 1.5,
  });
  expect(report.words).toEqual([
    { ayah: 3, word: 1, kind: 'hesitated', t: 10 },
    { ayah: 4, word: 1, kind: 'prompted', t: 10 },
    { ayah: 5, word: 1, kind: 'dropped', t: 20 },
  ]);
  expect(summaryText(report, createI18n(), [65.4, 600])).toMatch(
    /3 to 8.*\n1 clean, 1 prompted, 2 corrected, 2 not reached\nAyah 4: prompted\nAyah 5: prompted\n.*\n.*1:05, 10:00$/,
  );
});

test('the report names the ayahs to practise, and how the reciter was helped', () => {
  const text = { ayah: () => 'ا ب ت ث', has: () => false, ensure: () => {} } as unknown as QuranText;
  const session = new TasmiSession(range);
  session.heard([3, 4, 5, 6, 7, 8]);
  session.prompt(at(5, 'hint', { detail: 'quiet for 6.2 s · step 2' }));
  const told = () => reportView(session.report(60, 0), text, 9, createI18n());
  expect(told().line).toBe('Ayah 5 wants another look.');
  expect(told().ayahs[2].what).toBe('prompted after 6 s');
  session.prompt(at(7, 'stall'));
  expect(told().line).toBe('Ayahs 5, 7 want another look.');
});

test("ayahs that weren't recited are never marked clean", () => {
  const text = { ayah: () => 'ا ب ت ث', has: () => false, ensure: () => {} } as unknown as QuranText;
  const told = (recited: number[], stuck?: number, reached = Math.max(...recited)) => {
    const session = new TasmiSession(range);
    session.cursor(2, reached);
    session.heard(recited);
    if (stuck) session.prompt(at(stuck, 'hint'));
    return [marks(session), reportView(session.report(60, 0), text, 9, createI18n()).line];
  };
  expect(told([8])).toEqual(['uuuuuc', 'Ayahs 3, 4, 5, 6, 7 want another look.']);
  expect(told([3, 4, 7, 8])).toEqual(['ccuucc', 'Ayahs 5, 6 want another look.']);
  expect(told([3, 4, 5])).toEqual(['cccuuu', 'Clean up to ayah 5.']);
  expect(told([3, 4, 5], 6)).toEqual(['cccuuu', 'Ayah 6 wants another look.']);
  expect(told([3, 4, 5], undefined, 6)).toEqual(['cccuuu', 'Clean up to ayah 5.']); // stopped in the sixth
  expect(told([], undefined, 3)).toEqual(['uuuuuu', 'Ayah 3 wants another look.']);

  const session = new TasmiSession(range);
  session.heard([3, 4, 6]);
  session.prompt(at(5, 'flag', { word: -1, detail: 'possible_skipped_ayah 2:5@0' }));
  session.prompt(at(6, 'flag', { word: 0, detail: 'possible_omission 2:6@1' })); // what is left of the ayah before
  session.prompt(at(6, 'flag', { word: 4, detail: 'possible_omission 2:6@5' }));
  expect(session.report(0).ayahs.map(({ events }) => events.length)).toEqual([0, 0, 1, 1, 0, 0]);
});

test('a check confirms each ayah once by a haptic, plays missing words, and ends by itself', () => {
  const done: unknown[] = [];
  const words = ['ا', 'ب', 'ت', 'ث'];
  const check = new TasmiCheck(range, {
    wordsOf: () => words,
    playHaptic: (mark) => done.push(mark),
    reciteWords: (...said) => done.push(said),
    endCheck: (ms) => done.push(ms),
  });
  const state = (change: Partial<ListenerState>): ListenerState => ({
    ...INITIAL_LISTENER_STATE,
    phase: 'listening',
    surah: 2,
    ayahWords: words,
    ...change,
  });
  const prompt = at(5, 'stall');
  check.follow(state({ ayah: 3 }));
  check.follow(state({ ayah: 5, recited: recited(3, 4) }));
  check.follow(state({ ayah: 5, recited: recited(3, 4), prompt }));
  check.follow(state({ ayah: 5, recited: recited(3, 4), prompt }));
  const end = { ayah: 8, totalWords: 4, lastSounds: sounds, recited: recited(3, 4, 5, 6, 7, 8) };
  check.follow(state({ ...end, wordIndex: 2, transcript: 'قُلهُوَ', quietFor: 9 }));
  expect(marks(check.session)).toBe('ccpccu'); // without its last word it is known, but not recited
  check.follow(state({ ...end, wordIndex: 3, transcript: all }));
  expect(done).not.toContain(1500); // a voice may still be heard
  for (let i = 0; i < 2; i++) check.follow(state({ ...end, wordIndex: 3, transcript: all, quietFor: 1 }));
  expect(done).toEqual(['clean', 'clean', [5, 2, 2], 'clean', 'clean', 1500]);
});

test('words right before the stop still count', () => {
  const check = new TasmiCheck(range, {
    wordsOf: () => [],
    playHaptic: () => {},
    reciteWords: () => {},
    endCheck: () => {},
  });
  const state = { ...INITIAL_LISTENER_STATE, surah: 2, ayah: 8, totalWords: 4, lastSounds: sounds };
  check.follow({ ...state, wordIndex: 2, recited: recited(3, 4, 5, 6, 7) });
  expect(marks(check.session)).toBe('cccccu');
  check.finish({ ...state, wordIndex: 3, recited: recited(3, 4, 5, 6, 7, 8), transcript: all });
  expect(marks(check.session)).toBe('cccccc');
});

test.each([
  ['the next one', { ayah: 9 }, 'cccccc', 'Skipped ahead · from here'],
  ['one before it', { ayah: 1 }, 'cuuuuu', 'Lost the place · pick up at'],
  ['the next one, after the last was said', { ayah: 9, recited: recited(3, 4, 5, 6, 7, 8) }, 'cccccc', ''],
])('another ayah instead of the expected one: %s', (_, change, expected, what) => {
  const text = { ayah: () => 'ا ب ت ث', has: () => false, ensure: () => {} } as unknown as QuranText;
  const ends: number[] = [];
  const ports = {
    wordsOf: () => [],
    playHaptic: () => {},
    reciteWords: () => {},
    endCheck: (ms: number) => ends.push(ms),
  };
  const check = new TasmiCheck(range, ports);
  const state = { ...INITIAL_LISTENER_STATE, surah: 2, totalWords: 9, wordIndex: 4 };
  const before = change.ayah > 2 ? recited(3, 4, 5, 6, 7) : [];
  for (const { ayah } of before) check.follow({ ...state, ayah, recited: before });
  check.follow({ ...state, recited: before, ...change });
  check.follow({ ...state, recited: before, ...change, quietFor: 4 });
  expect([marks(check.session), ends]).toEqual([expected, [1500]]);
  const told = reportView(check.session.report(9), text, 9, createI18n()).ayahs.map((ayah) => ayah.what);
  expect(told.filter(Boolean)).toEqual(what ? [what] : []);
});

test("help after an ayah's last word belongs to the next ayah", () => {
  const said: unknown[] = [];
  const words = ['ا', 'ب', 'ت', 'ث'];
  const check = new TasmiCheck(range, {
    wordsOf: () => words,
    playHaptic: () => {},
    reciteWords: (...each) => said.push(each),
    endCheck: () => {},
  });
  const state = { ...INITIAL_LISTENER_STATE, surah: 2, ayah: 3, ayahWords: words, wordIndex: 3 };
  check.follow({ ...state, recited: recited(3), prompt: at(3, 'hint', { word: 3 }) });
  expect(marks(check.session)).toBe('cuuuuu');
  check.follow({ ...state, ayah: 4, recited: recited(3, 4) });
  expect(marks(check.session)).toBe('cpuuuu');
  check.follow({ ...state, ayah: 8, prompt: at(8, 'hint', { word: 3 }) }); // nothing comes after it
  check.peek(5, { ...state, ayah: 5 });
  expect(said).toEqual([[4, 0, 1]]);
  expect(check.session.report(0).ayahs[3].events).toMatchObject([{ kind: 'peek', ayah: 6, word: -1 }]);
});

test('a TV shows where the reciter is, and how the previous ayah went', () => {
  const text = { ayah: (_: string, __: number, ayah: number) => `ا ب ت ث ${ayah}` } as unknown as QuranText;
  const session = new TasmiSession(range);
  const state = {
    ...INITIAL_LISTENER_STATE,
    surah: 2,
    ayah: 5,
    ayahWords: ['ا', 'ب', 'ت', 'ث', 'ج'],
    wordIndex: 2,
  };
  const told = (more: Partial<ListenerState> = {}) =>
    liveHifzEar({ ...state, ...more }, session.report(0), text);
  expect(told({ surah: 3 })).toMatchObject({ ayah: 3, last: null, heard: 0, total: 5 });
  session.heard([3, 4, 5]);
  expect(told()).toMatchObject({ ayah: 5, last: { ayah: 4, mark: 'clean', words: '' }, heard: 3, clean: 3 });
  session.prompt(at(4, 'hint', { word: 3 }));
  session.prompt(at(4, 'skip', { word: 1 }));
  expect(told().last).toEqual({ ayah: 4, mark: 'corrected', words: 'ب ت ث' });
  expect(finalHifzEar(session.report(7))).toMatchObject({
    ayah: 8,
    last: null,
    corrected: 1,
    seconds: 7,
    ended: true,
  });
});

test('ayahs that were recited while the place was searched count', () => {
  const matched = [1, 3, 4, 5].map((ayah) => ({ surah: 2, ayah, confidence: 1 }));
  expect(heardWhileFinding(matched, { surah: 2, ayah: 6 })).toBe(3);
  expect(heardWhileFinding(matched, { surah: 3, ayah: 6 })).toBe(6);
});

test('two verses share their longest run of words, whatever signs are between', () => {
  const words = (text: string) => text.split(' ');
  expect(sharedRun(words('ا ب ت ث ج'), words('خ بَ تُ ثِ د'))).toEqual({ home: [1, 3], away: [1, 3] });
  expect(sharedRun(words('ا ب ت'), words('ا ب ث'))).toBeNull();
});

const STOP = { kind: 'ayah' as const, index: 1, from: 4, to: 4, target: 1 };
const ALIKE = {
  lastSounds: ['ءِننننَ', 'لءَبڇرَاارَ', 'لَفِۦۦ', 'نَعِۦۦۦۦم'],
  besideSounds: ['وَءِننننَلفُججَاارَلَفِۦۦجَحِۦۦۦۦم'],
};
const TWICE = ['وَلَاااا', 'ءَںںںتُم', 'عَاابِدُۥۥنَ', 'مَاااا', 'ءَعبُدڇ'];

test.each<[string, Partial<ListenerState>, string | null]>([
  ['its last word, and still a voice', { elapsedSeconds: 1 }, null],
  ['its last word, then quiet', {}, 'clean'],
  ['some sounds misheard', { transcript: 'كُلهُوَلَااهُءَحَ' }, 'clean'],
  ['another ayah', { transcript: 'ءَللَااهُصصَمَدلَميَلِدوَلَم', elapsedSeconds: 9 }, 'slip'],
  ['the next ayah, nearly the same', { ...ALIKE, transcript: ALIKE.besideSounds[0] }, 'slip'],
  ['an ayah like the next one', { ...ALIKE, transcript: ALIKE.lastSounds.join('') }, 'clean'],
  ['a word left out', { transcript: sounds.toSpliced(2, 1).join('') }, 'slip'],
  ['help on the way', { prompt: at(4, 'hint') }, 'stall'],
  ['a slip on the way', { prompt: at(4, 'flag') }, 'slip'],
  ['only what is said before reciting', { transcript: ISTIADHA, elapsedSeconds: 9 }, null],
  ['only that, which sounds like it', { transcript: BASMALA, lastSounds: ['ءَررَحمَاانِ', 'ررَحِۦۦۦۦم'] }, null],
  ['what is said before it and after it', { transcript: `${BASMALA}${all}صَدَقَللَااهُلعَظِۦۦۦۦم` }, 'clean'],
  ['only half of it', { transcript: 'قُلهُوَ', wordIndex: 1, elapsedSeconds: 9 }, null],
  ['only half of it, too little to be found', { transcript: 'قُلهُوَ', surah: 0, elapsedSeconds: 9 }, 'slip'],
  ['another ayah, shorter than it', { transcript: 'صصَمَدڇ', elapsedSeconds: 3 }, 'slip'],
  [
    'only half, which sounds like its end',
    { lastSounds: TWICE, transcript: TWICE.slice(0, 3).join('') },
    null,
  ],
  ['no end for minutes', { transcript: '', elapsedSeconds: 116 }, 'stall'],
  ['a listener that fails', { phase: 'error' }, 'stall'],
])('a repetition with %s', (_, change, verdict) => {
  const repetition = new Repetition(STOP, () => []);
  const place = { surah: 2, ayah: 4, wordIndex: 3, totalWords: 4 };
  const heard = { ...place, phase: 'listening' as const, transcript: all, lastSounds: sounds, ...change };
  const first = repetition.follow({ ...INITIAL_LISTENER_STATE, ...heard, elapsedSeconds: 0 });
  expect(first ?? repetition.follow({ ...INITIAL_LISTENER_STATE, elapsedSeconds: 2, ...heard })).toBe(
    verdict,
  );
});

test('with several ayahs, each must be recited, even if two end alike', () => {
  const repetition = new Repetition({ ...STOP, kind: 'join', from: 3 }, () => []);
  const heard = {
    ...INITIAL_LISTENER_STATE,
    surah: 2,
    transcript: all,
    lastSounds: sounds,
    wordIndex: 3,
    totalWords: 4,
  };
  const verdicts = [0, 9].map((elapsedSeconds) => repetition.follow({ ...heard, ayah: 3, elapsedSeconds }));
  expect(verdicts).toEqual([null, null]);
  const end = { ...heard, ayah: 4, elapsedSeconds: 12 };
  // After a breath, the next ayah's place comes before its sounds.
  expect(repetition.follow({ ...end, elapsedSeconds: 9, recited: recited(3) })).toBe(null);
  expect(repetition.follow({ ...end, recited: recited(3, 4) })).toBe('clean');
  const again = new Repetition({ ...STOP, kind: 'join', from: 3 }, () => []);
  again.follow({ ...end, elapsedSeconds: 0 });
  expect(again.follow({ ...end, recited: recited(4) })).toBe('slip');
});
