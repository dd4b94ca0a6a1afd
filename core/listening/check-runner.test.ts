import { expect, test } from 'vitest';
import type { TasmiReport } from '@/core/hifz/report';
import { fakeAudio } from '@/core/player/fake-audio';
import type { QuranText } from '@/core/quran/text';
import { CheckRunner } from './check-runner';
import type { StartResult } from './listener-runner';
import { INITIAL_LISTENER_STATE, type ListenerState } from './listener-state';

const text = { ayah: () => 'ا ب ت ث' } as unknown as QuranText;
const ikhlas = { surah: 112, from: 1, to: 4 };

/** A screen with its listener, on a phone with room for a number of reports. A recording takes the room of one. */
function open({ room = 9, records = false } = {}) {
  const phone = { room };
  const { timers, advance, now } = fakeAudio(() => 0);
  const reports: TasmiReport[] = [];
  const done: string[] = [];
  let heard: ListenerState = INITIAL_LISTENER_STATE;
  let recording = false;
  let began: (result: StartResult) => void = () => {};
  const followers = new Set<() => void>();
  const hear = (change: Partial<ListenerState>) => {
    heard = { ...heard, ...change };
    for (const follow of followers) follow();
  };
  const runner = new CheckRunner(ikhlas, {
    listener: {
      read: () => heard,
      subscribe: (follow) => {
        followers.add(follow);
        return () => followers.delete(follow);
      },
      start: () =>
        new Promise((resolve) => {
          began = (result) => {
            if (result === 'listening') hear({ ...INITIAL_LISTENER_STATE, phase: 'listening' });
            resolve(result);
          };
        }),
      setPassage: ({ surah, ayah, ayahEnd }) => done.push(`expects ${surah}:${ayah}-${ayahEnd}`),
      stop: async () => {
        if (heard.phase === 'listening') hear({ phase: 'stopping' });
        await Promise.resolve();
        hear({ phase: 'stopped', recited: heard.matched });
      },
    },
    recording: {
      offer: async (_, start) => {
        const result = await start(null);
        recording = records && result === 'listening';
        return result;
      },
      mark: () => {},
      finish: async () => {
        if (recording) done.push('recording saved');
        recording = false;
      },
      giveUp: () => {
        if (!recording) return false;
        done.push('recording deleted');
        recording = false;
        return true;
      },
    },
    recite: { sayWords: () => true, stop: () => {} },
    playHaptic: () => {},
    text,
    saveReport: () => {
      const saved = reports.length + (recording ? 1 : 0) < phone.room;
      done.push(saved ? 'report saved' : 'no room');
      return saved;
    },
    onReport: (report) => reports.push(report),
    timers,
    now,
  });
  const leave = runner.attach();
  const settled = () => new Promise((resolve) => setTimeout(resolve));
  const begin = async (start = runner.startCheck, result: StartResult = 'listening') => {
    const started = start();
    await settled();
    began(result);
    await started;
  };
  /** Up to the first words of an ayah. The one before it is known for certain only after the stop. */
  const recite = (ayah: number, more: Partial<ListenerState> = {}) => {
    const before = Array.from({ length: ayah - 1 }, (_, at) => ({ surah: 112, ayah: at + 1, confidence: 1 }));
    hear({ surah: 112, ayah, totalWords: 4, matched: before, recited: before.slice(0, -1), ...more });
  };
  /** Another screen takes the microphone. */
  const cover = () => hear({ phase: 'stopped' });
  return { phone, runner, leave, begin, recite, hear, cover, advance, settled, reports, done };
}

const marks = ({ ayahs }: TasmiReport) => ayahs.map(({ mark }) => mark[0]).join('');

type Screen = ReturnType<typeof open>;

test.each<[string, (screen: Screen) => void]>([
  ['is stopped twice', ({ runner }) => [1, 2].forEach(() => void runner.finish())],
  [
    'is over',
    ({ recite, advance }) => {
      recite(4, { wordIndex: 3, quietFor: 3 });
      advance(1500);
    },
  ],
  [
    'is stopped when it is nearly over',
    ({ recite, runner }) => {
      recite(4, { wordIndex: 3, quietFor: 3 });
      void runner.finish();
    },
  ],
  [
    'loses the microphone',
    ({ hear, advance }) => {
      hear({ phase: 'error', error: 'gone' });
      advance(0);
    },
  ],
  [
    'is covered by another screen',
    ({ cover, runner }) => {
      cover();
      runner.onReturn();
      runner.onReturn();
    },
  ],
])('a check that %s ends in one report', async (_, end) => {
  const screen = open();
  const { runner, begin, recite, reports, done, settled, advance } = screen;
  await begin();
  recite(4);
  runner.markMiss();
  end(screen);
  await settled();
  expect(reports.map(marks)).toEqual([expect.stringMatching(/^ccc/)]);
  expect(runner.read()).toMatchObject({
    phase: 'report',
    report: reports[0],
    isReportSaved: true,
    misses: [0],
  });

  runner.again();
  await begin();
  advance(9000);
  await settled();
  expect(runner.read()).toMatchObject({ phase: 'listening', report: null, misses: [] });
  expect(done).toEqual(['report saved']);
});

