import { afterEach, expect, test } from 'vitest';
import { FARD } from '@/core/prayer/terms';
import { AYAH_COUNT, ayahAt, ayahIndex, RUKU_STARTS, wordsBetween } from '@/core/quran/units';
import { movePhoneTo } from '@/core/test-setup';
import {
  ownAdvance,
  ownKeep,
  planAdvance,
  planDate,
  planDayOf,
  planPeriod,
  planProgress,
  planSittings,
  planTick,
} from './plan';
import type { OwnPlan, PacedPlan } from './reading';

const baqarah = ayahIndex(2, 1);
const paced: PacedPlan = {
  kind: 'paced',
  reading: 'r1',
  remind: true,
  goal: 'quarter',
  days: 91,
  after: ['fajr', 'dhuhr', 'isha'],
  startDay: 20_000,
  startIdx: baqarah,
  pos: baqarah,
  today: { day: 20_003, from: baqarah, to: baqarah + 59, pages: 7 },
  hist: [20_001, 20_005],
};
const own: OwnPlan = {
  kind: 'own',
  reading: 'r1',
  remind: false,
  when: 'any',
  log: [],
  startDay: 20_000,
  startIdx: 0,
  pos: 100,
};

afterEach(() => movePhoneTo('UTC'));

test.each(['America/New_York', 'Pacific/Kiritimati', 'Asia/Kolkata', 'UTC'])(
  'plan days follow the calendar in %s, across changes of clocks',
  (place) => {
    movePhoneTo(place);
    const first = planDayOf(new Date(2026, 0, 1));
    for (let day = 0; day < 365; day += 1) {
      expect(planDayOf(new Date(2026, 0, 1 + day))).toBe(first + day);
      expect(planDayOf(new Date(2026, 0, 1 + day, 23, 59))).toBe(first + day);
      expect(planDate(first + day)).toEqual(new Date(2026, 0, 1 + day, 12));
    }
  },
);

test('the hours before fajr belong to the night of the day before', () => {
  const at = (hour: number, minute = 0) => new Date(2026, 1, 20, hour, minute);
  const times = {
    fajr: at(5),
    sunrise: at(6, 30),
    dhuhr: at(12),
    asr: at(15),
    maghrib: at(18),
    isha: at(19, 30),
  };
  const day = planDayOf(at(0));
  expect([2, 5, 7, 12, 16, 18, 20].map((hour) => planPeriod(at(hour), times))).toEqual([
    { day: day - 1, at: 'night' },
    { day, at: 'fajr' },
    { day, at: 'morning' },
    { day, at: 'dhuhr' },
    { day, at: 'asr' },
    { day, at: 'maghrib' },
    { day, at: 'night' },
  ]);
  expect(planPeriod(at(2), null)).toEqual({ day, at: 'day' });
});

test('any share is divided without a gap, into no more sittings than ayahs', () => {
  const rukuEnds = new Set(RUKU_STARTS.map(([surah, ayah]) => ayahIndex(surah, ayah) - 1));
  let cuts = 0;
  let atRuku = 0;
  for (let from = 0; from < AYAH_COUNT; from += 97) {
    for (const ayahs of [1, 2, 5, 30, 200]) {
      const to = Math.min(from + ayahs, AYAH_COUNT) - 1;
      const plan = { ...paced, after: [...FARD], today: { day: 20_003, from, to, pages: 1 } };
      const sittings = planSittings(plan);
      expect(sittings).toHaveLength(Math.min(5, to - from + 1));
      expect(sittings.map((sitting) => sitting.prayer)).toEqual(FARD.slice(0, sittings.length));
      expect(sittings.map((sitting) => sitting.from)).toEqual([
        from,
        ...sittings.slice(0, -1).map((sitting) => sitting.to + 1),
      ]);
      expect(sittings.at(-1)?.to).toBe(to);
      expect(sittings.reduce((sum, { words }) => sum + words, 0)).toBe(wordsBetween(from, to));
      cuts += sittings.length - 1;
      atRuku += sittings.slice(0, -1).filter((sitting) => rukuEnds.has(sitting.to)).length;
    }
  }
  expect(atRuku / cuts).toBeGreaterThan(0.3);
});

