import type { Settings } from '@/core/document/document';
import type { EidSession, EidVenue } from '@/core/document/masjid-times';
import { toCalcSettings } from '@/core/document/updaters';
import { masjidTimeOn } from '@/core/masjid/day';
import { directionsToAddress, directionsUrl } from '@/core/masjid/directions';
import { pointOf } from '@/core/masjid/directory';
import { withEffectiveMasjid } from '@/core/masjid/in-force';
import { reckoningOf } from '@/core/masjid/reckoning';
import { masjidTimeText } from '@/core/masjid/times-text';
import { addDays, civilDateAt, todayAt, toLocalDate } from '@/core/prayer/civil-date';
import type { PrayerContext } from '@/core/prayer/context';
import { dayEvents, tryCalculate } from '@/core/prayer/day';
import { type FastReason, hijriOf, isFeast } from '@/core/prayer/hijri';
import { SHORT_DATE } from '@/core/text/date-forms';
import type { TextKey } from '@/core/text/en';
import type { I18n } from '@/core/text/i18n';
import { eidName, eidPlaceLine, eidSessionName } from './eid';
import { dayAhead, hijriOn } from './ramadan';
import { type EidDay, eidOn, eidPrayerOn, eidSessionsOn, type SeasonState } from './season';

// What the season's card says on an Eid, on the days that lead to it and before a recommended fast.

/** `going` marks the Eid prayer that the user goes to, if there are several. */
export type TimeRow = { label: string; time: string; going?: boolean };
export type SeasonNote = { title: string; label: string; body: string; source: string };
export type EidPanelExtra = { place: string; address: string; directions: string | null };

export type SeasonCardView = {
  mode: string;
  title: string;
  subtitle: string;
  notes: SeasonNote[];
  panel: { title: string; rows: TimeRow[] };
  /** Where the Eid prayer is held, when that is not the masjid. */
  eid?: EidPanelExtra;
};

type Season = Extract<SeasonState, { which: 'season' }>;
type Input = { context: PrayerContext; settings: Settings; i18n: I18n };

/** The hadith behind each note. */
const SOURCES = {
  'season.deeds': 'Bukhari 969',
  'season.sacrifice': 'Muslim 1977',
  'season.arafahFast': 'Muslim 1162',
  'season.arafahDua': 'Tirmidhi 3585',
  'season.dates': 'Bukhari 953',
  'season.zakatFitr': 'Bukhari 1503',
  'season.prayerFirst': 'Bukhari 951',
  'season.tashreeq': 'Muslim 1141',
  'season.suhoor': 'Bukhari 1923',
  'season.fast.arafah': 'Muslim 1162',
  'season.fast.ashura': 'Muslim 1162',
  'season.fast.tasua': 'Muslim 1134',
  'season.fast.whiteDays': 'Abu Dawud 2449',
  'season.fast.monday': 'Tirmidhi 747',
  'season.fast.thursday': 'Tirmidhi 747',
} satisfies Partial<Record<TextKey extends `${infer Note}.body` ? Note : never, string>>;

export function seasonCardView(
  context: PrayerContext,
  settings: Settings,
  i18n: I18n,
  state: Season,
): SeasonCardView {
  const input = { context, settings, i18n };
  if (state.season === 'arafah') return arafahView(input);
  if (state.season === 'dhulHijjah') return tenDaysView(input);
  if (state.season === 'fasting') return fastingView(input, state.fast);
  return eidView(input, state.season);
}

/** The Hijri date of the place's day, in words. */
export const hijriText = ({ context, settings, i18n }: Input) =>
  i18n.hijri(toLocalDate(todayAt(context.at, settings)), reckoningOf(settings));

/** The times of an Eid's prayers: each of several with its name, or the single one. */
export function eidPanelRows(
  at: Date,
  sessions: readonly EidSession[],
  going: EidSession | null,
  i18n: I18n,
  settings: Settings,
): TimeRow[] {
  const day = todayAt(at, settings);
  const shown = sessions.length > 1 ? sessions : going ? [going] : [];
  return shown.map((session, index) => ({
    label: eidSessionName(shown, index, i18n),
    time: masjidTimeText(i18n, masjidTimeOn(day, session.prayer, settings), settings),
    ...(shown.length > 1 && { going: session === going }),
  }));
}

export function eidPanelExtra(going: EidSession | null, i18n: I18n): EidPanelExtra | null {
  if (!going?.venue) return null;
  return {
    place: `${eidPlaceLine(going.venue, i18n)} · ${i18n.t('eid.notMasjid')}`,
    address: going.venue.address,
    directions: eidTvDirections(going.venue),
  };
}

/** A short link, so that a TV can show it as a code to scan. */
export function eidTvDirections(venue: EidVenue): string | null {
  const point = pointOf(venue);
  const short = (degrees: number) => Number(degrees.toFixed(4));
  return point
    ? directionsUrl({ lat: short(point.lat), lng: short(point.lng) }, 'android')
    : directionsToAddress(venue.address, 'android');
}

