import { router, useIsFocused } from 'expo-router';
import { useEffect } from 'react';
import { watchTvs } from '@/core/home/deck';
import { type TvSnapshot, tvLines } from '@/core/home/tv-lines';
import { en, type TextKey } from '@/core/text/en';
import { tvTakesNow, tvTone } from '@/core/tv/status';
import { tvs } from '@/src/state/tvs';
import { useMinute } from '@/src/ui/clock';
import { useI18n } from '@/src/ui/i18n';
import { TvsTile } from './TvsTile';

/** The paired TVs and what they show. Asks them only while the user can see the answer. */
export function DeckTvs({ raised }: { raised: boolean }) {
  const i18n = useI18n();
  const { t } = i18n;
  const ids = tvs.use((known) =>
    known
      .pairings()
      .map(({ tv }) => tv)
      .join(' '),
  );
  const focused = useIsFocused();
  const now = useMinute();
  useEffect(() => {
    const paired = ids.split(' ').filter(Boolean);
    if (!watchTvs({ focused, raised, paired: paired.length })) return;
    const unwatch = paired.map((tv) => tvs.watch(tv));
    return () => {
      for (const each of unwatch) each();
    };
  }, [focused, raised, ids]);
  const lines = tvs.use((known) => {
    const seen = known.pairings().flatMap(({ tv }): TvSnapshot[] => {
      const view = known.view(tv);
      if (!view) return [];
      // The last state is still known of a TV that is off or shows another app.
      const isShowing = tvTakesNow(tvTone(view, now)) && view.state?.visible !== false;
      const via = isShowing ? view.via : 'none';
      return [{ ...view, via, tv, name: view.pairing.name }];
    });
    return tvLines(seen, i18n, (screen) =>
      `mode.${screen}` in en ? t(`mode.${screen}` as TextKey) : screen,
    );
  });
  if (!ids) return null;
  return (
    <TvsTile
      label={t('deck.tvs')}
      lines={lines}
      none={t('deck.tvs.none')}
      onPress={() => router.push('/tvs')}
    />
  );
}
