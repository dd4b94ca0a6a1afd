import { expect, test } from 'vitest';
import { SURAHS } from '@/core/quran/surahs';
import { PAGE_STARTS, type Portion, SAJDAHS } from '@/core/quran/units';
import { fakeAudio, fakeTimings, filesOf } from './fake-audio';
import { QuranPlayer } from './player';
import { SleepTimer } from './sleep';
import type { PlayerOptions, PlayerState, Queue } from './state';

const OPENING_MS = 400;
/** Every surah has its real number of ayahs, a second each. */
const COUNTS = Object.fromEntries(SURAHS.map(({ number, ayahs }) => [number, ayahs]));
const ALL = SURAHS.map(({ number }) => number);

type Setting = {
  has?: readonly number[];
  options?: Partial<PlayerOptions>;
  openings?: boolean;
  leadMs?: number;
  translated?: readonly number[];
  words?: boolean;
};

function start({
  has = ALL,
  options,
  openings = false,
  leadMs = 0,
  translated,
  words = false,
}: Setting = {}) {
  const stage = fakeAudio((address) => {
    if (/^\d+$/.test(address)) return COUNTS[Number(address)] * 1000;
    if (address.startsWith('ur/')) return COUNTS[Number(address.slice(3))] * 300;
    return address === 'broken' ? undefined : OPENING_MS;
  });
  const states: PlayerState[] = [];
  const voice = stage.media('');
  const sleep = new SleepTimer(stage.timers, () => player.fallAsleep());
  const player: QuranPlayer = new QuranPlayer(
    { voice, translation: stage.media('ur '), timers: stage.timers, sleep },
    {
      meta: { kind: 'recitation', leadMs },
      timings: fakeTimings('x', COUNTS),
      files: filesOf(has, openings),
    },
    (state) => states.push(state),
  );
  player.configure(options ?? {});
  player.followWords(words);
  states.length = 0;
  if (translated)
    player.setTranslation({
      timings: fakeTimings('ur', COUNTS, 300),
      files: filesOf(translated, false, 'ur/'),
    });
  /** Returns what `of` says of each state since the last call, without repeats. */
  const trace = (of: (state: PlayerState) => string) => {
    const said = states.splice(0).map(of);
    return said.filter((each, at) => each !== said[at - 1]);
  };
  const place = ({ surah, ayah, status, gap }: PlayerState) =>
    `${surah}:${ayah}${gap ? ' …' : status === 'playing' || status === 'loading' ? '' : ` ${status}`}`;
  return { ...stage, voice, player, states, trace, places: () => trace(place) };
}

const list = (items: Portion[], index = 0): Queue => ({ items, index, label: 'Mine', id: 'u1' });

test.each([
  [2, 1, 'fresh', ['istiadhah', 'basmala', '2']],
  [2, 5, 'fresh', ['istiadhah', '2']],
  [1, 1, 'fresh', ['istiadhah', '1']],
  [9, 1, 'fresh', ['istiadhah', '9']],
  [3, 1, 'next', ['basmala', '3']],
  [9, 1, 'next', ['9']],
] as const)('%i:%i, %s, opens with %j', (surah, ayah, mode, sounds) => {
  const { player, advance, heard } = start({ openings: true });
  player.open(surah, ayah, mode);
  advance(2 * OPENING_MS + 10);
  expect(heard.map((sound) => sound.split('@')[0])).toEqual(sounds);
  expect(player.state).toMatchObject({ status: 'playing', surah, ayah, prelude: null });
});

test('ayah and word follow the sound to a few milliseconds, at any speed, and the surah after follows', () => {
  for (const rate of [0.75, 1, 1.5]) {
    const { player, advance, places } = start({ options: { rate }, leadMs: 250, words: true });
    player.open(112);
    const seen: string[] = [];
    for (let ms = 0; ms < 3900 / rate; ms += 5) {
      advance(5);
      const { ayah, word } = player.state;
      const at = ((ms + 5) * rate) % 1000;
      const expected = Math.floor(((at + 50 * rate) % 1000) / 250) + 1;
      // The next ayah shows before its first word.
      if (word !== expected && word !== 0) seen.push(`${ayah} ${word} at ${at}`);
    }
    // Each change may come up to 15 ms late, at 4 words an ayah.
    expect(seen.length).toBeLessThan(4 * 4 * 3);
    expect(places()).toEqual(['112:1', '112:2', '112:3', '112:4']);
    advance(200 / rate);
    expect(player.state).toMatchObject({ status: 'playing', surah: 113, ayah: 1 });
  }
});

test('after one ayah a planned stop or a prostration comes first, then the repeat, then the silence', () => {
  const options = { pauseAtSajdah: true, repeat: 'ayah', repeatCount: 2, pauseAfterMs: 500 } as const;
  const { player, advance, places } = start({ options });
  player.open(32, 15, 'fresh', 15);
  advance(1000);
  expect(player.state).toMatchObject({ status: 'paused', ayah: 15, sajdah: true });
  player.resume();
  expect(player.state).toMatchObject({ status: 'playing', sajdah: false });
  advance(3000); // without the prostration it is repeated, and then comes the silence
  expect(places()).toEqual([
    '32:15',
    '32:15 paused',
    '32:15',
    '32:16',
    '32:16 …',
    '32:16',
    '32:16 …',
    '32:17',
  ]);
});

