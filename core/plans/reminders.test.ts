import { expect, test } from 'vitest';
import { defaultSettings, type Settings, withQuran } from '@/core/document/document';
import { planDate, planDayOf, planTick } from '@/core/document/plan';
import type { OwnPlan, PacedPlan, PlanLogEntry, QuranPlan, Reading } from '@/core/document/reading';
import { planTimesAt } from '@/core/document/updaters';
import { planNoticeKey } from '@/core/other-devices/notice-keys';
import { AYAH_COUNT } from '@/core/quran/units';
import { movePhoneTo } from '@/core/test-setup';
import { createI18n } from '@/core/text/i18n';
import { homePlans, ownLogTargets, planDue, plansByDue } from './due';
import { planReadingLine, planRemindLine, planShortLine, planSittingWhen } from './lines';
import {
  activePlan,
  planFor,
  planRemoval,
  planSave,
  plansOf,
  withoutPlan,
  withPlan,
  withPlansToday,
} from './list';
import { planDefaults, planToday, planWith } from './paced';
import { planNoticeReading, planReminderNotices } from './reminders';

// A phone at the default place.
movePhoneTo('America/Chicago');

const i18n = createI18n();
const noon = new Date(2026, 6, 4, 12);
const today = planDayOf(noon);
const readings = ['r1', 'r2', 'r3', 'r4'].map(
  (id, i): Reading => ({ id, name: `Reading ${i + 1}`, color: 'gold', surah: 1, ayah: 1 }),
);
const paced = (reading: string, after: PacedPlan['after'] = ['fajr', 'asr']): PacedPlan => ({
  kind: 'paced',
  reading,
  remind: true,
  ...planWith(null, { ...planDefaults(null, today), after }, today, 0),
});
const own = (reading: string, when: OwnPlan['when'], log: Partial<PlanLogEntry>[] = []): OwnPlan => ({
  kind: 'own',
  reading,
  when,
  remind: true,
  startDay: today,
  startIdx: 0,
  pos: 10,
  log: log.map((entry) => ({ day: today, at: 'day', from: 0, to: 9, ts: 0, ...entry })),
});
const settingsWith = (...plans: QuranPlan[]): Settings =>
  withQuran({ ...defaultSettings(), setupComplete: true }, { plans, readings, reading: 'r2' });
const times = planTimesAt(settingsWith(), noon);
if (!times) throw new Error('Chicago has prayer times');
const minutesFrom = (instant: Date, minutes: number) => new Date(Number(instant) + minutes * 60_000);
const at = (now: Date) => ({ now, day: today, times });

test('a reading has one plan, which can move to another reading', () => {
  const [a, b] = [paced('r1'), own('r2', 'any')];
  const settings = settingsWith(a, b);
  expect(activePlan(settings)).toBe(b);
  const moved = withPlan(settings, paced('r3'), 'r1');
  expect(moved.quran.plans.map(({ reading }) => reading)).toEqual(['r3', 'r2']);
  expect(withPlan(settings, own('r2', 'asr'), 'r1').quran.plans).toEqual([own('r2', 'asr')]);
  expect(withoutPlan(settings, 'r3')).toBe(settings);
  expect(planFor(withoutPlan(settings, 'r1'), 'r1')).toBeNull();
  const removal = planRemoval(settings, 'r1');
  const ended = removal?.apply(settings) ?? settings;
  expect(ended.quran.plans).toEqual([b]);
  expect(removal?.undo(ended).quran.plans).toEqual([b, a]);
  expect(removal?.undo(settings)).toBe(settings);
  expect(planRemoval(settings, 'r3')).toBeNull();

  const rolled = withPlansToday(settings, today);
  expect(rolled.quran.plans).toEqual([planToday(a, today), b]);
  expect(withPlansToday(rolled, today)).toBe(rolled);
});

test('the plan of a removed reading makes room for a new one', () => {
  const full = settingsWith(paced('gone'), paced('r1'), paced('r2'), paced('r3'));
  expect(withPlan(full, paced('r4')).quran.plans.map(({ reading }) => reading)).toEqual([
    ...['r1', 'r2', 'r3', 'r4'],
  ]);
});

