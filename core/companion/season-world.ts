import type { Settings } from '@/core/document/document';
import type { PersonRecords } from '@/core/document/records';
import { civilDateAt } from '@/core/prayer/civil-date';
import type { PrayerContext } from '@/core/prayer/context';
import type { I18n } from '@/core/text/i18n';
import { goodDayLine } from './counting';
import { isFastPaused } from './fast-records';
import { jumuahView } from './jumuah-view';
import { ramadanView } from './ramadan-view';
import { seasonal } from './season';
import { seasonCardView, type TimeRow } from './season-view';

type SeasonWorldView = {
  /** A greeting over the title, or "". */
  kicker: string;
  title: string;
  subtitle: string;
  /** In Ramadan the next end or beginning of the fast, or the next prayer. */
  hero: { label: string; time: string } | null;
  rows: Pick<TimeRow, 'label' | 'time'>[];
};

/** The season in the few words that the home's stage has room for; null out of season. */
export function seasonWorldView(
  context: PrayerContext,
  settings: Settings,
  i18n: I18n,
  person: PersonRecords,
): SeasonWorldView | null {
  const season = seasonal(context, settings);
  const joined = (...texts: string[]) => texts.filter(Boolean).join(i18n.t('card.separator'));
  if (season.which === 'jumuah') {
    const { title, subtitle, masjid } = jumuahView(context, settings, i18n);
    return { kicker: '', title, subtitle, hero: null, rows: masjid.rows };
  }
  if (season.which === 'ramadan') {
    const fastPaused = isFastPaused(context.at, settings, person);
    const { label, day, nights, goal, hero, tiles } = ramadanView(context, settings, i18n, fastPaused);
    return { kicker: label, title: day, subtitle: nights || goal, hero, rows: tiles };
  }
  if (season.which !== 'season') return null;
  const { title, subtitle, panel } = seasonCardView(context, settings, i18n, season);
  const fast = season.season === 'fasting' ? civilDateAt(season.fast.day) : null;
  const good = fast ? goodDayLine(fast, settings, person, i18n) : '';
  return { kicker: '', title, subtitle: joined(subtitle, good), hero: null, rows: panel.rows };
}
