import { expect, test } from 'vitest';
import { QURAN_PACKS } from '@/core/content/built-in-voices';
import type { PackProgress } from '@/core/content/pack-downloads';
import { createI18n } from '@/core/text/i18n';
import {
  type DockInput,
  type DockPlace,
  dockView,
  followsPlayer,
  isElsewhere,
  nextDockSpeed,
  playPress,
  steppedCursor,
  steppedSurah,
} from './dock-view';
import { repeatStart } from './repeat';
import { IDLE_PLAYER_STATE, type PlayerState } from './state';

const PLACE: DockPlace = { surah: 2, cursor: 5 };
const player = (state: Partial<PlayerState>): PlayerState => ({
  ...IDLE_PLAYER_STATE,
  surah: 2,
  ayah: 5,
  ...state,
});

const view = (
  state: Partial<PlayerState>,
  more: Partial<DockInput['recited']> = {},
  input: Partial<DockInput> = {},
) =>
  dockView(
    {
      recited: {
        player: player(state),
        waiting: null,
        nextWait: null,
        repeat: { what: 'off', count: 0, range: null, gapMs: 0 },
        voice: 'recitation',
        pack: 'rovask',
        ...more,
      },
      place: PLACE,
      pack: QURAN_PACKS[0],
      progress: null,
      streaming: false,
      rate: 1,
      now: 0,
      isNarrow: false,
      ...input,
    },
    createI18n(),
  );

test.each<[string, Partial<PlayerState>, ReturnType<typeof playPress>, boolean]>([
  ['silent', { status: 'idle' }, 'play', false],
  ['playing elsewhere', { status: 'playing', surah: 36 }, 'toggle', true],
  ['in a silence', { status: 'playing', gap: true }, 'skipGap', true],
  ['loading', { status: 'loading' }, null, true],
  ['paused here', { status: 'paused' }, 'toggle', true],
  ['paused at another ayah', { status: 'paused', ayah: 6 }, 'play', false],
  ['paused out of sight', { status: 'paused', surah: 36 }, 'play', false],
  ['ended', { status: 'ended' }, 'play', false],
])('%s, the play button knows what is meant', (_, state, press, follows) => {
  expect(playPress(player(state), PLACE)).toBe(press);
  expect(followsPlayer(player(state), PLACE)).toBe(follows);
});

test('after a pause the dock follows the reader again', () => {
  const paused = { status: 'paused', surah: 36, ayah: 3 } as const;
  const place = { surah: 36, cursor: 33 };
  expect(view(paused, {}, { place }).title).toBe('Yaseen · ayah 33 of 83');
  expect(steppedCursor(player(paused), place, 1)).toBe(34);
  expect(isElsewhere(player(paused), place)).toBe(true);
  expect(view(paused, {}, { place, isNarrow: true }).title).toBe('Yaseen · ayah 33');
});

test('steps move the reader only within its surah, and surahs end at the first and last', () => {
  expect(steppedCursor(player({ status: 'playing', ayah: 286 }), PLACE, 1)).toBeNull();
  expect(steppedCursor(player({ status: 'playing', surah: 3 }), PLACE, 1)).toBeNull();
  expect(steppedCursor(player({ status: 'idle', surah: 3 }), PLACE, -1)).toBe(4);
  const left = player({ status: 'paused', surah: 3, ayah: 80 });
  expect([steppedCursor(left, PLACE, 1), isElsewhere(left, PLACE)]).toEqual([6, true]);
  expect(steppedSurah(player({ status: 'playing', surah: 114 }), PLACE, 1)).toMatchObject({
    from: 114,
    surah: null,
  });
  expect(steppedSurah(player({ status: 'paused', surah: 114 }), PLACE, 1)).toMatchObject({
    surah: 3,
    plays: false,
  });
  expect([0.75, 1, 1.1, 1.5].map(nextDockSpeed)).toEqual([0.9, 1.25, 1, 0.75]);
});

test('the dock’s line shows first why nothing plays, and offers to try again', () => {
  const next = { from: 2, surah: 3, ayah: 1, why: 'offline', since: 0 } as const;
  expect(view({ status: 'ended' }, { nextWait: next }).line).toMatchObject({ retry: true, long: true });
  expect(view({ status: 'playing' }, { nextWait: next }).line.text).toBe('Idris Rovask');
  const waiting = { surah: 18, ayah: 1, why: 'full' } as const;
  expect(view({ status: 'idle' }, { waiting }).line.text).toContain('no room');
  expect(view({ status: 'playing' }, { waiting }).line).toMatchObject({
    retry: true,
    text: expect.stringContaining('no room'),
  });
  expect(view({ status: 'playing' }, {}, { streaming: true }).line.text).toBe('Playing as it downloads · 0%');
  expect(view({ status: 'paused', sajdah: true }).line.text).toBe('Sajdah · press Play to go on');
  expect(view({ status: 'error' }).line.text).toBe('The recitation could not be played.');
  const coming = view({ status: 'idle' }, { waiting: { ...waiting, why: 'coming' } });
  expect(coming).toMatchObject({ isLoading: true, line: { text: 'Loading the recitation…', retry: false } });
  expect(view({ status: 'error' }, { waiting: { ...waiting, why: 'coming' } }).line.silence).toBe(false);
  const progress = { status: 'running' } as PackProgress;
  expect(view({ status: 'idle' }, {}, { progress }).line.text).toBe('Idris Rovask'); // the user hasn't asked to hear it
  const asked = view({ status: 'idle' }, { waiting: { ...waiting, why: 'coming' } }, { progress });
  expect(asked.line.text).toBe('Downloading Al-Kahf · it plays when it is here');
});

test('a repeat starts at the reader’s ayah, or resumes the paused player', () => {
  const page = { what: 'page', count: 3, range: null, gapMs: 0 } as const;
  const at = (surah: number) => repeatStart(page, player({ status: 'paused', surah }), 2, 5);
  expect([at(2), at(112)]).toEqual(['resume', { surah: 2, ayah: 5 }]);
});

test('repeats and sleep are counted down', () => {
  const repeat = { what: 'ayah', count: 3, range: null, gapMs: 0 } as const;
  expect(view({ status: 'playing', reps: 1 }, { repeat }).repeat).toMatchObject({ on: true, badge: '2' });
  expect(view({}, { repeat: { ...repeat, count: 0 } }).repeat.badge).toBe('∞');
  const sleep = { kind: 'time', minutes: 15, endsAt: 61_000 } as const;
  expect(view({ sleep }).sleep).toBe('2m');
  expect(view({ sleep }, {}, { now: 60_000 }).sleep).toBe('1m');
});