test('a plan that changes its kind goes on from its place', () => {
  const choice = { reading: 'r1', when: 'asr', remind: true, paced: planDefaults(null, today) } as const;
  const keep = { ...choice, paced: { ...choice.paced, from: 'keep' as const } };
  const log = own('r1', 'any', [{}]);
  expect(planSave(log, { ...keep, kind: 'paced' }, today, 500)).toMatchObject({ pos: 10, startIdx: 10 });
  expect(planSave(log, { ...keep, kind: 'own' }, today + 3, 500)).toEqual({ ...log, when: 'asr' });
  const finished = { ...log, pos: AYAH_COUNT };
  expect(planSave(finished, { ...keep, kind: 'own' }, today, 500)).toMatchObject({ pos: 500, log: [] });
  expect(planSave(null, { ...choice, kind: 'own', when: 'any' }, today, 500).remind).toBe(false);
});

test.each([
  ['asr read after a dhuhr plan counts', own('r1', 'dhuhr', [{ at: 'asr' }]), 18, 3],
  ['a morning sitting before it does not', own('r1', 'dhuhr', [{ at: 'morning' }]), 18, 0],
  ['before its time a plan is due later', own('r1', 'asr'), 12, 1],
  ['before fajr last night’s plan is still due', own('r1', 'isha'), 3, 0],
  ['unless it was read in the night', own('r1', 'qiyam', [{ at: 'night', day: today - 1 }]), 3, 3],
  ['any time is never late', own('r1', 'any'), 18, 2],
  ['a sitting is due from its prayer on', paced('r1'), 7, 0],
  ['a plan that waits to start asks nothing', { ...paced('r1'), startDay: today + 1 }, 18, 3],
  ['a khatmah is complete', { ...paced('r1'), pos: AYAH_COUNT }, 18, 4],
])('%s', (_, plan, hour, rank) => {
  expect(planDue(plan, at(new Date(2026, 6, 4, hour))).rank).toBe(rank);
});

test('what fell due last comes first, then what comes next, then plans without a time', () => {
  const settings = settingsWith(
    own('r1', 'any'),
    paced('r2', ['fajr']),
    own('r3', 'isha'),
    paced('r4', ['dhuhr']),
  );
  const order = (moment: Parameters<typeof plansByDue>[1]) =>
    plansByDue(plansOf(settings, readings), moment).map(({ reading }) => reading.id);
  expect(order(at(minutesFrom(times.asr, 5)))).toEqual(['r4', 'r2', 'r3', 'r1']);
  expect(order({ ...at(noon), times: null })).toEqual(['r2', 'r3', 'r1', 'r4']);
  expect(homePlans(settings, readings, at(noon)).live).toBe(true);
  expect(homePlans(settingsWith(own('r1', 'any')), readings, at(noon)).live).toBe(false);
});

test('the likely ends of a sitting are those of the page and the surah', () => {
  expect(ownLogTargets(own('r1', 'any'))).toEqual({ surahEnd: 7 + 285, pageEnd: 7 + 4 });
  expect(ownLogTargets({ ...own('r1', 'any'), pos: 2 })).toEqual({ surahEnd: 6, pageEnd: null });
});

