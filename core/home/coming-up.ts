import { jumuahView } from '@/core/companion/jumuah-view';
import { ramadanView } from '@/core/companion/ramadan-view';
import { type SeasonState, seasonal } from '@/core/companion/season';
import { seasonCardView } from '@/core/companion/season-view';
import type { Settings } from '@/core/document/document';
import { prayersAt } from '@/core/document/updaters';
import { jumuahSessions } from '@/core/masjid/jumuah';
import { reckoningOf } from '@/core/masjid/reckoning';
import type { PrayerContext } from '@/core/prayer/context';
import { tryCalculate } from '@/core/prayer/day';
import { calendarCardView, calendarToday } from '@/core/stage/calendar';
import type { I18n } from '@/core/text/i18n';
import { comingEvents } from './deck';
import { fridayLine } from './hero';
import { homeJumuahCard } from './masjid';

type ComingCard = {
  icon: 'taraweeh' | 'isha' | 'qiyam';
  title: string;
  detail: string;
  gold: boolean;
  /** Adds buttons to read and to hear Friday's surah. */
  kahf?: boolean;
  opens: '/season' | '/season?of=friday' | '/masjid' | '/calendar';
};

const EVENTS_LOOKED_AT = 4;
const COMING_CARDS_MAX = 5;

/** The cards under "Coming up": the current season, the next Friday, then events of the Hijri calendar. */
export function comingCards(now: Date, settings: Settings, i18n: I18n, fastPaused = false): ComingCard[] {
  const context = tryCalculate(() => prayersAt(now, settings));
  const season: SeasonState = context ? seasonal(context, settings) : { which: null, hold: false };
  const { events } = calendarCardView(
    now,
    reckoningOf(settings),
    i18n,
    EVENTS_LOOKED_AT,
    calendarToday(now, settings),
  );
  const cards: ComingCard[] = [
    ...(context ? seasonCards(season, context, settings, i18n, fastPaused) : []),
    fridayCard(season, context, settings, now, i18n),
    ...comingEvents(events, season).map(({ title, detail }) => ({
      ...({ icon: 'qiyam', title, detail, gold: false, opens: '/calendar' } as const),
    })),
  ];
  return cards.slice(0, COMING_CARDS_MAX);
}

function seasonCards(
  season: SeasonState,
  context: PrayerContext,
  settings: Settings,
  i18n: I18n,
  fastPaused: boolean,
): ComingCard[] {
  const card = { gold: true, opens: '/season' } as const;
  if (season.which === 'season') {
    const { title, subtitle } = seasonCardView(context, settings, i18n, season);
    return [{ ...card, icon: 'qiyam', title, detail: subtitle }];
  }
  if (season.which !== 'ramadan') return [];
  const { day, hero, nights } = ramadanView(context, settings, i18n, fastPaused);
  const detail = hero ? `${hero.label} ${hero.time}` : nights;
  return [{ ...card, icon: 'isha', title: day, detail }];
}

function fridayCard(
  { which }: SeasonState,
  context: PrayerContext | null,
  settings: Settings,
  now: Date,
  i18n: I18n,
): ComingCard {
  const { title, detail, known } = homeJumuahCard(now, settings, i18n);
  const times = known && context && which === 'jumuah' ? fridayTimes(context, settings, i18n) : '';
  return {
    icon: 'taraweeh',
    title,
    detail: times || detail,
    gold: true,
    kahf: true,
    opens: known ? '/season?of=friday' : '/masjid',
  };
}

/** The masjid's times on a Friday. Of several sessions the next one: the card has no room for all. */
function fridayTimes(context: PrayerContext, settings: Settings, i18n: I18n): string {
  if (jumuahSessions(context, settings).length > 1) return fridayLine({ context, settings, i18n });
  const { rows } = jumuahView(context, settings, i18n).masjid;
  return rows.map(({ label, time }) => `${label} ${time}`).join(' · ');
}
