import { StyleSheet, View } from 'react-native';
import type { DirectoryMasjid } from '@/core/masjid/directory';
import { masjidServiceGroups } from '@/core/masjid/services';
import { Text } from '@/src/platform/text';
import { toast } from '@/src/state/toast';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

type Props = {
  entry: DirectoryMasjid | null;
  /** When the directory read it, or "". */
  sourceDate: string;
  onRight: () => void;
  onMissing: () => void;
};

/** What a masjid offers, as far as the directory knows. */
export function ServiceGroups({ entry, sourceDate, onRight, onMissing }: Props) {
  const { t } = useI18n();
  const source = sourceDate
    ? t('mtab.service.source', { date: sourceDate })
    : t('mtab.service.source.undated');
  const groups = entry ? masjidServiceGroups(entry) : [];
  return (
    <View style={styles.part}>
      {groups.length === 0 && <Text style={text.detail}>{t('mtab.service.nothing')}</Text>}
      {groups.map(({ group, items }) => (
        <View key={group} style={styles.group}>
          <Text style={[text.label, { color: color.cream2 }]}>{t(`mtab.group.${group}`)}</Text>
          <View style={styles.items}>
            {items.map((item) => (
              <SmallButton
                key={item}
                kind="quiet"
                label={t(item === 'jumuah' ? 'mtab.service.jumuah' : `facility.${item}`)}
                icon={item === 'jumuah' ? 'masjid' : item}
                onPress={() => toast(source, 4000)}
              />
            ))}
          </View>
        </View>
      ))}
      <View style={styles.items}>
        {groups.length > 0 && <SmallButton label={t('mtab.service.right')} onPress={onRight} />}
        <SmallButton label={t('mtab.service.missing')} onPress={onMissing} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  part: { gap: 18 },
  group: { gap: 10 },
  items: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
});