test('all prostrations pause, and nothing else does', () => {
  const { player, advance } = start({ options: { pauseAtSajdah: true, continueNext: false } });
  const paused: string[] = [];
  for (const { number, ayahs } of SURAHS) {
    player.open(number);
    for (let second = 0; second <= ayahs + 1; second += 1) {
      advance(1000);
      if (player.state.status !== 'paused') continue;
      paused.push(`${number}:${player.state.ayah}`);
      player.resume();
    }
  }
  expect(paused).toEqual(SAJDAHS.map(([surah, ayah]) => `${surah}:${ayah}`));
});

test.each<[string, Partial<PlayerOptions>, string[]]>([
  ['an ayah', { repeat: 'ayah' }, ['1', '1 …', '1', '2', '3', '4']],
  [
    'a range',
    { repeat: 'range', range: { surah: 112, from: 2, to: 3 } },
    ['1', '2', '3', '3 …', '2', '3', '4'],
  ],
  ['the surah', { repeat: 'surah' }, ['1', '2', '3', '4', '4 …', '1', '2', '3', '4']],
])('%s repeats, and then the recitation carries on', (_, options, expected) => {
  const { player, advance, trace } = start({
    options: { ...options, repeatCount: 2, passageGapMs: -1, continueNext: false },
  });
  player.open(112);
  advance(15_000);
  expect(trace(({ ayah, gap }) => `${ayah}${gap ? ' …' : ''}`)).toEqual(expected);
  expect(player.options.repeat).toBe('off');
  expect(player.state).toMatchObject({ status: 'ended', notice: { kind: 'repeat-finished' } });
});

test('a page repeats from its first ayah to its last in the surah', () => {
  const { player, advance } = start({ options: { repeat: 'page', repeatCount: 0 } });
  const [, start13] = PAGE_STARTS[12];
  const [, start14] = PAGE_STARTS[13];
  player.open(2, start14 - 1);
  advance(1010);
  expect(player.state).toMatchObject({ surah: 2, ayah: start13, reps: 1 });
});

test('a silence after each ayah shows the ayah to recite back, and can be cut short', () => {
  const { player, advance, places } = start({ options: { pauseAfterMs: -1, rate: 2 } });
  player.open(112, 3);
  advance(510);
  expect(player.state).toMatchObject({ ayah: 3, gap: true, status: 'playing' });
  player.skipGap();
  expect(player.state).toMatchObject({ ayah: 4, gap: false });
  advance(510);
  expect(places().at(-1)).toBe('112:4 …');
  player.pause();
  advance(5000);
  player.resume();
  expect(player.state).toMatchObject({ surah: 113, ayah: 1, status: 'playing' });
});

test('the translation is said after each ayah, before a repeat and before the next surah', () => {
  const { player, advance, heard, trace } = start({
    translated: [108],
    options: { repeat: 'ayah', repeatCount: 2 },
  });
  player.open(108, 2);
  advance(2700);
  expect(heard).toEqual(['108@1000', 'ur ur/108@300', '108@1000', 'ur ur/108@300', '108@2000']);
  expect(player.state.ayah).toBe(3); // shown as soon as it is heard
  player.pause();
  player.resume();
  advance(1300);
  expect(trace(({ surah, ayah, voice }) => `${surah}:${ayah} ${voice}`).slice(-3)).toEqual([
    '108:3 translation',
    '108:3 recitation',
    '109:1 recitation',
  ]);
  advance(1500);
  expect(player.state).toMatchObject({ surah: 109, voice: 'recitation' }); // has no translation
});

test('the translation of ayahs that the lock screen skips isn’t played', () => {
  const { player, advance, voice, heard } = start({ translated: [2] });
  player.open(2, 10);
  advance(500);
  voice.seek(20_300);
  heard.length = 0;
  advance(1100);
  expect(heard).toEqual([`ur ur/2@${20 * 300}`, '2@21000']);
  voice.seek(11_300);
  advance(300);
  expect(player.state.ayah).toBe(12);
});

