import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { lessonCourse } from './course';
import { Practice, type PracticePorts } from './practice';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** A lesson of two ayahs, the second of two breaths, and all that happened in it. */
function practise(repeats = 2, at = 0, recitesAfterListening = false) {
  const wordsOf = (ayah: number) => Array.from({ length: ayah === 2 ? 14 : 5 }, () => 'word');
  const course = lessonCourse({ surah: 114, from: 1, to: 2 }, wordsOf, { repeats, breathGroups: true });
  const events: string[] = [];
  const ports: PracticePorts = {
    play: ({ kind, from, to }) => events.push(`play ${kind} ${from}-${to}`),
    stopAudio: () => {},
    timers: { set: (run, ms) => Number(setTimeout(run, ms)), clear: (timer) => clearTimeout(timer) },
    vibrate: (verdict) => events.push(verdict),
    onChange: () => {},
    onDone: (learned) => events.push(`done ${learned}`),
  };
  const practice = new Practice(course, at, ports, recitesAfterListening);
  practice.open();
  const drain = () => events.splice(0);
  const wait = (ms: number) => vi.advanceTimersByTime(ms);
  const place = () => `${course[practice.state.at].kind} ${practice.state.mode} ${practice.state.clean}`;
  return { practice, drain, wait, place };
}

test('a lesson that the user marks alone, from the first ayah to the whole', () => {
  const { practice, drain, wait, place } = practise();
  const places: string[] = [];
  const say = () => {
    if (practice.state.mode === 'listen') practice.recite();
    practice.markClean();
    places.push(place());
    practice.markClean(); // a second tap, in the moment before it goes on, doesn't count twice
    wait(450);
  };
  practice.markClean();
  expect(place()).toBe('ayah listen 0'); // nothing was said yet
  practice.recite();
  practice.markClean();
  expect(place()).toBe('ayah recite 1');
  for (let stops = 0; stops < 3; stops += 1) say();
  expect(places).toEqual(['ayah recite 2', 'breath recite 1', 'breath recite 1']);
  practice.recite();
  practice.markClean();
  say();
  expect(place()).toBe('join recite 0');
  say();
  expect(place()).toBe('whole recite 0');
  practice.markClean();
  say();
  expect(drain().filter((event) => event !== 'clean')).toEqual([
    'play ayah 1-1',
    'play breath 2-2',
    'play breath 2-2',
    'play ayah 2-2',
    'done 1,2',
  ]);
});

test('with listening, clean counts, a slip plays the audio again, and a stall repeats the recitation', () => {
  const { practice, drain, wait, place } = practise();
  practice.onVerdict('clean');
  expect(place()).toBe('ayah listen 0'); // nobody recites
  practice.recite();
  const { take } = practice.state;
  practice.onVerdict('stall');
  expect(practice.state).toMatchObject({ flash: 'stall', take: 0 });
  wait(1300);
  expect(practice.state).toMatchObject({ flash: null, take: take + 1, clean: 0 });
  practice.onVerdict('clean');
  practice.onVerdict('slip');
  wait(1300);
  expect(place()).toBe('ayah listen 1'); // what was clean stays counted
  expect(drain()).toEqual(['play ayah 1-1', 'stall', 'clean', 'slip', 'play ayah 1-1']);
});

test('joined ayahs go on by themselves after the audio, and the user can go back to any ayah', () => {
  const { practice, drain, wait, place } = practise(1, 4);
  expect(place()).toBe('join recite 0');
  practice.onVerdict('slip');
  wait(1300);
  expect(practice.state.take).toBe(0);
  practice.onAudioEnded();
  expect(practice.state.take).toBeGreaterThan(0);
  practice.toAyah(1);
  expect(place()).toBe('breath listen 0');
  expect(drain()).toEqual(['slip', 'play join 1-2', 'play breath 2-2']);
  practice.close();
});

test('a drill goes on by itself once the audio has ended, and after a skipped ayah', () => {
  const { practice, drain, wait, place } = practise(1, 0, true);
  practice.onAudioEnded(); // he couldn't be heard
  expect(place()).toBe('ayah listen 0');
  practice.onAudioEnded(true);
  expect([place(), practice.state.take]).toEqual(['ayah recite 0', 1]);
  practice.onVerdict('clean');
  wait(450);
  practice.skip();
  expect(drain()).toEqual(['play ayah 1-1', 'clean', 'play breath 2-2', 'done 1']);
});
