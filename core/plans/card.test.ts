import { describe, expect, test } from 'vitest';
import { defaultSettings, type Settings, withQuran } from '@/core/document/document';
import { masjidOf } from '@/core/document/masjid';
import { planDate, planDayOf, planSittings, planTick } from '@/core/document/plan';
import type { PacedPlan, Reading } from '@/core/document/reading';
import { withActiveReadingMoved, withPlanChange } from '@/core/document/updaters';
import { AYAH_COUNT, ayahAt } from '@/core/quran/units';
import { movePhoneTo } from '@/core/test-setup';
import { createI18n } from '@/core/text/i18n';
import { planCardView } from './card';
import { choiceFor, withChosenPlan, withGoal, withKind, withPaced, withWhen } from './choice';
import { planDeckView } from './deck-row';
import { planFor, withPlan, withPlansToday } from './list';
import { logSheetView, ownPlanOf, withoutSitting, withSitting } from './log-sheet';
import { planLastDay } from './paced';
import { planSheetView } from './sheet-view';

movePhoneTo('America/Chicago');

const i18n = createI18n('en-US');
const noon = new Date(2026, 6, 4, 12);
const today = planDayOf(noon);
const fresh: Settings = { ...defaultSettings(), setupComplete: true };
const family: Reading[] = [
  { id: 'r1', name: 'Khatmah', color: 'gold', surah: 1, ayah: 1 },
  { id: 'r2', name: 'Sara', color: 'green', surah: 18, ayah: 1 },
];
const two = withQuran(fresh, { readings: family, reading: 'r1', resume: { surah: 1, ayah: 1 } });
const choice = choiceFor(null, 'r1', today);
const saved = (settings: Settings, chosen = choice, reading = 'r1', now = noon) =>
  withChosenPlan(settings, reading, chosen, now, i18n);
const cardOf = (settings: Settings, now = noon) => planCardView(now, settings, i18n);

describe('the choice of a plan', () => {
  const view = (chosen = choice, settings = fresh) => planSheetView('r1', chosen, noon, settings, i18n);

  test('asks for two pages a day in a year, and for Ramadan’s pace in thirty days', () => {
    expect(view().sum.title).toBe('About 2 pages a day');
    const month = withGoal(choice, 'month', today);
    expect(month.paced.after).toEqual(['fajr', 'dhuhr', 'asr']);
    expect(view(month)).toMatchObject({
      sum: { title: 'About 21 pages a day' },
      paced: { starts: { value: 'today', options: [{}, { label: '1 Ramadan · Feb 8' }] } },
    });
    const later = withPaced(month, { startDay: view(month).paced.starts?.later });
    expect(cardOf(saved(fresh, later)).body.title).toBe('Starts on 1 Ramadan');
    expect(withGoal(later, 'half', today).paced).toMatchObject({ startDay: today, after: { length: 5 } });
  });

  test('can remind only of a plan that has a time', () => {
    const own = withKind(choice, 'own');
    expect(view(own).remind).toMatchObject({ on: false, can: false });
    expect(view(withWhen(own, 'isha')).remind).toMatchObject({ on: true, can: true });
    const silent = { ...withWhen(own, 'isha'), remind: false, remindTouched: true };
    expect(view(withWhen(silent, 'fajr')).remind.on).toBe(false);
  });

  test('moves a plan to another reading with all that was read', () => {
    const settings = saved(two);
    const read = withPlanChange(settings, 'r1', (plan) => ({ ...plan, pos: 40 }));
    const moving = { ...choiceFor(planFor(read, 'r1'), 'r1', today), reading: 'r2' };
    const moved = saved(read, moving);
    expect([planFor(moved, 'r1'), planFor(moved, 'r2')?.pos, moved.quran.reading]).toEqual([null, 40, 'r2']);
    const other = planSheetView('r1', choice, noon, moved, i18n);
    expect(other.readings.map(({ name, taken }) => [name, taken])).toEqual([
      ['Sara', 'has a plan'],
      ['Khatmah', ''],
    ]);
  });
});

test('a khatmah spreads missed days over the rest, and ends with congratulations', () => {
  const month = withGoal(withPaced(choice, { from: 'start' }), 'month', today);
  let settings = saved(fresh, month);
  const bodies = [];
  for (let day = today; day < today + 30; day += 1) {
    settings = withPlansToday(settings, day);
    const isMissed = day % 6 === 0;
    const plan = planFor(settings, 'r1') as PacedPlan;
    const last = planSittings(plan).length - 1;
    if (!isMissed) settings = withPlan(settings, { ...planTick(plan, last).plan, kind: 'paced' });
    bodies.push(cardOf(settings, planDate(day)).body);
  }
  const standings = bodies.flatMap((body) => (body.state === 'paced' ? [body.standing.state] : []));
  expect(standings).toContain('behind');
  expect(bodies[10]).toMatchObject({ title: 'Day 11 of 30', note: { done: true } });
  expect(bodies.at(-1)).toEqual({
    state: 'complete',
    title: 'Khatmah complete',
    text: 'Alhamdulillah. You read the whole Qur’an in 30 days.',
  });

  const atTheEnd = withActiveReadingMoved(settings, 114, 6, noon);
  const another = choiceFor(planFor(atTheEnd, 'r1'), 'r1', today);
  expect(planFor(saved(atTheEnd, another), 'r1')).toMatchObject({ pos: 0, today: { pages: 2 } });
});

