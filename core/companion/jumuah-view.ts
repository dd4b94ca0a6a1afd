import type { Settings } from '@/core/document/document';
import { prayersAt } from '@/core/document/updaters';
import { withEffectiveMasjid } from '@/core/masjid/in-force';
import { jumuahSessionName, jumuahSessions } from '@/core/masjid/jumuah';
import { daysToFriday, todayAt, toLocalDate } from '@/core/prayer/civil-date';
import type { PrayerContext } from '@/core/prayer/context';
import { tryCalculate } from '@/core/prayer/day';
import { verseReference } from '@/core/quran/reference';
import type { I18n } from '@/core/text/i18n';
import { formatTimeWithCity } from '@/core/text/zone-times';
import { COMPANION } from './content';
import { dayAhead } from './ramadan';
import { hijriText, type TimeRow } from './season-view';

export type JumuahView = {
  title: string;
  subtitle: string;
  kahf: { title: string; label: string; body: string };
  salawat: { title: string; label: string; body: string; reference: string };
  masjid: { title: string; rows: TimeRow[] };
};

/** The page for Friday: Al-Kahf, salawat and the masjid's times. */
export function jumuahView(context: PrayerContext, settings: Settings, i18n: I18n): JumuahView {
  const { t } = i18n;
  const { verse, meaning } = COMPANION.salawat;
  return {
    title: t('jumuah.title'),
    subtitle: hijriText({ context, settings, i18n }),
    kahf: { title: t('jumuah.kahf'), label: t('jumuah.reminder'), body: t('jumuah.kahfBody') },
    salawat: {
      title: t('jumuah.salawat'),
      label: t('jumuah.salawatLabel'),
      body: meaning,
      reference: verseReference(verse, i18n),
    },
    masjid: {
      title: withEffectiveMasjid(settings, context.at).friday.masjid || t('jumuah.masjidDefault'),
      rows: jumuahRows(context, settings, i18n),
    },
  };
}

export function comingJumuahTitle(inDays: number, { t, count }: I18n): string {
  if (inDays === 0) return t('home.jumuah.today');
  return inDays === 1 ? t('home.jumuah.tomorrow') : t('home.jumuah.in', { days: count('day', inDays) });
}

/** The page for the coming Friday, on the other days of the week. */
export function comingJumuahView(context: PrayerContext, settings: Settings, i18n: I18n): JumuahView {
  const { t } = i18n;
  const inDays = daysToFriday(todayAt(context.at, settings));
  if (inDays === 0) return jumuahView(context, settings, i18n);
  const { day, probe } = dayAhead(context.at, settings, inDays);
  const friday = tryCalculate(() => prayersAt(probe, settings)) ?? context;
  const { subtitle: hijri, kahf, ...view } = jumuahView(friday, settings, i18n);
  return {
    ...view,
    title: comingJumuahTitle(inDays, i18n),
    subtitle: t('season.subtitle', { name: i18n.date(toLocalDate(day)), hijri }),
    kahf: { ...kahf, body: t('jumuah.kahfBody.ahead') },
  };
}

/** The khutbah and the prayer of each session, as far as the masjid tells them apart. */
function jumuahRows(context: PrayerContext, settings: Settings, i18n: I18n): TimeRow[] {
  const { t } = i18n;
  if (withEffectiveMasjid(settings, context.at).friday.sessions.length === 0) {
    return [{ label: i18n.prayer('dhuhr'), time: i18n.time(context.today.dhuhr) }];
  }
  const sessions = jumuahSessions(context, settings);
  return sessions.flatMap(({ khutbah, prayer, prayerSet, zone }, index) => {
    const session = jumuahSessionName(sessions, index, i18n);
    const rows: TimeRow[] = [];
    if (khutbah) {
      const label = session ? t('jumuah.sessionKhutbah', { session }) : t('jumuah.khutbah');
      rows.push({ label, time: formatTimeWithCity(i18n, khutbah, zone) });
    }
    if (prayerSet || !khutbah || sessions.length === 1) {
      const label = session ? t('jumuah.sessionPrayer', { session }) : t('jumuah.prayer');
      rows.push({ label, time: formatTimeWithCity(i18n, prayer, zone) });
    }
    return rows;
  });
}
