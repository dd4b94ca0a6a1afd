import { StyleSheet, View } from 'react-native';
import { formPoint, type MasjidAddFields } from '@/core/masjid/add-form';
import { cityLine, type DirectoryMasjid, duplicateMasjids } from '@/core/masjid/directory';
import { distanceText, usesMiles } from '@/core/masjid/distance';
import { joinWithDots } from '@/core/masjid/times-text';
import { Text } from '@/src/platform/text';
import { settings } from '@/src/state/settings';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { Glass } from '@/src/ui/Glass';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { useMasjidPack } from './directory';

type KnownMasjidsProps = { fields: MasjidAddFields; onKnown: (masjid: DirectoryMasjid) => void };

/** Masjids that the directory already has at this place. */
export function KnownMasjids({ fields, onKnown }: KnownMasjidsProps) {
  const i18n = useI18n();
  const { t } = i18n;
  const { pack } = useMasjidPack();
  const point = formPoint(fields);
  const hits = pack && point ? duplicateMasjids(pack, point) : [];
  if (hits.length === 0) return null;
  const miles = usesMiles(pack, settings.read().location);
  return (
    <Glass strip style={styles.box}>
      <Text style={text.name}>{t('masjidAdd.dup.title')}</Text>
      {hits.map(({ masjid, km }) => (
        <View key={masjid.id} style={styles.line}>
          <View style={styles.grow}>
            <Text style={text.smallName}>{masjid.name}</Text>
            <Text style={text.help}>
              {joinWithDots([
                cityLine(masjid),
                t('masjidAdd.dup.away', { distance: distanceText(i18n, km, miles) }),
              ])}
            </Text>
          </View>
          <SmallButton
            label={t('masjidAdd.dup.this')}
            accessibilityLabel={`${t('masjidAdd.dup.this')}: ${masjid.name}`}
            onPress={() => onKnown(masjid)}
          />
        </View>
      ))}
      <Text style={text.help}>{t('masjidAdd.dup.else')}</Text>
    </Glass>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  grow: { flex: 1 },
  box: { gap: 10, padding: 16 },
});
