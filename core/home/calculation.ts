import type { Settings } from '@/core/document/document';
import { toCalcSettings } from '@/core/document/updaters';
import { ASR_CHOICES, type AsrChoice, asrChoiceOf, schoolForChoice } from '@/core/prayer/asr';
import { type CivilDate, clockDiffers, todayAt } from '@/core/prayer/civil-date';
import { dayEvents, type PrayerDay, tryCalculate } from '@/core/prayer/day';
import { METHODS, type Method, type School } from '@/core/prayer/terms';
import type { I18n } from '@/core/text/i18n';
import { placeCity } from '@/core/text/place-city';

// The sheet on the calculation: how the prayer times are worked out, and what another method or school would give
// today.

/** The times are "" and `error` is set if today can't be calculated by this method. */
export type CalcMethodRow = {
  id: Method;
  name: string;
  where: string;
  times: string;
  fajr: string;
  isha: string;
  selected: boolean;
  error: string;
};

export type CalcSchoolRow = {
  id: AsrChoice;
  name: string;
  who: string;
  asr: string;
  selected: boolean;
  /** The school to store when the row is chosen. */
  writes: School;
  error: string;
};

export type CalcCompareView = {
  title: string;
  place: { label: string; detail: string; change: string };
  method: { heading: string; help: string; rows: CalcMethodRow[] };
  hint: string;
  school: { heading: string; help: string; rows: CalcSchoolRow[] };
  fineTune: {
    heading: string;
    adjust: { label: string; help: string };
    fajrShown: { label: string; value: string };
  };
  note: string;
};

export function calcCompare(now: Date, settings: Settings, i18n: I18n, masjid = ''): CalcCompareView {
  const { t } = i18n;
  const date = todayAt(now, settings);
  const timeOf = (at: Date | undefined) => (at ? i18n.time(at) : '');
  const errorOf = (day: PrayerDay | null) => (day ? '' : t('home.calc.cantCalculate'));

  const methodRow = (id: (typeof METHODS)[number]): CalcMethodRow => {
    const day = eventsOr(date, settings, id, settings.school);
    const fajr = timeOf(day?.fajr);
    const isha = timeOf(day?.isha);
    return {
      id,
      name: t(`home.calc.method.${id}`),
      where: t(`home.calc.method.${id}.where`),
      times: day ? t('home.calc.fajrIsha', { fajr, isha }) : '',
      fajr,
      isha,
      selected: id === settings.method,
      error: errorOf(day),
    };
  };
  const schoolRow = (id: AsrChoice): CalcSchoolRow => {
    const writes = schoolForChoice(settings.school, id);
    const day = eventsOr(date, settings, settings.method, writes);
    return {
      id,
      name: t(`home.calc.school.${id}`),
      who: t(`home.calc.school.${id}.who`),
      asr: day ? t('home.calc.asr', { asr: i18n.time(day.asr) }) : '',
      selected: id === asrChoiceOf(settings.school),
      writes,
      error: errorOf(day),
    };
  };

  return {
    title: t('home.calc.title'),
    place: {
      label: placeWithClock(now, settings, i18n),
      detail: t(settings.followLocation ? 'home.calc.place.following' : 'home.calc.place.chosen'),
      change: t('home.calc.place.change'),
    },
    method: {
      heading: t('home.calc.method'),
      help: t('home.calc.method.help'),
      rows: METHODS.map(methodRow),
    },
    hint: masjid ? t('home.calc.notSure.masjid', { masjid }) : t('home.calc.notSure'),
    school: {
      heading: t('home.calc.school'),
      help: t('home.calc.school.help'),
      rows: ASR_CHOICES.map(schoolRow),
    },
    fineTune: {
      heading: t('home.calc.fineTune'),
      adjust: { label: t('home.calc.adjust'), help: t('home.calc.adjust.help') },
      fajrShown: { label: t('settings.fajrEnd'), value: t(`settings.fajrEnd.${settings.fajrDisplayEnd}`) },
    },
    note: t('home.calc.note'),
  };
}

/** Names the method and the school in one line, and in another the place, with the masjid that the iqamahs are from. */
export function methodLine(settings: Settings, i18n: I18n, masjid = ''): { method: string; detail: string } {
  const place = placeLabel(settings, i18n);
  return {
    method: i18n.t('home.times.method', {
      method: i18n.t(`home.calc.method.${settings.method}`),
      school: i18n.t(`home.calc.school.${asrChoiceOf(settings.school)}`),
    }),
    detail: masjid ? i18n.t('home.times.for.iqamah', { place, masjid }) : i18n.t('home.times.for', { place }),
  };
}

export const placeLabel = ({ location }: Settings, { t }: I18n): string =>
  location.label || t('settings.location.custom');

/** The place's name. Adds that the times are shown on the phone's clock if the place has another. */
export const placeWithClock = (now: Date, settings: Settings, i18n: I18n): string => {
  const place = placeLabel(settings, i18n);
  return clockDiffers(settings.location.zone ?? '', now) ? i18n.t('clock.phone', { place }) : place;
};

/** As `placeWithClock`, for a single line: beside the words on the clock there is only room for the city. */
export const cityWithClock = (now: Date, settings: Settings, i18n: I18n): string => {
  const place = placeLabel(settings, i18n);
  const city = placeCity(place, i18n) ?? place;
  return clockDiffers(settings.location.zone ?? '', now) ? i18n.t('clock.phone', { place: city }) : place;
};

/** Calculates the day by another method and school, with the user's own corrections. Null if that isn't possible. */
export const eventsOr = (date: CivilDate, settings: Settings, method: Method, school: School) =>
  tryCalculate(() => dayEvents(date, { ...toCalcSettings(settings), method, school }));
