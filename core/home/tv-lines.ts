import type { I18n, PrayerName } from '@/core/text/i18n';

/** What the home knows of a paired TV. */
export type TvSnapshot = {
  tv: string;
  /** The name that it was given when it was paired. */
  name: string;
  /** How it can be reached. */
  via: string;
  seenAt: string | null;
  state: {
    name?: string;
    screen?: string;
    adhan?: { prayer: string } | null;
    quran?: { playing: boolean } | null;
  } | null;
};

/** `on`: the TV can be reached and has sent its state. */
export type TvLine = { name: string; detail: string; on: boolean };

export const tvLines = (
  views: readonly TvSnapshot[],
  i18n: I18n,
  screenName: (screen: string) => string,
): TvLine[] =>
  views.map(({ tv, name, via, seenAt, state }) => {
    const line = { name: state?.name || name || tv, on: !!state && via !== 'none' };
    if (!state || !line.on) {
      const seen = seenAt && i18n.t('deck.tvs.lastSeen', { time: i18n.time(new Date(seenAt)) });
      return { ...line, detail: seen || i18n.t('deck.tvs.away') };
    }
    if (state.adhan) {
      const prayer = i18n.prayer(state.adhan.prayer as PrayerName);
      return { ...line, detail: i18n.t('deck.tvs.adhan', { prayer }) };
    }
    if (state.quran?.playing) return { ...line, detail: i18n.t('deck.tvs.playing') };
    return { ...line, detail: i18n.t('deck.tvs.showing', { screen: screenName(state.screen ?? 'home') }) };
  });
