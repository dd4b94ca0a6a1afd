import { CalculationMethod, Coordinates, PrayerTimes } from 'adhan';
import { fullSettings } from '../core/document/sample';
import { toCalcSettings } from '../core/document/updaters';
import { dayPages } from '../core/home/day-pages';
import { homeView } from '../core/home/view';
import { addDays, toLocalDate } from '../core/prayer/civil-date';
import { computePrayerContext } from '../core/prayer/context';
import { dayEvents } from '../core/prayer/day';
import { hijriOf, localDay } from '../core/prayer/hijri';
import { type CalcSettings, perPrayer } from '../core/prayer/terms';
import { createI18n } from '../core/text/i18n';
import { figure } from './figure';

const ROUNDS = 40;
const DAYS = 400;

const calc: CalcSettings = {
  location: { lat: 41.88, lng: -87.63, zone: 'America/Chicago' },
  method: 'isna',
  school: 'hanafi',
  adjustments: perPrayer(() => 0),
  fajrDisplayEnd: 'isfar',
  isfarMinutes: 20,
  upcomingMinutes: 30,
};
/** In Tromsø the sun neither rises nor sets for months, and other days lend theirs their times. */
const north: CalcSettings = { ...calc, location: { lat: 69.65, lng: 18.96, zone: 'Europe/Oslo' } };
const settings = { ...fullSettings(0.1), masjidToday: null };
const i18n = createI18n();
const place = new Coordinates(calc.location.lat, calc.location.lng);
const dates = Array.from({ length: DAYS }, (_, day) => addDays('2026-01-01', day));
const minutes = Array.from({ length: DAYS }, (_, minute) => new Date(Date.UTC(2026, 2, 10, 12, minute)));
const searched = dates.map(toLocalDate);

/** Average microseconds for one item. */
function each<Item>(items: Item[], work: (item: Item) => unknown): number {
  const start = performance.now();
  for (const item of items) work(item);
  return ((performance.now() - start) * 1000) / items.length;
}

// Alternates between the measurements, so that a busy machine slows all of them alike.
const rounds = Array.from({ length: ROUNDS }, () => ({
  library: each(dates, (date) => new PrayerTimes(place, toLocalDate(date), CalculationMethod.NorthAmerica())),
  day: each(dates, (date) => dayEvents(date, calc)),
  north: each(dates, (date) => dayEvents(date, north)),
  context: each(minutes, (at) => computePrayerContext(at, calc)),
  home: each(minutes, (at) => homeView(computePrayerContext(at, toCalcSettings(settings)), settings, i18n)),
  week: each(minutes.slice(0, 40), (at) => dayPages(at, settings, i18n)),
  hijri: each(searched, (date) => hijriOf(localDay(date), 1)),
}));
// Takes the fastest round, since other work on the machine only ever adds time.
const quickest = (name: keyof (typeof rounds)[number]) => Math.min(...rounds.map((round) => round[name]));

figure('one call of the calculation library', quickest('library'), 'µs');
figure('a prayer day', quickest('day'), 'µs', Math.round(5 * quickest('library')));
figure('a prayer day in the far north', quickest('north'), 'µs', Math.round(30 * quickest('library')));
figure('a prayer context', quickest('context'), 'µs', 100);
figure('the home at a new minute', quickest('home'), 'µs', 500);
figure('its opened week at a new minute', quickest('week'), 'µs', 3000);
figure('a Hijri date, once its year was seen', quickest('hijri'), 'µs', 10);