test('reminders come after each prayer with something to read, today and tomorrow', () => {
  const input = { now: noon, notificationsOn: true, i18n, readings };
  const notices = (settings: Settings) => planReminderNotices({ ...input, settings });
  const settings = settingsWith(planTick(planToday(paced('r1'), today), 0).plan);
  const asr = notices(settings);
  expect(asr[0]).toEqual({
    kind: 'plan',
    id: 'plan:r1:2026-07-04:asr',
    at: minutesFrom(times.asr, 20),
    sound: 'silent',
    silent: true,
    title: expect.stringMatching(/^Today’s reading · Al-Baqara \d+–\d+$/),
    body: expect.stringMatching(/^After Asr · about \d+ min, when it suits you$/),
  });
  expect(asr.map(({ id }) => id)).toEqual([
    ...['plan:r1:2026-07-04:asr', 'plan:r1:2026-07-05:fajr', 'plan:r1:2026-07-05:asr'],
  ]);

  const two = notices(settingsWith(paced('r1', ['asr']), own('r2', 'qiyam')));
  expect(two.map(({ body }) => body.split(' · ')[0])).toEqual([
    ...['Reading 1', 'Reading 2', 'Reading 1', 'Reading 2'],
  ]);
  expect(two.map(({ id }) => planNoticeReading(id))).toEqual(['r1', 'r2', 'r1', 'r2']);
  expect(two[1].at).toEqual(minutesFrom(times.maghrib, 20));

  const read = settingsWith(own('r1', 'asr', [{ at: 'asr' }]));
  expect(notices(read).map(({ id }) => id)).toEqual(['plan:r1:2026-07-05:asr']);
  expect(notices(settingsWith(own('r1', 'any'), { ...paced('r2'), remind: false }))).toEqual([]);
  expect(planReminderNotices({ ...input, settings, notificationsOn: false })).toEqual([]);

  const renamed = readings.map((reading) => ({ ...reading, name: `${reading.name}!` }));
  const readOn = readings.map((reading) => ({ ...reading, ayah: 2 }));
  expect(planNoticeKey(withQuran(settings, { readings: renamed }))).not.toBe(planNoticeKey(settings));
  expect(planNoticeKey(withQuran(settings, { readings: readOn }))).toBe(planNoticeKey(settings));
});

test('a note after a late isha still comes when it is planned anew past midnight', () => {
  const now = new Date(2026, 6, 5, 0, 10);
  const notices = (...log: Partial<PlanLogEntry>[]) => {
    const plans = settingsWith(own('r1', 'isha', log), paced('r2', ['isha']));
    const settings = { ...plans, location: { label: 'San Francisco', lat: 37.77, lng: -122.42 } };
    return planReminderNotices({ settings, now, notificationsOn: true, i18n, readings }).map(({ id }) => id);
  };
  const tonight = ['plan:r1:2026-07-05:isha', 'plan:r2:2026-07-05:isha'];
  const later = ['plan:r1:2026-07-06:isha', 'plan:r2:2026-07-06:isha'];
  expect(notices()).toEqual(['plan:r1:2026-07-04:isha', ...tonight, ...later]);
  expect(notices({ at: 'night' })).toEqual([...tonight, ...later]);
});

test.each([`plan:${'x'.repeat(41)}:2026-07-04:asr`, 'plan:r1:2026-7-04:asr', 'eid:2026-07-04', 'plan:r1'])(
  '%s is no reminder’s id',
  (id) => expect(planNoticeReading(id)).toBeNull(),
);

test('the short texts about a plan', () => {
  const begun = planToday(paced('r1'), today);
  const waiting = { ...paced('r1'), startDay: today + 3 };
  expect(planReadingLine(begun, today + 1, i18n)).toBe('In a year · day 2 of 365');
  expect(planReadingLine(own('r1', 'qiyam'), today, i18n)).toBe('Own pace · at night, in Qiyam');
  expect(planShortLine(waiting, today, i18n)).toBe('Starts on Jul 7 · in 3 days');
  expect(planShortLine(planTick(begun, 1).plan, today, i18n)).toBe('Today’s reading is done');
  expect(planShortLine(own('r1', 'any', [{}]), today, i18n)).toBe('Go on from Al-Baqara 4');
  expect(planShortLine({ ...begun, pos: AYAH_COUNT }, today, i18n)).toBe('Khatmah complete');

  const remind = (after: PacedPlan['after']) => planRemindLine(paced('r1', after), i18n);
  expect(remind(['isha'])).toBe('A quiet note after Isha');
  expect(remind(['fajr', 'asr', 'isha'])).toBe('A quiet note after Fajr, Asr and Isha');
  expect(planRemindLine(own('r1', 'any'), i18n)).toBe('Give the plan a time to be reminded');

  const [entry] = own('r1', 'any', [{ at: 'night' }]).log;
  expect(planSittingWhen(entry, today + 6, i18n)).toBe('Saturday night');
  expect(planSittingWhen({ ...entry, at: 'asr' }, today + 7, i18n)).toBe('Sat, Jul 4 after Asr');
  expect(planDate(today)).toEqual(noon);
});
