import { expect, test } from 'vitest';
import type { StageKind } from '@/core/document/terms';
import { selectMode, selectStage, stageKind, stageKinds } from './selection';

const at = (clock: string) => new Date(`2026-05-04T${clock}Z`);
const dhuhr = { prayer: 'dhuhr', start: at('12:00') } as const;
const night = { start: at('19:00'), end: at('23:59'), halfNight: at('21:30'), lastThird: at('22:20') };

function moment(clock: string) {
  const prayer = {
    state: 'CURRENT_FARD_PRAYER' as const,
    current: { ...dhuhr, displayEnd: at('16:00') },
    previous: dhuhr,
    fajrStillValid: false,
    inLastThird: false,
    night,
  };
  return { now: at(clock), prayer, pendingAdhanAt: null, focusMinutes: 20 };
}

test('the worlds keep their order, the prayer world is always there, the season only with something to show', () => {
  expect(stageKinds(['calendar', 'ayah'], { which: 'ramadan', hold: false })).toEqual([
    'prayer',
    'season',
    'ayah',
    'calendar',
  ]);
  expect(stageKinds(['ayah', 'season'])).toEqual(['prayer', 'ayah']);
  expect(stageKinds([])).toEqual(['prayer']);
  expect(stageKind(-1, ['ayah', 'names'])).toBe('names');
});

test.each<[StageKind, StageKind[], 'jumuah' | null, object]>([
  ['falak', ['falak'], null, { kind: 'falak' }],
  ['falak', ['ayah'], null, { kind: 'prayer', card: 'ambient' }],
  ['season', ['season'], 'jumuah', { kind: 'season', which: 'jumuah' }],
  ['season', ['season'], null, { kind: 'prayer', card: 'ambient' }],
])('%s is chosen, %j are there, the season is %s', (manual, available, which, choice) => {
  const seasonal = { which, hold: false };
  expect(selectStage({ ...moment('13:00'), manual, available, seasonal })).toEqual(choice);
});

test('without a choice a prayer in focus comes first, then the season that holds, then each world in turn', () => {
  const seasonal = { which: 'jumuah', hold: true } as const;
  const available: StageKind[] = ['season', 'ayah'];
  const select = (clock: string, hold = true) =>
    selectStage({ ...moment(clock), available, seasonal: { ...seasonal, hold }, step: 2 });
  expect(select('12:19')).toEqual({ kind: 'prayer', card: 'current' });
  expect(select('12:20')).toEqual({ kind: 'season', which: 'jumuah' });
  expect(select('12:20', false)).toEqual({ kind: 'ayah' });
});

test('a prayer stays in focus while its adhan is still to come, and for a while after it', () => {
  const mode = (clock: string, more: object) =>
    selectMode({ ...moment(clock), adhanPlaying: false, lastAdhanEnd: null, ambient: 'art', ...more });
  const current = { kind: 'prayer', card: 'current' };
  const art = { kind: 'ambient', which: 'art' };
  expect(mode('12:40', { pendingAdhanAt: at('12:45') })).toEqual(current);
  expect(mode('12:40', { pendingAdhanAt: at('12:30') })).toEqual(art);
  expect(mode('12:40', { lastAdhanEnd: { prayer: 'dhuhr', at: at('12:25') } })).toEqual(current);
  expect(mode('12:40', { lastAdhanEnd: { prayer: 'asr', at: at('12:25') } })).toEqual(art);
  expect(mode('12:40', { adhanPlaying: true })).toEqual({ kind: 'adhan' });

  const fajr = { prayer: 'fajr', start: at('04:00') };
  const dawn = { ...moment('05:00').prayer, current: null, previous: fajr, fajrStillValid: true };
  const adhan = { prayer: dawn, lastAdhanEnd: { prayer: 'fajr', at: at('04:50') } };
  expect(mode('05:00', adhan)).toEqual({ kind: 'prayer', card: 'fajr-valid' });
  expect(mode('05:10', adhan)).toEqual(art);

  const late = { ...moment('22:30').prayer, current: null, inLastThird: true };
  expect(mode('22:30', { prayer: late })).toEqual({ kind: 'prayer', card: 'last-third' });
  expect(mode('22:40', { prayer: late })).toEqual(art);
});
