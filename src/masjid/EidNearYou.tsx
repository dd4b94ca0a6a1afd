import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { eidNearShows, eidNearYou } from '@/core/companion/eid-near';
import { distancesFrom, type MeasureOrigin } from '@/core/masjid/distance';
import { yourMasjids } from '@/core/masjid/your-masjids';
import { useView } from '@/src/state/use-view';
import { useI18n } from '@/src/ui/i18n';
import { Panel } from '@/src/ui/Panel';
import { useMasjidPack } from './directory';
import { Heading, Note, SlimRow } from './parts';

/** Where the user's masjids pray the coming Eid. */
export function EidNearYou({ origin }: { origin: MeasureOrigin }) {
  const { t } = useI18n();
  const { pack } = useMasjidPack();
  const rows = useView(
    (now, settings, i18n) => {
      if (!origin.point || !eidNearShows(now, settings)) return [];
      const distances = distancesFrom(origin, settings, pack, i18n);
      return eidNearYou(yourMasjids(settings, now), origin.point, now, settings, i18n).map((row) => ({
        ...row,
        distance: distances.text(row.km),
      }));
    },
    [origin, pack],
  );
  if (rows.length === 0) return null;
  return (
    <View testID="mtab.eidNear" style={[styles.part, styles.eid]}>
      <Heading gold>{t('eid.near.title')}</Heading>
      <Panel>
        {rows.map(({ key, title, detail, distance }) => (
          <SlimRow
            key={`${key} ${title}`}
            name={title}
            line={detail}
            distance={distance}
            onPress={() => router.push({ pathname: '/masjid-page', params: { key } })}
          />
        ))}
      </Panel>
      <Note>{t('eid.near.note')}</Note>
    </View>
  );
}

const styles = StyleSheet.create({
  part: { gap: 14 },
  eid: { marginBottom: 12 },
});