test('a playlist skips missing parts, starts inside a part, and ends', () => {
  const parts = [
    { surah: 2, from: 1, to: 5 },
    { surah: 112, from: 1, to: 4 },
    { surah: 36, from: 2, to: 3 },
  ];
  const { player, advance, places } = start({ has: [112, 36] });
  player.openQueue(list(parts), 3);
  expect(player.state).toMatchObject({
    ayah: 1,
    queue: { id: 'u1', label: 'Mine', index: 1, count: 3 },
    notice: { kind: 'queue-skipped', items: [parts[0]] },
  });
  advance(4010);
  expect(player.state).toMatchObject({ surah: 36, ayah: 2, queue: { index: 2 } });
  player.configure({ repeat: 'range', range: { surah: 67, from: 1, to: 3 } }); // still to be downloaded
  places();
  advance(2100);
  expect(player.state).toMatchObject({ status: 'ended', queue: null, notice: { kind: 'queue-ended' } });

  player.openQueue(list(parts, 1), 3);
  expect(player.state.ayah).toBe(3);
  player.openQueue(list([parts[0]]));
  expect(player.state).toMatchObject({
    status: 'unavailable',
    surah: 2,
    notice: { kind: 'queue-skipped' },
  });
});

test('sleep: after minutes, at the end of a page across surahs, at the end of a surah', () => {
  const { player, advance } = start({ options: { pauseAfterMs: 1000 } });
  player.open(2);
  player.setSleep(15, 5);
  expect(player.state.sleep).toEqual({ kind: 'time', minutes: 15, endsAt: 900_005 });
  advance(900_000);
  expect(player.state).toMatchObject({ status: 'paused', sleep: null, notice: { kind: 'sleep-paused' } });

  player.configure({ pauseAfterMs: 0 });
  player.open(112);
  player.setSleep('page'); // the last page: 112 to 114
  advance(15_100);
  expect(player.state).toMatchObject({ status: 'paused', surah: 114, ayah: 6 });

  player.setSleep('page'); // chosen there, and then another page is heard
  player.open(2, 5);
  advance(1100);
  expect(player.state).toMatchObject({ status: 'paused', surah: 2, ayah: 5, sleep: null });

  player.open(112, 4);
  player.setSleep('surah');
  advance(1100);
  expect(player.state).toMatchObject({ status: 'idle', surah: 112, notice: { kind: 'sleep-stopped' } });
});

test('jumps land where they were sent, also in an opening and in a silence', () => {
  const { player, advance, heard } = start({ openings: true, options: { pauseAfterMs: 5000 } });
  player.open(2, 1, 'fresh', 3);
  player.seekAyah(255);
  expect(player.state).toMatchObject({ ayah: 255, prelude: null, status: 'playing' });
  expect(player.currentRequest.stopAfter).toBe(0);
  advance(1500);
  expect(player.state.gap).toBe(true);
  player.seekFraction(0.5);
  expect(player.state).toMatchObject({ ayah: 144, gap: false, positionMs: 143_000 });
  player.pause();
  player.seekMs(-5);
  expect(player.state).toMatchObject({ ayah: 1, positionMs: 0, status: 'paused' });
  heard.length = 0;
  player.toggle();
  expect(heard).toEqual(['2@0']);
  player.stop();
  expect(player.state).toMatchObject({ status: 'idle', surah: 2, ayah: 1 });
});

test('a missing surah is reported, whether the user opens it or it comes next', () => {
  const { player, advance } = start({ has: [112], openings: true });
  player.open(2);
  expect(player.state).toMatchObject({ status: 'unavailable', surah: 2, ayah: 0 });
  player.open(112, 4);
  advance(2000);
  expect(player.state).toMatchObject({
    status: 'ended',
    notice: { kind: 'next-missing', items: [{ surah: 113 }] },
  });
});

test('a stream that breaks off silences its translation, too; once its part has ended, that is no failure', () => {
  const { player, advance, voice, sounding } = start({ has: [2], translated: [2] });
  player.open(2, 5);
  advance(1100);
  expect([...sounding]).toEqual(['ur ']);
  voice.fail();
  expect([...sounding]).toEqual([]);
  expect(player.state).toMatchObject({ status: 'error', surah: 2, ayah: 5 });

  const parts = [
    { surah: 2, from: 5, to: 5 },
    { surah: 112, from: 1, to: 4 },
  ];
  player.openQueue(list(parts));
  advance(2000);
  voice.fail();
  expect(player.state).toMatchObject({ status: 'ended', notice: { kind: 'next-missing' } });
});

test('translation, repeat, silence, the end of a part and sleep meet in this order', () => {
  const { player, advance, heard, trace } = start({
    translated: [108],
    options: { repeat: 'ayah', repeatCount: 2, pauseAfterMs: 500 },
  });
  const parts = [
    { surah: 108, from: 1, to: 2 },
    { surah: 112, from: 1, to: 4 },
  ];
  player.openQueue(list(parts));
  player.setSleep('surah');
  advance(10_000);
  const said = trace(({ ayah, gap, voice, status }) => {
    if (status === 'idle') return 'asleep';
    return gap ? 'your turn' : `${ayah}${voice === 'translation' ? ' in Urdu' : ''}`;
  });
  expect(said).toEqual([
    ...['1', '1 in Urdu', '1', 'your turn', '1', '1 in Urdu', '1', 'your turn'],
    ...['2', '2 in Urdu', '2', 'asleep'],
  ]);
  expect(heard.at(-1)).toBe('ur ur/108@300');
});
