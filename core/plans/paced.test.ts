import { expect, test } from 'vitest';
import { planPageEnd } from '@/core/document/plan';
import { PLAN_GOALS } from '@/core/document/plan-terms';
import type { PacedPlan } from '@/core/document/reading';
import { FARD } from '@/core/prayer/terms';
import { AYAH_COUNT, ayahIndex, PAGE_COUNT, PAGE_STARTS } from '@/core/quran/units';
import {
  type PacedChoice,
  planDays,
  planDefaults,
  planGoalPrayers,
  planPlace,
  planRangeLabel,
  planStanding,
  planSummary,
  planToday,
  planWith,
  ramadanAhead,
} from './paced';

const day = 20_000;
const choice: PacedChoice = { goal: 'month', after: ['isha', 'fajr'], from: 'start', startDay: day };
const plan: PacedPlan = {
  kind: 'paced',
  reading: 'r1',
  remind: true,
  ...planWith(null, choice, day, 0),
};
const onPage = (page: number) => ayahIndex(...PAGE_STARTS[page - 1]);

test('each pace asks for its pages a day, from the first day on', () => {
  const pages = PLAN_GOALS.map((goal) => planSummary(null, { ...choice, goal }, day, 0).pages);
  expect(pages).toEqual([1, 2, 4, 7, 21]);
  expect(plan.after).toEqual(['fajr', 'isha']);
  expect(planToday(plan, day).today).toEqual({ day, from: 0, to: planPageEnd(21), pages: 21 });
});

test('a user who reads each day’s share is never behind and ends by the last day, whatever the pace', () => {
  for (const goal of PLAN_GOALS) {
    const { lastDay } = planSummary(null, { ...choice, goal }, day, 0);
    let reader: PacedPlan = { ...plan, ...planWith(null, { ...choice, goal }, day, 0) };
    let today = day;
    for (; reader.pos < AYAH_COUNT; today += 1) {
      const rolled = planToday(reader, today);
      expect(planToday(rolled, today)).toBe(rolled);
      expect(planStanding(rolled, today).state).not.toBe('behind');
      reader = { ...rolled, pos: (rolled.today?.to ?? 0) + 1 };
    }
    expect(today - 1).toBeLessThanOrEqual(lastDay);
    expect(planToday(reader, today)).toBe(reader);
  }
});

test('the last day asks for all that is left, and a late plan for its first pace', () => {
  const at = (page: number, today: number) => planToday({ ...plan, pos: onPage(page) }, today).today?.pages;
  expect(at(500, day + 29)).toBe(105);
  expect(at(500, day + 30)).toBe(21);
  expect(at(600, day + 40)).toBe(5);
  const late = { ...plan, pos: onPage(499) };
  const sum = planSummary(late, planDefaults(late, day + 40), day + 40, 0);
  expect(sum).toMatchObject({ pages: 21, lastDay: day + 45 });
  const waiting = { ...plan, startDay: day + 1 };
  expect(planToday(waiting, day)).toBe(waiting);
  expect(planDays(waiting, day)).toEqual({ n: 1, of: 30, over: 0, untilStart: 1 });
  expect(planDays(plan, day + 31)).toEqual({ n: 30, of: 30, over: 2, untilStart: 0 });
});

test.each([
  [20, 'ahead', 20],
  [1, 'ahead', 1],
  [0, 'on', 0],
  [-1, 'on', 0],
  [-2, 'behind', 2],
])('%i pages from the even pace is %s', (pages, state, count) => {
  const pos = onPage(Math.ceil(PAGE_COUNT / 3) + pages);
  expect(planStanding({ ...plan, pos }, day + 10)).toEqual({ state, pages: count });
});

test('today’s reading doesn’t count as ahead before its share is done, and then earlier arrears still count', () => {
  const standings = (page: number) => {
    const morning = planToday({ ...plan, pos: onPage(page) }, day + 10);
    const { to = 0 } = morning.today ?? {};
    return [morning.pos, morning.pos + 60, to + 1].map((pos) => planStanding({ ...morning, pos }, day + 10));
  };
  const even = Math.ceil(PAGE_COUNT / 3);
  const onTrack = { state: 'on', pages: 0 };
  expect(standings(even)).toEqual([onTrack, onTrack, { state: 'ahead', pages: 1 }]); // shares are whole pages
  expect(standings(even - 20).map(({ state, pages }) => `${state} ${pages}`)).toEqual([
    'behind 20',
    'behind 20',
    'behind 18',
  ]);
});

test('progress grows from the plan’s own beginning to the end of the Quran', () => {
  const half = { ...plan, startIdx: onPage(303) };
  expect([303, 454].map((page) => planPlace({ ...half, pos: onPage(page) }).progress)).toEqual([0, 0.5]);
  expect(planPlace({ ...half, pos: AYAH_COUNT })).toEqual({
    surah: 114,
    ayah: 6,
    page: 604,
    juz: 30,
    progress: 1,
  });
});

test('a range names a surah once', () => {
  const kahf = (ayah: number) => ayahIndex(18, ayah);
  expect(planRangeLabel(kahf(10), kahf(10))).toBe('Al-Kahf 10');
  expect(planRangeLabel(kahf(10), kahf(16))).toBe('Al-Kahf 10–16');
  expect(planRangeLabel(kahf(107), ayahIndex(19, 5))).toBe('Al-Kahf 107 – Maryam 5');
});

test('other prayers leave the schedule as it is, another pace or start makes a new one', () => {
  const running = planToday({ ...plan, pos: 500, hist: [day] }, day + 1);
  const same = planDefaults(running, day + 1);
  expect(planWith(running, { ...same, after: ['asr'] }, day + 1, 0)).toEqual({ ...running, after: ['asr'] });
  expect(planSummary(running, same, day + 1, 0)).toMatchObject({ startDay: day, lastDay: day + 29 });

  const slower = planWith(running, { ...same, goal: 'year' }, day + 1, 9);
  const begun = { days: 365, startDay: day + 1, startIdx: 500, pos: 500, today: null, hist: [day] };
  expect(slower).toMatchObject(begun);
  expect(planWith(running, { ...same, from: 'here', after: [] }, day + 1, 9)).toMatchObject({
    startIdx: 9,
    pos: 9,
    hist: [],
    after: FARD,
  });
  expect(planDefaults({ ...running, pos: AYAH_COUNT }, day)).toMatchObject({ goal: 'year', from: 'here' });
});

test('a month’s khatmah leaves maghrib and isha to iftar and taraweeh', () => {
  const ramadan = planGoalPrayers('year', 'month', [...FARD]);
  expect(ramadan).toEqual(['fajr', 'dhuhr', 'asr']);
  expect(planGoalPrayers('month', 'year', ramadan)).toEqual(FARD);
  expect(planGoalPrayers('year', 'half', ['asr'])).toEqual(['asr']);
});

test.each([
  ['2025-03-31', '2026-02-18'],
  ['2026-02-17', '2026-02-18'],
  ['2026-02-18', null],
  ['2026-03-19', null],
  ['2026-03-20', '2027-02-08'],
  ['2030-02-04', '2030-12-26'], // the second Ramadan of that year
])('after %s Ramadan begins on %s', (date, start) => {
  const noon = (text: string) => new Date(`${text}T12:00`);
  expect(ramadanAhead(noon(date), 0)).toEqual(start && noon(start));
});
