import { expect, test } from 'vitest';
import { eidCardView, fastsCardView } from '@/core/companion/counting';
import { eidSheetView } from '@/core/companion/eid';
import { fastPagesRow } from '@/core/companion/fast-day';
import { isFastPaused, withDaysOff } from '@/core/companion/fast-records';
import { planAfterIftarNotices, planEidPrayerNotices } from '@/core/companion/notices';
import { iftarLineView, invitationView } from '@/core/companion/prayer-cards';
import { companionQuestion } from '@/core/companion/questions';
import { seasonPage } from '@/core/companion/season-page';
import { seasonWorldView } from '@/core/companion/season-world';
import { defaultSettings, type Settings } from '@/core/document/document';
import { masjidOf } from '@/core/document/masjid';
import { fridayOf } from '@/core/document/masjid-times';
import { defaultDeviceRecords, defaultPersonRecords, type PersonRecords } from '@/core/document/records';
import { prayersAt, toCalcSettings } from '@/core/document/updaters';
import { reckoningOf } from '@/core/masjid/reckoning';
import { addDays, type CivilDate, zoneInstant } from '@/core/prayer/civil-date';
import { dayEvents } from '@/core/prayer/day';
import { perPrayer } from '@/core/prayer/terms';
import { calendarMonthView, calendarToday } from '@/core/stage/calendar';
import { movePhoneTo } from '@/core/test-setup';
import { createI18n } from '@/core/text/i18n';
import { planCountdowns } from '@/core/widgets/countdowns';
import { prayerWidget } from '@/core/widgets/prayer';
import { comingCards } from './coming-up';
import { dayPages } from './day-pages';
import { stageView } from './stage-view';

// Three people live through the last week of Ramadan 1448 and the month after it. The calendar has Eid on 9 March, but
// their masjid in London announced it for the 10th.

const ZONE = 'Europe/London';
movePhoneTo(ZONE);
const i18n = createI18n('en-GB', undefined, { clock: '24' });

const RAMADAN = '2027-02-08';
const [LAST_WEEK, DAYS_OFF, EID, END] = ['2027-03-03', '2027-03-05', '2027-03-10', '2027-04-07'];
const LONDON = { lat: 51.5, lng: -0.12 };

const atHome: Settings = {
  ...defaultSettings(),
  setupComplete: true,
  location: { label: 'London', ...LONDON, zone: ZONE },
  followLocation: true,
  companion: { asked: true, level: 'full' },
  fasting: { optIn: true, askedYear: 1448 },
  friday: fridayOf({ masjid: 'An-Noor', sessions: [{ khutbah: 13 * 60, prayer: 13 * 60 + 30 }] }),
  masjid: masjidOf({
    place: { id: 'noor', name: 'An-Noor', ...LONDON },
    zone: ZONE,
    iqamah: perPrayer(() => ({ mode: 'after', minutes: 10 })),
    eidPrayer: 480,
    eid: { sessions: [{ prayer: 480 }], announced: { occasion: 'fitr', year: 1448, day: EID } },
  }),
};
const visiting = { ...atHome, location: { label: 'Glasgow', lat: 55.86, lng: -4.25, zone: ZONE } };
const fasting = defaultPersonRecords();
const resting = withDaysOff(fasting, DAYS_OFF, reckoningOf(atHome));

