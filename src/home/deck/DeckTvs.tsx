import { router, useIsFocused } from 'expo-router';
import { useEffect } from 'react';
import { watchTvs } from '@/core/home/deck';
import { tvLines } from '@/core/tv/home-lines';
import { tvs } from '@/src/state/tvs';
import { useMinute } from '@/src/ui/clock';
import { useI18n } from '@/src/ui/i18n';
import { TvsTile } from './TvsTile';

/** The paired TVs and what they show. Asks them only while the user can see the answer. */
export function DeckTvs({ raised }: { raised: boolean }) {
  const i18n = useI18n();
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
    const views = known.pairings().flatMap(({ tv }) => known.view(tv) ?? []);
    return tvLines(views, now, i18n);
  });
  if (!ids) return null;
  return (
    <TvsTile
      label={i18n.t('deck.tvs')}
      lines={lines}
      none={i18n.t('deck.tvs.none')}
      onPress={() => router.push('/tvs')}
    />
  );
}
