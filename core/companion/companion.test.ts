import { expect, test } from 'vitest';
import { masjidOf } from '@/core/document/masjid';
import { defaultDeviceRecords, defaultPersonRecords } from '@/core/document/records';
import type { CompanionLevel } from '@/core/document/terms';
import { addDays } from '@/core/prayer/civil-date';
import { withoutRubAlHizb } from './content';
import { withDaysOff } from './fast-records';
import { iftarCountdownOn, iftarLineAt } from './iftar';
import { invitationAt, thoughtOfDay, withNotNow } from './invitation';
import { companionLevel, levelQuestion } from './level';
import { lastTenMarks, lastTenNightAt, lastTenNotice, ramadanNightAt } from './nights';
import { at, contextAt, from, inChicago } from './sample';
import { tasbihAt, withTasbihTap } from './tasbih';

// Ramadan 1447: 2026-02-18 to 2026-03-19.
const first = '2026-02-18';
const ramadan = (day: number) => addDays(first, day - 1);
const device = defaultDeviceRecords();
const person = defaultPersonRecords();
const asked = (level: CompanionLevel) => inChicago({ companion: { level, asked: true } });
const plainDay = '2026-07-06';

test('the companion is quiet outside Ramadan until the user has chosen a level', () => {
  const eve = addDays(first, -1);
  const moments = [from(eve, 'maghrib', -1), from(eve, 'maghrib'), at(ramadan(30), 23), at(ramadan(31), 1)];
  expect(moments.map((now) => companionLevel(now, inChicago()))).toEqual([
    'quiet',
    'gentle',
    'gentle',
    'quiet',
  ]);
  expect(companionLevel(at(plainDay, 12), asked('full'))).toBe('full');
});

test('the user is asked for a level in Ramadan, or after a week with the app', () => {
  const seen = { ...person, companion: { ...person.companion, firstSeen: plainDay } };
  const ask = (now: Date, settings = inChicago()) => levelQuestion(now, settings, seen);
  expect(ask(from(addDays(first, -1), 'maghrib'))).toEqual({ when: 'eve', preselect: 'gentle' });
  expect(ask(at(first, 12))).toEqual({ when: 'ramadan', preselect: 'gentle' });
  expect(ask(from(ramadan(30), 'maghrib', -1))).toEqual({ when: 'ramadan', preselect: 'gentle' });
  expect(ask(from(ramadan(30), 'maghrib'))).toBeNull(); // the night of Eid
  // A masjid that announced Eid for the 30th day ends Ramadan a day earlier.
  const masjid = masjidOf({ eid: { announced: { occasion: 'fitr', year: 1447, day: ramadan(30) } } });
  expect(ask(from(ramadan(29), 'maghrib'), inChicago({ masjid }))).toBeNull();
  expect(ask(at(addDays(plainDay, 6), 12))).toBeNull();
  expect(ask(at(addDays(plainDay, 7), 12))).toEqual({ when: 'year', preselect: 'quiet' });
  expect(ask(at(first, 12), asked('quiet'))).toBeNull();
});

test('each prayer has its invitation, some of them at the full level only', () => {
  const kinds = (level: CompanionLevel) =>
    (['fajr', 'dhuhr', 'asr', 'maghrib', 'isha'] as const).map(
      (prayer) => invitationAt(contextAt(from(plainDay, prayer, 5)), asked(level), device)?.kind ?? null,
    );
  expect(kinds('full')).toEqual(['question', 'verse', 'deed', null, 'tenVerses']);
  expect(kinds('quiet')).toEqual(['question', 'verse', null, null, null]);
});

test('an invitation put away comes back in its next window, and noon answers the morning', () => {
  const offered = (now: Date, records = device) => invitationAt(contextAt(now), inChicago(), records);
  const morning = offered(from(plainDay, 'sunrise', 59));
  if (!morning) throw new Error('no question');
  expect(morning).toMatchObject({ heading: true, window: `${plainDay}:fajr` });
  expect(offered(from(plainDay, 'sunrise', 60))?.heading).toBe(false);

  const away = withNotNow(device, 'question', morning.window);
  expect(withNotNow(away, 'question', morning.window)).toBe(away);
  expect(offered(from(plainDay, 'dhuhr', -1), away)).toBeNull();
  expect(offered(from(plainDay, 'dhuhr', 1), away)).toMatchObject({
    kind: 'verse',
    thought: morning.thought,
  });
  expect(offered(from(addDays(plainDay, 1), 'fajr', 1), away)?.kind).toBe('question');
});