test('a khatmah for Ramadan ends with it, on whatever day the masjid sees the moon', () => {
  const before = new Date(2027, 1, 1, 12);
  const first = planDayOf(new Date(2027, 1, 8, 12));
  const month = withGoal(withPaced(choice, { from: 'start' }), 'month', planDayOf(before));
  const chosen = withPaced(month, { startDay: first });
  expect(planSheetView('r1', chosen, before, fresh, i18n).sum.detail).toMatch(/finishes Mar 8, 2027$/);

  const settings = saved(fresh, chosen, 'r1', before);
  const endsWhenEidIs = (eid: string | null) => {
    const announced = eid && { occasion: 'fitr', year: 1448, day: eid };
    const masjid = masjidOf({ eidPrayer: 480, eid: { sessions: [{ prayer: 480 }], announced } });
    const plan = planFor(withPlansToday({ ...settings, masjid }, first + 20), 'r1') as PacedPlan;
    return i18n.dateWith(planDate(planLastDay(plan)), { month: 'short', day: 'numeric' });
  };
  expect([null, '2027-03-08', '2027-03-10'].map(endsWhenEidIs)).toEqual(['Mar 8', 'Mar 7', 'Mar 9']);
});

test.each([
  ['the eve of Ramadan', '2026-02-17', 'In 30 days', 'Day 5 of 30'],
  ['1 Ramadan', '2026-02-18', 'In 30 days', 'Day 5 of 30'],
  ['1 Ramadan, which has 29 days', '2027-02-08', 'In 29 days', 'Day 5 of 29'],
])('a khatmah begun on %s counts the days that it names', (_, date, pace, title) => {
  const first = new Date(`${date}T12:00`);
  const startDay = planDayOf(first);
  const month = withGoal(withPaced(choice, { from: 'start', startDay }), 'month', startDay);
  const day = startDay + 4;
  const settings = withPlansToday(saved(fresh, month, 'r1', first), day);
  expect(cardOf(settings, planDate(day))).toMatchObject({ kicker: `Your plan · ${pace}`, body: { title } });
});

test('a khatmah that began on a later page isn’t called the whole Quran', () => {
  const begun = saved(withActiveReadingMoved(fresh, 109, 1, noon));
  const atTheEnd = withActiveReadingMoved(begun, 114, 6, noon);
  expect(cardOf(atTheEnd).body).toMatchObject({
    state: 'complete',
    text: 'Alhamdulillah. You read to the end of the Qur’an in 1 day.',
  });
});

test('the home shows today’s share, which moves on by reading', () => {
  const settings = saved(fresh, withPaced(choice, { from: 'start', after: ['fajr', 'isha'] }));
  const first = () => planDeckView(noon, settings, i18n)?.first;
  expect(first()).toMatchObject({ title: 'Today’s reading · after Fajr', icon: 'book' });
  const [{ to }] = planSittings(planFor(settings, 'r1') as PacedPlan);
  const { surah, ayah } = ayahAt(to + 1);
  const read = withActiveReadingMoved(settings, surah, ayah, noon);
  expect(planDeckView(noon, read, i18n)?.first.title).toBe('Today’s reading · after Isha');
  expect(cardOf(read).body).toMatchObject({ sittings: [{ done: true }, { done: false, next: 'Next' }] });
  expect(planDeckView(noon, fresh, i18n)).toBeNull();
});

test('a sitting read from a printed mushaf can be kept, and taken back', () => {
  const own = withPaced(withWhen(withKind(choice, 'own'), 'dhuhr'), { from: 'start' });
  const settings = saved(fresh, own);
  const view = logSheetView('r1', null, new Date(2026, 6, 4, 14), settings, i18n);
  expect(view).toMatchObject({
    to: 'Al-Faatiha 7',
    less: true,
    sum: 'Saturday after Dhuhr · 7 ayahs · 1 page',
  });
  expect(logSheetView('r1', AYAH_COUNT + 9, noon, settings, i18n)).toMatchObject({ more: false });

  const end = view?.end ?? Number.NaN;
  const kept = withSitting(settings, 'r1', end, new Date(2026, 6, 4, 14));
  expect(cardOf(kept, new Date(2026, 6, 4, 15)).body).toMatchObject({
    title: 'Go on from Al-Baqara 1',
    read: 'Read today: Al-Faatiha 1–7. Next time, from Al-Baqara 1.',
  });
  const before = ownPlanOf(settings, 'r1');
  if (!before) throw new Error('no plan');
  expect(withoutSitting(kept, before, end).quran.plans).toEqual(settings.quran.plans);
  const readOn = withActiveReadingMoved(kept, 2, 5, noon);
  expect(withoutSitting(readOn, before, end)).toBe(readOn);
});
