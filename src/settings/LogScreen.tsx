import { Stack } from 'expo-router';
import { useEffect, useState } from 'react';
import { FlatList, Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { log, logEntries, logText, onLog } from '@/core/document/log';
import { deviceZoneName } from '@/core/prayer/civil-date';
import { appVersion } from '@/src/platform/app-version';
import { deviceFacts } from '@/src/platform/device-facts';
import { share } from '@/src/platform/share';
import { Text } from '@/src/platform/text';
import { Scene } from '@/src/stage/Scene';
import { permissions } from '@/src/state/permissions';
import { settings } from '@/src/state/settings';
import { useI18n } from '@/src/ui/i18n';
import { usePageStyle } from '@/src/ui/layout';
import { text } from '@/src/ui/text-styles';
import { color, tabular } from '@/src/ui/theme';

/** Shows the log of this run, newest first. */
export function LogScreen() {
  const { t } = useI18n();
  const { bottom } = useSafeAreaInsets();
  const page = usePageStyle();
  const [entries, setEntries] = useState(() => [...logEntries()]);
  useEffect(() => {
    const stop = onLog(() => setEntries([...logEntries()]));
    log('log-opened', facts());
    return stop;
  }, []);
  const sendAll = () => share.text(logText() || t('log.empty'), t('more.log'));
  return (
    <View style={styles.screen}>
      <Stack.Screen
        options={{
          headerRight: () => (
            <Pressable role="button" hitSlop={10} onPress={sendAll} style={styles.share}>
              <Text style={text.link}>{t('log.share')}</Text>
            </Pressable>
          ),
        }}
      />
      <Scene dim />
      <FlatList
        testID="log"
        data={entries.toReversed()}
        keyExtractor={(_, index) => String(entries.length - index)}
        contentContainerStyle={[page, styles.list, { paddingBottom: 24 + bottom }]}
        ItemSeparatorComponent={Rule}
        ListEmptyComponent={<Text style={[text.lead, styles.empty]}>{t('log.empty')}</Text>}
        renderItem={({ item: { at, event, detail } }) => (
          <View style={styles.entry}>
            <Text style={[text.fine, tabular]}>{new Date(at).toLocaleTimeString()}</Text>
            <Text style={text.chip}>
              {event}
              {detail && <Text style={{ color: color.cream3 }}> {detail}</Text>}
            </Text>
          </View>
        )}
      />
    </View>
  );
}

/** What is asked first of a user who has a problem. */
function facts() {
  const { location, masjid, method, school } = settings.read();
  const zones = { phone: deviceZoneName(), place: location.zone, masjid: masjid.zone };
  return { version: appVersion.name, ...deviceFacts(), ...permissions.read(), method, school, zones };
}

const Rule = () => <View style={styles.rule} />;

const styles = StyleSheet.create({
  screen: { flex: 1 },
  share: { minHeight: 44, justifyContent: 'center', paddingHorizontal: 16 },
  list: { paddingTop: 8 },
  empty: { marginTop: 48, textAlign: 'center' },
  entry: { paddingVertical: 10, gap: 2 },
  rule: { height: StyleSheet.hairlineWidth, backgroundColor: color.glassEdge },
});
