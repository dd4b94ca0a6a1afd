import type { Settings } from '@/core/document/document';
import type { PrayerContext } from '@/core/prayer/context';
import type { I18n } from '@/core/text/i18n';
import { comingJumuahView, type JumuahView, jumuahView } from './jumuah-view';
import { type RamadanView, ramadanView } from './ramadan-view';
import { seasonal } from './season';
import { type SeasonCardView, seasonCardView } from './season-view';

type SeasonPage =
  | { kind: 'ramadan'; title: string; view: RamadanView }
  | { kind: 'season'; title: string; view: SeasonCardView }
  | { kind: 'jumuah'; title: string; view: JumuahView };

type SeasonPageOptions = {
  /** The coming Friday, whatever season it is. */
  friday?: boolean;
  fastPaused?: boolean;
};

/** What the season's own screen shows now. On a day without a season that is the coming Friday. */
export function seasonPage(
  context: PrayerContext,
  settings: Settings,
  i18n: I18n,
  { friday = false, fastPaused }: SeasonPageOptions = {},
): SeasonPage {
  const season = friday ? { which: null } : seasonal(context, settings);
  if (season.which === 'ramadan') {
    const view = ramadanView(context, settings, i18n, fastPaused);
    return { kind: 'ramadan', title: i18n.t('mode.ramadan'), view };
  }
  if (season.which === 'season') {
    const view = seasonCardView(context, settings, i18n, season);
    return { kind: 'season', title: view.mode, view };
  }
  const view = (season.which === 'jumuah' ? jumuahView : comingJumuahView)(context, settings, i18n);
  return { kind: 'jumuah', title: i18n.t('mode.jumuah'), view };
}
