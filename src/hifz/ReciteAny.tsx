import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { rangeLabel } from '@/core/hifz/texts';
import { reckoningOf } from '@/core/masjid/reckoning';
import { ramadanDay } from '@/core/prayer/hijri';
import { Text } from '@/src/platform/text';
import { useView } from '@/src/state/use-view';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { hifz } from './hifz';
import { LinkRow } from './LinkRow';
import { Badge, Divider, hifzStrip } from './parts';

const SESSIONS_SHOWN = 2;

/** Recitation outside the lessons: the app checks any portion, or follows a recitation that the user hears. */
export function ReciteAny() {
  const i18n = useI18n();
  const { t, number, date } = i18n;
  const ramadan = useView((now, settings) => ramadanDay(now, reckoningOf(settings)) !== null);
  const sessions = hifz.use(({ sessions }) => sessions.slice(0, SESSIONS_SHOWN));
  const season = ramadan ? 'ramadan' : 'year';
  const follow = (
    <LinkRow
      icon="ear"
      name={t(`hifzR2.tara.${season}.name`)}
      detail={t(`hifzR2.tara.${season}.detail`)}
      gold={ramadan}
      onPress={() => router.push('/listen')}
    />
  );
  return (
    <View>
      <Divider>{t('hifzR2.recite.title')}</Divider>
      <View style={styles.rows}>
        {ramadan && follow}
        <View style={styles.card}>
          <View style={styles.line}>
            <Badge icon="mic" />
            <View style={styles.words}>
              <Text style={text.name}>{t('hifzR2.recite.name')}</Text>
              <Text style={text.detail}>{t('hifzR2.recite.detail')}</Text>
            </View>
          </View>
          <View style={styles.line}>
            <SmallButton
              kind="fill"
              icon="mic"
              label={t('hifzR2.recite.start')}
              onPress={() => router.push({ pathname: '/hifz/tasmi', params: { find: '1' } })}
              style={styles.start}
            />
            <SmallButton label={t('hifzR2.recite.choose')} onPress={() => router.push('/hifz/portion')} />
          </View>
        </View>
        {sessions.map(({ id, report }) => (
          <LinkRow
            key={id}
            icon="clock"
            name={rangeLabel(report.range, i18n)}
            detail={t('hifzR2.session.detail', {
              date: date(new Date(report.at)),
              clean: number(report.clean),
              prompted: number(report.prompted),
              corrected: number(report.corrected),
            })}
            onPress={() => router.push({ pathname: '/hifz/session', params: { id } })}
          />
        ))}
        {!ramadan && follow}
        <LinkRow
          icon="mic"
          name={t('contrib.title')}
          detail={t('contrib.row.help')}
          onPress={() => router.push('/hifz/contribute')}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  rows: { gap: 8 },
  card: {
    gap: 12,
    ...hifzStrip,
  },
  line: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  words: { flex: 1, gap: 2 },
  start: { flex: 1 },
});
