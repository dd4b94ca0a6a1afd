import { describe, expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { masjidOf } from '@/core/document/masjid';
import { createFriday } from '@/core/document/masjid-times';
import { civilDateAt } from '@/core/prayer/civil-date';
import { createI18n } from '@/core/text/i18n';
import { calendarCardView, calendarMonthView, calendarToday } from './calendar';
import { cellLabel, monthHeading } from './month-words';
import { moonSightingSheet } from './sighting';

const i18n = createI18n();
const day = (date: string) => new Date(`${date}T12:00`);
const month = (date: string, offset = 0, adjustDays = 0) =>
  calendarMonthView(day(date), offset, adjustDays, i18n);

describe('the month', () => {
  test('stands in whole weeks from Sunday, with its marks', () => {
    const view = month('2026-03-25');
    expect(view).toMatchObject({
      title: 'Shawwal 1447 AH',
      range: 'Mar – Apr 2026',
      weekdays: ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'],
      today: { title: '6 Shawwal 1447 AH', gregorian: 'Wednesday, March 25, 2026' },
      showToday: true,
      eventsLabel: 'COMING UP',
    });
    expect(view.cells).toHaveLength(35);
    const marked = view.cells.filter(({ classes }) => classes.length > 0);
    expect(marked.map(({ day, gregorian, classes }) => [day, gregorian, ...classes].join(' '))).toEqual([
      '26 Mar 15 out',
      '27 Mar 16 out',
      '28 Mar 17 out',
      '29 Mar 18 out',
      '30 Mar 19 out',
      '1 Mar 20 friday',
      '6 Mar 25 today',
      '8 Mar 27 friday',
      '13 Apr 1 white',
      '14 Apr 2 white',
      '15 Apr 3 friday white',
      '22 Apr 10 friday',
      '29 Apr 17 friday',
      '1 Apr 18 out',
    ]);
  });

  test('of fasting and of pilgrimage mark no white days', () => {
    for (const date of ['2026-03-01', '2026-05-20']) {
      expect(month(date).cells.flatMap(({ classes }) => classes)).not.toContain('white');
    }
  });

  test('can be turned a year either way', () => {
    expect(month('2026-03-25', 12.4)).toMatchObject({ offset: 12, canGoOn: false, canGoBack: true });
    expect(month('2026-03-25', -13)).toMatchObject({ offset: -12, canGoBack: false, showToday: false });
  });

  test('lists its days, and the first one of the next', () => {
    expect(month('2026-03-25', -2).events).toEqual([
      { id: 'monthStart', title: 'Sha’ban begins · Tue, Jan 20', detail: '1 Sha’ban' },
      { id: 'whiteDays', title: 'White Days · Feb 1 – Feb 3', detail: '13 – 15 Sha’ban' },
      { id: 'ramadan', title: 'Ramadan begins · Wed, Feb 18', detail: '1 Ramadan' },
    ]);
    expect(month('2026-04-02').events.map(({ title }) => title)).toEqual([
      'White Days now',
      'Jumu’ah tomorrow',
      'Dhu al-Qa’dah begins in 16 days',
    ]);
  });

  test.each([
    ['2026-02-18', 'Ramadan begins today'],
    ['2026-03-20', 'Eid al-Fitr today'],
    ['2026-05-26', 'Day of Arafah today'],
    ['2026-05-27', 'Eid al-Adha today'],
    ['2026-06-16', 'Islamic New Year today'],
    ['2026-06-25', 'Ashura today'],
  ])(
    'of the published calendar has on %s: %s, and a day earlier after an earlier sighting',
    (date, event) => {
      const titles = (of: string, adjustDays: number) =>
        month(of, 0, adjustDays).events.map(({ title }) => title);
      expect(titles(date, 0)).toContain(event);
      const dayBefore = civilDateAt(new Date(Number(day(date)) - 86_400_000));
      expect(titles(dayBefore, 0)).not.toContain(event);
      expect(titles(dayBefore, 1)).toContain(event);
    },
  );

  test('has its heading, and a day is read out in both calendars', () => {
    const view = month('2026-03-25', 1);
    expect(monthHeading(view, { hijri: day('2026-03-25') }, 0, i18n)).toEqual({
      name: 'Dhu al-Qa’dah',
      sub: '1447 AH · Apr – May 2026',
    });
    expect(cellLabel(view.cells[10], i18n, 0)).toBe('Wednesday, April 22, 5 Dhu al-Qa’dah 1447 AH');
    const today = { ...view.cells[10], classes: ['today' as const] };
    expect(cellLabel(today, i18n, 0)).toMatch(/^Today, Wednesday/);
  });

  test('follows the moon sighting', () => {
    const later = month('2026-03-20', 0, -1);
    expect(later.today.title).toBe('30 Ramadan 1447 AH');
    expect(later.note).toContain('adjusted −1 day.');
    expect(later.sighting).toEqual({
      text: 'Moon sighting: a day later than Umm al-Qura',
      change: 'Change',
      label: 'Moon sighting: a day later than Umm al-Qura · Change',
      parts: [
        { text: 'Moon sighting: a day later than Umm al-Qura', is: 'text' },
        { text: ' · ', is: 'between' },
        { text: 'Change', is: 'change' },
      ],
      adjusted: true,
    });
    expect(month('2026-03-20', 0, 2).note).toContain('adjusted +2 days.');
    expect(month('2026-03-20').sighting.adjusted).toBe(false);
  });
});

describe('today', () => {
  const settings = defaultSettings();
  settings.location = { ...settings.location, zone: 'America/Chicago' };
  settings.friday = createFriday('', [
    { khutbah: 780, prayer: 810, label: '' },
    { khutbah: 870, prayer: 900, label: '' },
  ]);
  const cardAt = (time: string) => {
    const now = new Date(time);
    return calendarCardView(now, 0, i18n, 3, calendarToday(now, settings));
  };

  test("jumuah is a week away from half an hour after the masjid's last session", () => {
    expect(cardAt('2026-04-10T20:29Z').events.map(({ title }) => title)).toEqual([
      'Jumu’ah today',
      'Dhu al-Qa’dah begins in 8 days',
      'White Days in 20 days',
    ]);
    expect(cardAt('2026-04-10T20:30Z').events.map(({ title }) => title)).toEqual([
      'Jumu’ah in 7 days',
      'Dhu al-Qa’dah begins in 8 days',
      'White Days in 20 days',
    ]);
    expect(calendarToday(new Date('2026-04-09T20:30Z'), settings).jumuahEnds).toBeNull();
  });

  test('the Hijri date can turn at maghrib, the civil one at midnight', () => {
    const evening = new Date('2026-03-20T00:30Z'); // the 19th in Chicago, after maghrib
    const fromMaghrib = { ...settings, hijriAtMaghrib: true };
    const card = calendarCardView(evening, 0, i18n, 3, calendarToday(evening, fromMaghrib));
    expect(card).toMatchObject({
      title: '1 Shawwal',
      year: '1447 AH',
      gregorian: 'Thursday, March 19, 2026',
    });
  });
});

describe('the choice of a moon sighting', () => {
  const sheet = (fields: Partial<Settings>, more = false, date = '2026-03-25') =>
    moonSightingSheet(day(date), { ...defaultSettings(), ...fields }, i18n, { more });
  const rows = (hijriAdjustDays: number, more = false) => sheet({ hijriAdjustDays }, more).rows;

  test('names the day on which the month began by each', () => {
    expect(rows(0).map(({ label, date, chosen }) => [label, date, chosen])).toEqual([
      ['A day earlier', 'Thu, Mar 19', false],
      ['The Umm al-Qura calendar', 'Fri, Mar 20', true],
      ['A day later', 'Sat, Mar 21', false],
    ]);
    expect(rows(-1).map(({ date, chosen }) => [date, chosen])).toEqual([
      ['Thu, Mar 19', false],
      ['Fri, Mar 20', false],
      ['Sat, Mar 21', true],
    ]);
  });

  test('offers two more days when asked, or when one of them is chosen', () => {
    expect(rows(0, true)).toHaveLength(5);
    expect(rows(2).map(({ adjustDays }) => adjustDays)).toEqual([2, 1, 0, -1, -2]);
    expect(sheet({})).toMatchObject({ question: 'Shawwal began on', more: 'Another day' });
    expect(sheet({ hijriAdjustDays: 2 }).more).toBeNull();
  });

  test.each([
    ['2026-03-20', 0, 'Fri, Mar 20'],
    ['2026-03-21', 0, 'Sat, Mar 21'],
    ['2026-03-21', 1, 'Sat, Mar 21'],
    ['2026-03-21', -1, 'Sat, Mar 21'],
  ])(
    'leaves the month of the Eid that a masjid announced for %s as the calendar has it',
    (eid, days, date) => {
      const masjid = masjidOf({ eid: { announced: { occasion: 'fitr', year: 1447, day: eid } } });
      const { rows, more } = sheet({ masjid, hijriAdjustDays: days });
      expect(rows).toMatchObject([
        { adjustDays: days, date, label: 'As your masjid announced', chosen: true },
      ]);
      expect(more).toBeNull();
      // A later year is the user's to set again.
      expect(sheet({ masjid, hijriAdjustDays: days }, false, '2027-02-20').rows).toHaveLength(3);
    },
  );
});