/** All that the app tells at a moment, place by place. */
function toldAt(now: Date, settings: Settings, person: PersonRecords) {
  const context = prayersAt(now, settings);
  const fastPaused = isFastPaused(now, settings, person);
  const around = { person, device: defaultDeviceRecords(), notificationsOn: true, worlds: [] };
  const { view, pills } = stageView(context, settings, i18n, around);
  const fast = fastPagesRow(now, settings, person, i18n);
  const month = calendarMonthView(now, 0, reckoningOf(settings), i18n, calendarToday(now, settings));
  const plan = { settings, now, i18n, notificationsOn: true, records: person };
  const soon = ({ at }: { at: Date | number }) => Number(at) < Number(now) + 60 * 60_000;
  return {
    home: [view.hero, view.rail.fast, pills],
    stage: seasonWorldView(context, settings, i18n, person),
    deck: [
      comingCards(now, settings, i18n, fastPaused),
      iftarLineView(context, settings, person, i18n),
      invitationView(context, settings, around.device, i18n, { fastPaused }),
      fastsCardView(now, settings, person, i18n),
      eidCardView(now, settings, person, i18n),
      eidSheetView(now, settings, i18n)?.title,
    ],
    openedDay: dayPages(now, settings, i18n, { fast, fastPaused }).pages[0],
    seasonPage: seasonPage(context, settings, i18n, { fastPaused }),
    calendar: [month.today, month.events],
    widget: prayerWidget(now, settings, i18n, fastPaused),
    notices: [...planAfterIftarNotices(plan), ...planEidPrayerNotices(plan), ...planCountdowns(plan)].filter(
      soon,
    ),
    question: companionQuestion(now, settings, person, i18n),
  };
}

/** The places that have the words somewhere. */
const saying = (words: RegExp, told: object) =>
  Object.entries(told).flatMap(([place, all]) => (words.test(JSON.stringify(all) ?? '') ? [place] : []));

const daysFrom = (first: CivilDate, last: CivilDate) => {
  const days = [first];
  while (days[days.length - 1] < last) days.push(addDays(days[days.length - 1], 1));
  return days;
};
const EVERYWHERE = ['home', 'stage', 'deck', 'openedDay', 'seasonPage', 'widget', 'notices'];

test.each([
  ['at home', atHome, fasting],
  ['visiting family far from the masjid', visiting, fasting],
  ['on a few days off', atHome, resting],
])('someone %s is told one thing in all of the app', (_, settings, person) => {
  for (const date of daysFrom(LAST_WEEK, END)) {
    const { maghrib } = dayEvents(date, toCalcSettings(settings));
    const told = toldAt(new Date(Number(maghrib) - 30 * 60_000), settings, person);
    const fasts = date < EID && !(person === resting && date >= DAYS_OFF);
    expect([date, saying(/iftar|suhoor/i, told)]).toEqual([date, fasts ? EVERYWHERE : []]);

    const nth = daysFrom(date < EID ? RAMADAN : EID, date).length;
    const hijri = `${nth} ${date < EID ? 'Ramadan' : 'Shawwal'}`;
    const dated = saying(new RegExp(`\\b${hijri}\\b`), told);
    expect([date, dated]).toEqual([date, expect.arrayContaining(['openedDay', 'calendar', 'widget'])]);

    const greetings = {
      [EID]: ['stage', 'deck', 'seasonPage'],
      [addDays(EID, 1)]: ['question'],
      [addDays(EID, 2)]: ['question'],
    };
    expect([date, saying(/Eid Mubarak/, told)]).toEqual([date, greetings[date] ?? []]);
  }
});

test('far from their masjid, a user’s stage still has the season of its days', () => {
  const around = { person: fasting, device: defaultDeviceRecords(), notificationsOn: true, worlds: [] };
  const seasonOn = (date: CivilDate) =>
    stageView(prayersAt(zoneInstant(date, 15 * 60, ZONE), visiting), visiting, i18n, around).season;
  expect([seasonOn(addDays(EID, -1)), seasonOn(EID)]).toEqual(['ramadan', 'season']);
});

test('on every Friday all places give the masjid’s time, and the way to it leads to Friday’s page', () => {
  for (const date of daysFrom(LAST_WEEK, END)) {
    const noon = zoneInstant(date, 12 * 60 + 30, ZONE);
    const [card] = comingCards(noon, atHome, i18n).filter(({ kahf }) => kahf);
    expect(card.opens).toBe('/season?of=friday');
    expect(seasonPage(prayersAt(noon, atHome), atHome, i18n, { friday: true }).kind).toBe('jumuah');
    if (new Date(date).getUTCDay() !== 5) continue;
    const { home, deck, openedDay, seasonPage: page } = toldAt(noon, atHome, fasting);
    expect([date, saying(/13:30/, { home, deck, openedDay, page })]).toEqual([
      date,
      ['home', 'deck', 'openedDay', 'page'],
    ]);
  }
});