test.each([
  ['1970-01-01', 54],
  ['2026-01-01', 4],
  ['2026-02-18', 39],
  ['1969-12-31', 4],
])('the thought of %s is from surah %i', (date, surah) => {
  expect(thoughtOfDay(date).verse.surah).toBe(surah);
});

test('an ayah shows without the sign of its quarter', () => {
  expect(withoutRubAlHizb(thoughtOfDay('1970-01-04').arabic)).toMatch(/^أَلَمْ/);
});

const counting = inChicago({ fasting: { optIn: true, askedYear: 1447 } });

test('the words before eating show around iftar, but not on days off', () => {
  const shows = (minutes: number, records = person, settings = counting) =>
    iftarLineAt(contextAt(from(first, 'maghrib', minutes)), settings, records);
  expect([-6, -5, 14, 15].map((minutes) => shows(minutes))).toEqual([false, true, true, false]);
  const resting = withDaysOff(person, first, 0);
  expect(shows(0, resting)).toBe(false);
  expect(shows(0, resting, inChicago())).toBe(true); // who counts no more can't end the days off either
  expect(iftarLineAt(contextAt(from(plainDay, 'maghrib')), inChicago())).toBe(false);
});

test('the tasbih waits in Ramadan until maghrib is prayed', () => {
  const settings = asked('full');
  settings.adhan.delayMinutes.maghrib = 10;
  const offered = (date: string) =>
    [0, 9, 10, 44, 45, 54, 55].filter((minutes) =>
      tasbihAt(contextAt(from(date, 'maghrib', minutes)), settings, device),
    );
  expect(offered(first)).toEqual([10, 44, 45, 54]);
  expect(offered(plainDay)).toEqual([0, 9, 10, 44]);
  expect(tasbihAt(contextAt(from(plainDay, 'asr', 5)), asked('gentle'), device)).toBeNull();
});

test('each ring counts to its end, and all begin anew after the next prayer', () => {
  const [asr, maghrib] = [`${plainDay}:asr`, `${plainDay}:maghrib`] as const;
  let records = device;
  for (let taps = 0; taps < 40; taps += 1) records = withTasbihTap(records, asr, 2);
  expect(records.tasbih).toEqual({ window: asr, counts: [0, 0, 34] });
  expect(withTasbihTap(records, asr, 2)).toBe(records);
  expect(withTasbihTap(records, asr, 5)).toBe(records);
  expect(withTasbihTap(records, maghrib, 0).tasbih).toEqual({ window: maghrib, counts: [1, 0, 0] });
});

test('the countdown to iftar is for the full level', () => {
  const iftar = from(first, 'maghrib');
  expect(iftarCountdownOn(first, asked('full'), person)).toEqual({
    day: first,
    ramadanDay: 1,
    iftar,
    from: from(first, 'maghrib', -60),
    until: from(first, 'maghrib', 15),
  });
  expect(iftarCountdownOn(first, asked('gentle'), person)).toBeNull();
  expect(iftarCountdownOn(plainDay, asked('full'), person)).toBeNull();
  const resting = withDaysOff(person, first, 0);
  expect(iftarCountdownOn(first, { ...asked('full'), fasting: counting.fasting }, resting)).toBeNull();
});

test('a night belongs to the day that it leads into', () => {
  const night = (now: Date) => ramadanNightAt(contextAt(now), 0, 'America/Chicago');
  expect(night(from(addDays(first, -1), 'maghrib'))).toBe(1);
  expect(night(at(ramadan(20), 12))).toBeNull();
  expect([night(from(ramadan(20), 'maghrib')), night(at(ramadan(21), 2))]).toEqual([21, 21]);
  expect(night(from(ramadan(30), 'maghrib'))).toBeNull();
  expect(lastTenNightAt(contextAt(from(ramadan(20), 'maghrib')), inChicago())).toEqual({
    night: 21,
    odd: true,
  });
  expect(lastTenNightAt(contextAt(from(ramadan(19), 'maghrib')), inChicago())).toBeNull();
  const marks = lastTenMarks(
    Array.from({ length: 31 }, (_, day) => ramadan(day)),
    inChicago(),
  );
  expect([...marks.keys()]).toEqual(Array.from({ length: 10 }, (_, i) => ramadan(20 + i)));
});

test('the notice on one of the last ten nights comes after maghrib, unless the companion is quiet', () => {
  expect(lastTenNotice(ramadan(21), inChicago())).toEqual({
    night: 22,
    odd: false,
    at: from(ramadan(21), 'maghrib', 15),
  });
  expect(lastTenNotice(ramadan(21), asked('quiet'))).toBeNull();
  expect(lastTenNotice(ramadan(30), inChicago())).toBeNull();
});
