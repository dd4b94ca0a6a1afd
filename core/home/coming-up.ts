import type { Settings } from '@/core/document/document';
import { calendarCardView, calendarToday } from '@/core/stage/calendar';
import type { I18n } from '@/core/text/i18n';
import { comingEvents } from './deck';
import { homeJumuahCard } from './masjid';

export type ComingCard = {
  icon: 'taraweeh' | 'qiyam';
  title: string;
  detail: string;
  gold: boolean;
  opens: '/season' | '/masjid' | '/calendar';
};

const EVENTS_LOOKED_AT = 4;
export const COMING_CARDS_MAX = 5;

/** What the days ahead hold: the next Friday, and then the days of the Hijri calendar. */
export function comingCards(now: Date, settings: Settings, i18n: I18n): ComingCard[] {
  const { known, ...jumuah } = homeJumuahCard(now, settings, i18n);
  const { events } = calendarCardView(
    now,
    settings.hijriAdjustDays,
    i18n,
    EVENTS_LOOKED_AT,
    calendarToday(now, settings),
  );
  const cards: ComingCard[] = [
    { icon: 'taraweeh', ...jumuah, gold: true, opens: known ? '/season' : '/masjid' },
    ...comingEvents(events, { which: null, hold: false }).map(({ title, detail }) => ({
      ...({ icon: 'qiyam', title, detail, gold: false, opens: '/calendar' } as const),
    })),
  ];
  return cards.slice(0, COMING_CARDS_MAX);
}
