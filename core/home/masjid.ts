import { comingJumuahTitle } from '@/core/companion/jumuah-view';
import { dayAhead } from '@/core/companion/ramadan';
import type { Settings } from '@/core/document/document';
import { hasMasjid } from '@/core/document/masjid';
import { masjidTimeOn } from '@/core/masjid/day';
import { type EffectiveMasjid, effectiveMasjid, withEffectiveMasjid } from '@/core/masjid/in-force';
import { reckoningOf } from '@/core/masjid/reckoning';
import { masjidTimeText } from '@/core/masjid/times-text';
import { daysToFriday, todayAt, toLocalDate } from '@/core/prayer/civil-date';
import type { PrayerContext } from '@/core/prayer/context';
import { hijriOf } from '@/core/prayer/hijri';
import { eventView } from '@/core/stage/calendar';
import type { I18n } from '@/core/text/i18n';
import { type HomeDay, homeDay } from './day';

export type HomeMasjid = {
  has: boolean;
  /** "Your masjid" if it has no name, "" without a masjid. */
  name: string;
  /** Kilometres to the user's masjid, if it is out of reach. */
  away: number | null;
  prompt: MasjidPrompt | null;
};

export type MasjidPrompt = { kind: 'noIqamah' | 'choose'; title: string; detail: string };

/** `known`: the detail is the masjid's own time. */
export type JumuahCard = { title: string; detail: string; known: boolean };

/** The masjid that the home names, and what to ask the user about it. */
export function homeMasjidView(
  context: PrayerContext,
  settings: Settings,
  i18n: I18n,
  day?: HomeDay,
): HomeMasjid {
  const inForce = effectiveMasjid(settings, context.at);
  const name = homeMasjidName(inForce, settings, i18n);
  const has = name !== '';
  const { away } = inForce;
  if (away !== null || (has && (day ?? homeDay(context, settings)).hasIqamah))
    return { has, name, away, prompt: null };

  const { t } = i18n;
  const masjid = ownName(inForce);
  const prompt: MasjidPrompt = has
    ? {
        kind: 'noIqamah',
        title: masjid ? t('home.masjid.noIqamah', { masjid }) : t('home.masjid.noIqamah.unnamed'),
        detail: t('home.masjid.noIqamah.help'),
      }
    : { kind: 'choose', title: t('home.masjid.choose'), detail: t('home.masjid.choose.help') };
  return { has, name, away, prompt };
}

/** The coming Friday, with the masjid's first session where it is known. */
export function homeJumuahCard(now: Date, settings: Settings, i18n: I18n): JumuahCard {
  const inDays = daysToFriday(todayAt(now, settings));
  // By then a masjid that is followed for today only is no longer in force.
  const { day: friday, probe } = dayAhead(now, settings, inDays);
  const inForce = effectiveMasjid(settings, probe);
  const masjid = homeMasjidName(inForce, settings, i18n);
  const title = comingJumuahTitle(inDays, i18n);

  if (!masjid) {
    const date = toLocalDate(friday);
    const hijri = hijriOf(date, reckoningOf(settings));
    const event = { id: 'jumuah', date, end: date, hijri, inDays, underway: false } as const;
    return { title, detail: eventView(event, i18n, reckoningOf(settings)).detail, known: false };
  }
  const [session] = inForce.friday.sessions;
  const minute = session?.khutbah ?? session?.prayer ?? null;
  if (minute === null) return { title, detail: i18n.t('home.jumuah.unknown', { masjid }), known: false };
  const own = withEffectiveMasjid(settings, probe);
  const time = masjidTimeText(i18n, masjidTimeOn(friday, minute, own), own);
  return { title, detail: i18n.t('home.jumuah.at', { time, masjid }), known: true };
}

/** The name that the masjid in force goes by, or "". */
const ownName = ({ name, masjid }: EffectiveMasjid): string => name || masjid.source?.name || '';

/** "" without a masjid, and while the user's own is out of reach. */
export function homeMasjidName(inForce: EffectiveMasjid, settings: Settings, { t }: I18n): string {
  if (inForce.away !== null) return '';
  return ownName(inForce) || (inForce.today || hasMasjid(settings) ? t('masjid.yours') : '');
}
