import { router, Stack, useLocalSearchParams } from 'expo-router';
import { useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import { portionParams, portionText } from '@/core/hifz/route';
import { Text } from '@/src/platform/text';
import { Scene } from '@/src/stage/Scene';
import { openReader } from '@/src/state/openers';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { ListeningAidContext } from './aid';
import { hifz } from './hifz';

/** The report of a recitation that was saved. */
export function SessionScreen() {
  const i18n = useI18n();
  const { t } = i18n;
  const { id } = useLocalSearchParams<{ id?: string }>();
  const { Report } = useContext(ListeningAidContext);
  const report = hifz.use(({ sessions }) => sessions.find((session) => session.id === id)?.report);
  return (
    <View testID="hifz.session" style={styles.screen}>
      <Stack.Screen options={{ title: report ? portionText(report.range, i18n) : t('hifz.session') }} />
      <Scene dim />
      {report && Report ? (
        <Report
          report={report}
          onAgain={() => router.push({ pathname: '/hifz/tasmi', params: portionParams(report.range) })}
          onOpen={() =>
            openReader({ n: String(report.range.surah), ayah: String(report.range.from), from: 'hifz' })
          }
        />
      ) : (
        <View style={styles.nothing}>
          <Text style={text.lead}>{t('hifz.nothingDue')}</Text>
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  nothing: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 24 },
});
