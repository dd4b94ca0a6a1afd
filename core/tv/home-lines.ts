import { en, type TextKey } from '@/core/text/en';
import type { I18n, PrayerName } from '@/core/text/i18n';
import type { TvState } from './messages';
import { type TvView, tvTakesNow, tvTone } from './status';

/** `on`: the TV can be reached and shows the app. */
export type TvLine = { name: string; detail: string; on: boolean };

/** The home's lines about the paired TVs: what each shows, or when it was last seen. */
export const tvLines = (views: readonly TvView[], now: Date, i18n: I18n): TvLine[] =>
  views.map((view) => {
    const { pairing, via, seenAt, state } = view;
    const name = state?.name || pairing.name || pairing.tv;
    // The last state is still known of a TV that is off or shows another app.
    const on = via !== 'none' && tvTakesNow(tvTone(view, now)) && state?.visible !== false;
    if (!state || !on) {
      const seen = seenAt && i18n.t('deck.tvs.lastSeen', { time: i18n.time(new Date(seenAt)) });
      return { name, detail: seen || i18n.t('deck.tvs.away'), on: false };
    }
    return { name, detail: doing(state, i18n), on };
  });

function doing({ adhan, quran, screen = 'home' }: TvState, { t, prayer }: I18n): string {
  if (adhan) return t('deck.tvs.adhan', { prayer: prayer(adhan.prayer as PrayerName) });
  if (quran?.playing) return t('deck.tvs.playing');
  const key = `mode.${screen}`;
  return t('deck.tvs.showing', { screen: key in en ? t(key as TextKey) : screen });
}
