import { expect, test } from 'vitest';
import { eidCardView, fastsCardView } from '@/core/companion/counting';
import { eidSheetView } from '@/core/companion/eid';
import { fastPagesRow } from '@/core/companion/fast-day';
import { keptDays, withDaysOff } from '@/core/companion/fast-records';
import { planAfterIftarNotices, planEidPrayerNotices, planIftarCountdown } from '@/core/companion/notices';
import { iftarLineView } from '@/core/companion/prayer-cards';
import { hijriOn } from '@/core/companion/ramadan';
import { ramadanChipView } from '@/core/companion/ramadan-chip';
import { seasonPage } from '@/core/companion/season-page';
import { shawwalQuestion } from '@/core/companion/shawwal';
import { defaultSettings, type Settings } from '@/core/document/document';
import { masjidOf } from '@/core/document/masjid';
import { fridayOf } from '@/core/document/masjid-times';
import { defaultPersonRecords } from '@/core/document/records';
import { prayersAt, toCalcSettings } from '@/core/document/updaters';
import { reckoningOf } from '@/core/masjid/reckoning';
import { addDays, type CivilDate } from '@/core/prayer/civil-date';
import { dayEvents } from '@/core/prayer/day';
import { isFeast } from '@/core/prayer/hijri';
import { calendarMonthView, calendarToday } from '@/core/stage/calendar';
import { movePhoneTo } from '@/core/test-setup';
import { createI18n } from '@/core/text/i18n';
import { prayerWidget } from '@/core/widgets/prayer';
import { comingCards } from './coming-up';
import { dayPages } from './day-pages';
import { homeView } from './view';

movePhoneTo('Europe/London');
const i18n = createI18n('en-GB', undefined, { clock: '24' });
const person = defaultPersonRecords();

/** A user who counts their fasts, with a masjid that may have announced the day of Eid. */
function follower(year: number, day: CivilDate | null): Settings {
  const settings = defaultSettings();
  const announced = day && { occasion: 'fitr', year, day };
  return {
    ...settings,
    setupComplete: true,
    location: { label: 'London', lat: 51.5, lng: -0.12, zone: 'Europe/London' },
    companion: { asked: true, level: 'full' },
    fasting: { optIn: true, askedYear: year },
    friday: fridayOf({ masjid: 'An-Noor' }),
    masjid: masjidOf({ eidPrayer: 480, eid: { sessions: [{ prayer: 480 }], announced } }),
  };
}

/** What each part of the app takes a day for, half an hour before sunset. */
function dayIn(settings: Settings, date: CivilDate) {
  const { fajr, maghrib } = dayEvents(date, toCalcSettings(settings));
  const at = new Date(Number(maghrib) - 30 * 60_000);
  const context = prayersAt(at, settings);
  const atIftar = prayersAt(maghrib, settings);
  const records = { settings, i18n, records: person, notificationsOn: true };
  const plan = { ...records, now: fajr };
  const [page] = dayPages(at, settings, i18n).pages;
  const widget = prayerWidget(at, settings, i18n);
  const season = seasonPage(context, settings, i18n);
  const cards = comingCards(at, settings, i18n).map(({ title }) => title);
  const month = calendarMonthView(at, 0, reckoningOf(settings), i18n, calendarToday(at, settings));
  const isToday = ({ at: then }: { at: Date }) => then < new Date(Number(maghrib) + 60 * 60_000);
  const hijri = typeof widget === 'string' ? widget : widget.hijri;
  return {
    hijri,
    chip: ramadanChipView(context, settings, i18n) ?? '',
    chipAtIftar: ramadanChipView(atIftar, settings, i18n) ?? '',
    cards: cards.filter((title) => /Eid|Ramadan/.test(title)),
    dates: [page.dates.includes(hijri.split(' ').slice(0, 2).join(' ')), month.today.title === hijri],
    fasts: {
      page: page.ramadan !== null,
      row: fastPagesRow(at, settings, person, i18n) !== null,
      hero: homeView(context, settings, i18n).hero.steps !== undefined,
      season: season.kind === 'ramadan',
      widget: typeof widget !== 'string' && widget.fast !== '',
      iftarLine: iftarLineView(atIftar, settings, person, i18n) !== null,
      iftarNotice: planAfterIftarNotices(plan).some(isToday),
      countdown: planIftarCountdown(plan).some(isToday),
    },
    eid: {
      feast: isFeast(hijriOn(date, reckoningOf(settings))),
      season: season.title === 'Eid Mode',
      greeting: eidCardView(at, settings, person, i18n) !== null,
      prayerNotice: planEidPrayerNotices({ ...plan, now: new Date(Number(fajr) - 60 * 60_000) }).some(
        isToday,
      ),
      sheet: eidSheetView(fajr, settings, i18n)?.ahead?.day === date,
    },
    shawwal: shawwalQuestion(at, settings) !== null,
  };
}

const all = <Parts extends object>(parts: Parts, value: boolean) =>
  Object.fromEntries(Object.keys(parts).map((part) => [part, value]));

test.each([
  // The calendar gives Ramadan 1447 thirty days and Ramadan 1448 twenty-nine.
  ['follows the calendar', 1447, null, '2026-03-20', 30],
  ['is a day early', 1447, '2026-03-19', '2026-03-19', 29],
  ['is a day late', 1447, '2026-03-21', '2026-03-21', 30],
  ['follows the calendar', 1448, null, '2027-03-09', 29],
  ['is a day early', 1448, '2027-03-08', '2027-03-08', 29],
  ['is a day late', 1448, '2027-03-10', '2027-03-10', 30],
])('a masjid %s in %i: Ramadan ends on one day in all of the app', (_, year, announced, eid, fasts) => {
  const settings = follower(year, announced);
  for (const before of [2, 1]) {
    const day = dayIn(settings, addDays(eid, -before));
    const nth = fasts + 1 - before;
    expect(day).toMatchObject({
      hijri: `${nth} Ramadan ${year} AH`,
      chip: `Day ${nth} of Ramadan`,
      chipAtIftar: before === 1 ? '' : expect.stringContaining(`Night ${nth + 1} `),
      cards: [`Day ${nth} of Ramadan`, before === 1 ? 'Eid al-Fitr tomorrow' : 'Eid al-Fitr in 2 days'],
      dates: [true, true],
      fasts: all(day.fasts, true),
      eid: all(day.eid, false),
      shawwal: false,
    });
  }
  const feast = dayIn(settings, eid);
  expect(feast).toMatchObject({
    hijri: `1 Shawwal ${year} AH`,
    chip: '',
    cards: ['Eid Mubarak'],
    dates: [true, true],
    fasts: all(feast.fasts, false),
    eid: all(feast.eid, true),
    shawwal: false,
  });
  const after = dayIn(settings, addDays(eid, 1));
  expect(after).toMatchObject({
    hijri: `2 Shawwal ${year} AH`,
    chip: '',
    cards: [],
    dates: [true, true],
    fasts: all(after.fasts, false),
    eid: all(after.eid, false),
    shawwal: true,
  });

  // Days off from the second to last fast on are two days to make up, on whichever day the app is opened.
  const off = withDaysOff(person, addDays(eid, -2), reckoningOf(settings));
  expect(keptDays(off, addDays(eid, 5), reckoningOf(settings))).toEqual([addDays(eid, -2), addDays(eid, -1)]);
  const now = dayEvents(addDays(eid, 1), toCalcSettings(settings)).dhuhr;
  expect(fastsCardView(now, settings, off, i18n)?.dots).toEqual({ total: 2, filled: 0 });
});
