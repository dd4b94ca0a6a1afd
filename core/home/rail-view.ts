import type { Settings } from '@/core/document/document';
import type { PrayerContext } from '@/core/prayer/context';
import { FARD, type FardPrayer } from '@/core/prayer/terms';
import { railPosition, type SlotState } from '@/core/stage/timeline';
import type { I18n } from '@/core/text/i18n';
import type { HomeDay } from './day';

export type RailSlot = {
  prayer: FardPrayer;
  name: string;
  time: string;
  /** "" if it has none. */
  iqamah: string;
  state: SlotState;
  /** Like the state, but last night's isha is still lit after midnight. */
  gem: SlotState;
};

/** The day as a line from fajr, at 0, to isha, at 1. */
export type RailView = {
  progress: number;
  slots: RailSlot[];
  /** Whether a row of iqamah times stands under the prayers'. */
  iqamahs: boolean;
  sunrise: { at: number; time: string; past: boolean };
  fast: RailFast | null;
};

/** Where the fast begins and ends, how far it has come, and the names of its ends. */
export type RailFast = { from: number; to: number; lit: number; start: string; end: string };

export function railView(
  context: PrayerContext,
  day: HomeDay,
  settings: Settings,
  i18n: I18n,
  fasting: boolean,
): RailView {
  const { at, today } = context;
  const progress = railPosition(context, at);
  const [from, to] = [today.fajr, today.maghrib].map((end) => railPosition(context, end));
  const stateOf = (prayer: FardPrayer): SlotState => {
    if (day.cur === prayer && !day.before) return 'on';
    if (today[prayer] <= at && !day.before) return 'past';
    return day.next === prayer ? 'next' : '';
  };
  return {
    progress,
    slots: FARD.map((prayer) => {
      const stand = day.iqamah[prayer];
      const state = stateOf(prayer);
      return {
        prayer,
        name: i18n.prayer(prayer),
        time: i18n.clockTime(today[prayer]),
        iqamah: stand ? i18n.clockTime(stand.at) : '',
        state,
        gem: day.cur === prayer ? 'on' : state,
      };
    }),
    // The rail has no room to say that those times are shown on another clock.
    iqamahs: settings.ambient.railIqamah && day.hasIqamah && !day.otherClock,
    sunrise: {
      at: railPosition(context, today.sunrise),
      time: i18n.clockTime(today.sunrise),
      past: !day.before && at >= today.sunrise,
    },
    fast: fasting
      ? {
          from,
          to,
          lit: Math.min(to, Math.max(from, progress)),
          start: i18n.t('home.step.suhoorEnds'),
          end: i18n.t('home.step.iftar'),
        }
      : null,
  };
}