test('reading on advances a plan, looking something up does not', () => {
  const to = (index: number) => {
    const { surah, ayah } = ayahAt(index);
    return planAdvance(paced, surah, ayah);
  };
  for (const index of [0, baqarah, baqarah + 81]) expect(to(index).plan).toBe(paced);
  expect(planAdvance(paced, 2, 287).plan).toBe(paced);
  expect(to(baqarah + 1)).toEqual({ plan: { ...paced, pos: baqarah + 1 }, event: null });

  const [first] = planSittings(paced);
  expect(to(first.to + 1).event).toEqual({ kind: 'sitting', prayer: 'fajr' });
  const done = to(baqarah + 80);
  expect(done.event).toEqual({ kind: 'day' });
  expect(done.plan.hist).toEqual([20_001, 20_003, 20_005]);
  expect(planAdvance(done.plan, 2, 120).event).toBeNull(); // beyond today's share
});

test('the last ayah of a surah is read when it is reached, and that of the Quran ends the plan', () => {
  expect(planAdvance({ ...paced, pos: 0 }, 1, 7).plan.pos).toBe(baqarah);
  const last = planAdvance({ ...paced, pos: AYAH_COUNT - 6 }, 114, 6);
  expect(last).toMatchObject({ plan: { pos: AYAH_COUNT }, event: { kind: 'khatmah' } });
  expect(planAdvance(last.plan, 114, 6).plan).toBe(last.plan);
});

test('ticking a sitting takes those before it along, unticking those after it', () => {
  const second = planTick(paced, 1);
  expect(planSittings(second.plan).map(({ done }) => done)).toEqual([true, true, false]);
  expect(second.event).toEqual({ kind: 'sitting', prayer: 'dhuhr' });
  const all = planTick(second.plan, 2);
  expect(all.event).toEqual({ kind: 'day' });
  expect(planProgress(second.plan, all.plan)).toEqual({ kind: 'day' });
  expect(planProgress(second.plan, { ...all.plan, days: 30 })).toBeNull();
  expect(planTick(all.plan, 0)).toEqual({ plan: paced, event: null });
  expect(planTick(paced, 3).plan).toBe(paced);
});

test('a sitting read in steps stays one entry while each step follows within half an hour', () => {
  const minutes = (count: number) => count * 60_000;
  const asr = { day: 20_003, at: 'asr' } as const;
  const first = ownKeep(own, 109, asr, minutes(0));
  const second = ownKeep(first, 119, asr, minutes(29));
  expect(second.log).toEqual([{ ...asr, from: 100, to: 119, ts: minutes(29) }]);
  expect(ownKeep(second, 129, asr, minutes(59)).log).toHaveLength(2);
  expect(ownKeep(second, 129, { ...asr, at: 'maghrib' }, minutes(30)).log).toHaveLength(2);
  expect(ownKeep(second, 119, asr, minutes(30))).toBe(second);

  const long = {
    ...own,
    log: Array.from({ length: 200 }, (_, day) => ({ ...asr, day, from: 0, to: 1, ts: 0 })),
  };
  expect(
    ownKeep(long, 100, asr, 5)
      .log.map(({ day }) => day)
      .slice(-2),
  ).toEqual([199, 20_003]);
  expect(ownKeep(long, 100, asr, 5).log).toHaveLength(200);
});

test('a plan at one’s own pace moves as a paced one does', () => {
  const period = () => ({ day: 20_003, at: 'asr' }) as const;
  for (const index of [90, 100, 101, 180, 181]) {
    const { surah, ayah } = ayahAt(index);
    const moved = ownAdvance(own, surah, ayah, period, 0);
    expect(moved.pos).toBe(planAdvance({ ...paced, pos: own.pos }, surah, ayah).plan.pos);
    if (moved.pos === own.pos) expect(moved).toBe(own);
  }
});