test('on a full phone the report takes the room of the recording', async () => {
  const { runner, begin, done } = open({ room: 1, records: true });
  await begin();
  await runner.finish();
  expect(done).toEqual(['no room', 'recording deleted', 'report saved']);
  expect(runner.read()).toMatchObject({ phase: 'report', isReportSaved: true });
});

test('a report without any room is shown all the same, and can be saved later', async () => {
  const { phone, runner, begin, reports, done } = open({ room: 0 });
  await begin();
  await runner.finish();
  const [report] = reports;
  expect(runner.read()).toMatchObject({ phase: 'report', report, isReportSaved: false });
  phone.room = 9;
  runner.saveReport(report);
  expect(runner.read()).toMatchObject({ report, isReportSaved: true });
  expect([done, reports.length]).toEqual([['no room', 'report saved'], 1]);
});

test('a check counts the time until another screen takes the microphone, pauses included', async () => {
  const { runner, begin, recite, hear, cover, advance, settled, reports } = open();
  advance(5000);
  await begin();
  advance(20_000);
  recite(3);
  hear({ phase: 'paused' });
  runner.onReturn();
  advance(10_000);
  cover();
  advance(60_000);
  await settled();
  expect(reports).toEqual([]);
  runner.onReturn();
  await settled();
  expect(reports).toMatchObject([{ seconds: 30, clean: 2 }]);
});

test('ayahs that were recited while the place was searched count, and so does their time', async () => {
  const { runner, begin, recite, advance, reports, done } = open();
  await begin(runner.startFinding);
  advance(8000);
  recite(3);
  expect(runner.reportSoFar()).toBeNull();
  runner.confirmFound();
  expect(done).toEqual(['expects 112:3-4']);
  expect(runner.read()).toMatchObject({ phase: 'listening', range: ikhlas, placeFound: true });
  expect(runner.reportSoFar()).toMatchObject({ reached: 3 });
  advance(2000);
  recite(4);
  await runner.finish();
  expect(reports.map(marks)).toEqual(['cccu']);
  expect(reports[0].seconds).toBe(10);
});

test.each<[string, (screen: Screen) => void]>([
  ['is stopped', ({ runner }) => void runner.finish()],
  ['fails', ({ hear }) => hear({ phase: 'error', error: 'feed' })],
  [
    'is confirmed too late',
    ({ recite, runner }) => {
      recite(3);
      void runner.finish();
      runner.confirmFound();
    },
  ],
])('a search that %s ends without a report, and can begin again', async (_, end) => {
  const screen = open();
  const { runner, begin, settled, done } = screen;
  await begin(runner.startFinding);
  end(screen);
  await settled();
  expect(runner.read()).toMatchObject({ phase: 'ready', placeFound: false });
  expect(done).toEqual([]);
  await begin(runner.startFinding);
  expect(runner.read().phase).toBe('finding');
});

test('leaving in the middle of a check saves its recording, and leaving at its end the report as well', async () => {
  const middle = open({ records: true });
  await middle.begin();
  middle.recite(4, { wordIndex: 3, quietFor: 3 });
  middle.leave();
  middle.advance(9000);
  await middle.settled();
  expect(middle.done).toEqual(['recording saved']);

  const ending = open({ records: true });
  await ending.begin();
  void ending.runner.finish();
  ending.leave();
  await ending.settled();
  expect(ending.done).toEqual(['report saved', 'recording saved']);
});

test.each<StartResult>(['left', 'denied', 'failed'])(
  'a start that ends as "%s" begins no check',
  async (result) => {
    const { runner, begin, recite, settled, done } = open({ records: true });
    const started = begin(runner.startCheck, result);
    await runner.finish(); // while it is starting
    await started;
    recite(4);
    runner.onReturn();
    await runner.finish();
    await settled();
    expect(runner.read().phase).toBe('ready');
    expect(done).toEqual([]);
    await begin();
    expect(runner.read().phase).toBe('listening');
  },
);

test('looking at the text counts as help, but not during a pause', async () => {
  const { runner, begin, recite, hear, reports } = open();
  await begin();
  recite(2);
  runner.peek(true);
  expect(runner.read().peeking).toBe(true);
  runner.peek(false);
  recite(3, { phase: 'paused' });
  runner.peek(true);
  expect(runner.read().peeking).toBe(false);
  hear({ phase: 'listening' });
  await runner.finish();
  expect(reports.map(marks)).toEqual(['cpuu']);
});
