import { expect, test } from 'vitest';
import type { SeasonState } from '@/core/companion/season';
import { comingEvents, quranRows, quranShows, tvsTileShows, watchTvs } from './deck';

test('a reading plan for today stands in the place of a suggestion', () => {
  const suggested = { resume: false, hifzDue: false, planLive: false, nowLive: true };
  expect(quranRows(suggested)).toEqual({ cont: false, hifz: false, plan: false, now: true });
  expect(quranRows({ ...suggested, planLive: true })).toMatchObject({ plan: true, now: false });
  expect(quranShows(quranRows({ ...suggested, nowLive: false }))).toBe(false);
});

test('TVs are watched only from the raised deck', () => {
  const looking = { focused: true, raised: true, paired: 1 };
  expect(watchTvs(looking)).toBe(true);
  expect([0, 1].map(tvsTileShows)).toEqual([false, true]);
  for (const not of [{ focused: false }, { raised: false }, { paired: 0 }])
    expect(watchTvs({ ...looking, ...not })).toBe(false);
});

const fasting = (reason: 'ashura' | 'monday'): SeasonState => ({
  which: 'season',
  season: 'fasting',
  hold: false,
  fast: { day: new Date(2026, 5, 25), reason },
});

test.each<[SeasonState, string]>([
  [{ which: null, hold: false }, 'ramadan ashura eidFitr'],
  [{ which: 'ramadan', hold: true }, 'ashura eidFitr'],
  [{ which: 'season', season: 'eidFitr', hold: false }, 'ramadan ashura'],
  [fasting('ashura'), 'ramadan eidFitr'],
  [fasting('monday'), 'ramadan ashura eidFitr'],
])('what the season %j tells of is no coming event', (season, ids) => {
  const events = ['jumuah', 'ramadan', 'ashura', 'ramadan', 'eidFitr'].map((id) => ({ id }));
  expect(
    comingEvents(events, season)
      .map(({ id }) => id)
      .join(' '),
  ).toBe(ids);
});
