import { router, useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { tvLine } from '@/core/tv/status';
import { tvs, useTvsLoaded } from '@/src/state/tvs';
import { useMinute } from '@/src/ui/clock';
import { useI18n } from '@/src/ui/i18n';
import { RowsPage } from '@/src/ui/RowsPage';
import { LeadText, NavRow, RowGroup } from '@/src/ui/rows';

/** Lists the paired TVs, and leads to pairing another one. */
export function TvsScreen() {
  const i18n = useI18n();
  const { t } = i18n;
  const now = useMinute();
  const ids = tvs.use((registry) =>
    registry
      .pairings()
      .map(({ tv }) => tv)
      .join(' '),
  );
  useFocusEffect(
    useCallback(() => {
      const watches = ids.split(' ').map((tv) => tvs.watch(tv));
      return () => {
        for (const unwatch of watches) unwatch();
      };
    }, [ids]),
  );
  const isLoaded = useTvsLoaded();
  const rows = tvs.use((registry) =>
    registry.pairings().map(({ tv, name }) => {
      const view = registry.view(tv);
      return { tv, name, line: view ? tvLine(view, now, i18n).text : '' };
    }),
  );
  return (
    <RowsPage title={t('tvs.title')} testID="tvs">
      {isLoaded && rows.length === 0 && <LeadText>{t('tvs.none')}</LeadText>}
      {rows.length > 0 && (
        <RowGroup>
          {rows.map(({ tv, name, line }) => (
            <NavRow
              key={tv}
              icon="tv"
              title={name}
              sub={line}
              onPress={() => router.push({ pathname: '/tvs/[tv]', params: { tv } })}
              testID={`tvs.${tv}`}
            />
          ))}
        </RowGroup>
      )}
      <RowGroup>
        <NavRow
          icon="link"
          title={t('tvs.pair')}
          sub={t('tvs.pair.help')}
          onPress={() => router.push('/tvs/pair')}
          testID="tvs.pair"
        />
      </RowGroup>
    </RowsPage>
  );
}
