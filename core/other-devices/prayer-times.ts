import type { Settings } from '@/core/document/document';
import { placeLabel } from '@/core/home/calculation';
import { homeIqamahAt } from '@/core/masjid/congregation';
import { placeDateAt } from '@/core/prayer/civil-date';
import type { PrayerContext, PrayerStart } from '@/core/prayer/context';
import { hijriDisplayDate, placeDay } from '@/core/prayer/hijri';
import type { I18n } from '@/core/text/i18n';
import { formatTimeWithCity } from '@/core/text/zone-times';

const ROWS = ['fajr', 'sunrise', 'dhuhr', 'asr', 'maghrib', 'isha'] as const;

export type PrayerTimesRow = {
  icon: (typeof ROWS)[number] | 'qiyam';
  label: string;
  time: string;
  iqamah: string;
  tag: string;
  classes: ('is-secondary' | 'is-now' | 'is-next' | 'is-past' | 'is-voluntary')[];
};

export type PrayerTimesView = {
  dateLine: string;
  meta: string;
  rows: PrayerTimesRow[];
  night: PrayerTimesRow[];
  /** The headings are "" when no prayer has an iqamah. */
  iqamahHeading: string;
  timeHeading: string;
};

/** The day's prayers as a table, with the night after it. */
export function prayerTimesView(
  context: PrayerContext,
  settings: Settings,
  i18n: I18n,
  hijriAdjust = 0,
): PrayerTimesView {
  const { t } = i18n;
  const { at } = context;
  const zone = settings.location.zone ?? '';
  const rows = ROWS.map((name) => timesRow(name, context, settings, i18n));
  const hasIqamah = rows.some(({ iqamah }) => iqamah);
  return {
    dateLine: t('times.dateLine', {
      hijri: i18n.hijri(hijriDisplayDate(at, settings), hijriAdjust),
      date: i18n.date(placeDay(at, zone)),
    }),
    meta: t('times.meta', {
      location: placeLabel(settings, i18n),
      method: t(`settings.method.${settings.method}`),
      school: t(`settings.school.${settings.school}`),
    }),
    rows,
    night: nightRows(context, zone, i18n),
    iqamahHeading: hasIqamah ? t('times.iqamah') : '',
    timeHeading: hasIqamah ? t('times.begins') : '',
  };
}

function timesRow(
  name: (typeof ROWS)[number],
  context: PrayerContext,
  settings: Settings,
  i18n: I18n,
): PrayerTimesRow {
  const { at, current, next, today } = context;
  const start = today[name];
  const isIts = (prayer: PrayerStart | null) =>
    prayer?.prayer === name && Number(prayer.start) === Number(start);
  const row: PrayerTimesRow = {
    icon: name,
    label: i18n.prayer(name),
    time: i18n.time(start),
    iqamah: '',
    tag: '',
    classes: [],
  };
  if (name === 'sunrise')
    return { ...row, classes: start < at ? ['is-secondary', 'is-past'] : ['is-secondary'] };

  const stand = homeIqamahAt(name, start, settings);
  const iqamah = stand ? formatTimeWithCity(i18n, stand.at, stand.zone) : '';
  if (isIts(current)) return { ...row, iqamah, tag: i18n.t('times.tag.now'), classes: ['is-now'] };
  if (isIts(next)) {
    const duration = i18n.duration(Number(start) - Number(at)).toUpperCase();
    return { ...row, iqamah, tag: i18n.t('times.tag.in', { duration }), classes: ['is-next'] };
  }
  return { ...row, iqamah, classes: start < at ? ['is-past'] : [] };
}

/** The night prayer and, before midnight, tomorrow's fajr. */
function nightRows({ at, night }: PrayerContext, zone: string, { t, time, prayer }: I18n): PrayerTimesRow[] {
  const inLastThird = at >= night.lastThird && at < night.end;
  const qiyam: PrayerTimesRow = {
    icon: 'qiyam',
    label: t('times.qiyamLabel'),
    time: time(night.lastThird),
    iqamah: '',
    tag: t(inLastThird ? 'times.tag.lastThirdNow' : 'times.tag.lastThird'),
    classes: ['is-voluntary'],
  };
  if (placeDateAt(night.end, zone) === placeDateAt(at, zone)) return [qiyam];
  const fajr: PrayerTimesRow = {
    icon: 'fajr',
    label: prayer('fajr'),
    time: time(night.end),
    iqamah: '',
    tag: t('times.tag.tomorrow'),
    classes: ['is-secondary'],
  };
  return [qiyam, fajr];
}