function eidView({ context, settings, i18n }: Input, season: EidDay['season']): SeasonCardView {
  const { at, today } = context;
  const { t } = i18n;
  const isEve = at >= today.maghrib;
  const { day, probe } = dayAhead(at, settings, isEve ? 1 : 0);
  const inForce = withEffectiveMasjid(settings, probe);
  const eid = eidOn(probe, settings);
  const { sessions, going } = eid ? eidSessionsOn(eid, settings, probe) : { sessions: [], going: null };
  const extra = eidPanelExtra(going, i18n);
  const name = eidName({ occasion: season === 'eidFitr' ? 'fitr' : 'adha' }, i18n);
  const hijri = i18n.hijri(toLocalDate(day), reckoningOf(settings));
  const notes =
    season === 'eidFitr'
      ? (['season.dates', 'season.zakatFitr'] as const)
      : (['season.prayerFirst', 'season.tashreeq'] as const);
  return {
    mode: t('mode.eid'),
    title: isEve ? t('event.when.tomorrow', { event: name }) : t('season.eid.title'),
    subtitle: t('season.subtitle', {
      name: isEve ? i18n.dateWith(toLocalDate(day), { weekday: 'long' }) : name,
      hijri,
    }),
    notes: notes.map((key) => note(i18n, key)),
    panel: {
      title: inForce.friday.masjid || t(isEve ? 'season.tomorrowPanel' : 'season.today'),
      rows: [
        ...eidPanelRows(probe, sessions, going, i18n, inForce),
        ...(isEve ? [] : [{ label: i18n.prayer('dhuhr'), time: i18n.time(today.dhuhr) }]),
      ],
    },
    ...(extra && { eid: extra }),
  };
}

function arafahView({ context, settings, i18n }: Input): SeasonCardView {
  const { t } = i18n;
  const { day, probe } = dayAhead(context.at, settings, 1);
  const minute = eidPrayerOn(probe, settings);
  const inForce = withEffectiveMasjid(settings, probe);
  const prayer = minute === null ? null : masjidTimeOn(day, minute, inForce);
  return {
    mode: t('mode.arafah'),
    title: t('season.arafah.title'),
    subtitle: hijriText({ context, settings, i18n }),
    notes: [note(i18n, 'season.arafahFast'), note(i18n, 'season.arafahDua')],
    panel: {
      title: t('season.today'),
      rows: [
        { label: t('season.iftar'), time: i18n.time(context.today.maghrib) },
        { label: t('event.eidAdha'), time: t('season.tomorrow') },
        ...(prayer ? [{ label: t('season.eidPrayer'), time: masjidTimeText(i18n, prayer, inForce) }] : []),
      ],
    },
  };
}

function tenDaysView({ context, settings, i18n }: Input): SeasonCardView {
  const { t } = i18n;
  const today = todayAt(context.at, settings);
  const { day } = hijriOn(today, reckoningOf(settings));
  const dateOf = (hijriDay: number) => i18n.dateWith(toLocalDate(addDays(today, hijriDay - day)), SHORT_DATE);
  const hijri = hijriText({ context, settings, i18n });
  return {
    mode: t('mode.dhulHijjah'),
    title: t('season.tenDays.title'),
    subtitle: t('season.tenDays.subtitle', { hijri, day: i18n.number(day) }),
    notes: [note(i18n, 'season.deeds'), note(i18n, 'season.sacrifice')],
    panel: {
      title: t('season.ahead'),
      rows: [
        { label: t('event.arafah'), time: dateOf(9) },
        { label: t('event.eidAdha'), time: dateOf(10) },
      ],
    },
  };
}

function fastingView(
  { context, settings, i18n }: Input,
  { day, reason }: { day: Date; reason: FastReason },
): SeasonCardView {
  const { t } = i18n;
  const isToday = civilDateAt(day) === todayAt(context.at, settings);
  const times = tryCalculate(() => dayEvents(civilDateAt(day), toCalcSettings(settings)));
  return {
    mode: t('mode.fasting'),
    title: t(isToday ? 'season.fasting.titleToday' : 'season.fasting.title'),
    subtitle: t('season.subtitle', {
      name: i18n.dateWith(day, { weekday: 'long' }),
      hijri: i18n.hijri(day, reckoningOf(settings)),
    }),
    notes: [fastNote(reason, day, settings, i18n), note(i18n, 'season.suhoor')],
    panel: {
      title: t(isToday ? 'season.today' : 'season.tomorrowPanel'),
      rows: times
        ? [
            { label: t('season.suhoorEnds'), time: i18n.time(times.fajr) },
            { label: t('season.iftar'), time: i18n.time(times.maghrib) },
          ]
        : [],
    },
  };
}

/** In Dhu al-Hijjah the 13th is a feast day, which leaves two white days to fast. */
function fastNote(reason: FastReason, day: Date, settings: Settings, i18n: I18n): SeasonNote {
  const why = note(i18n, `season.fast.${reason}`);
  const isShort = reason === 'whiteDays' && isFeast({ ...hijriOf(day, reckoningOf(settings)), day: 13 });
  return isShort ? { ...why, label: i18n.t('season.fast.whiteDays.label.afterEid') } : why;
}

const note = ({ t }: I18n, key: keyof typeof SOURCES): SeasonNote => ({
  title: t(`${key}.title`),
  label: t(`${key}.label`),
  body: t(`${key}.body`),
  source: SOURCES[key],
});
