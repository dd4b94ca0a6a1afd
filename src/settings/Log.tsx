import { Stack } from 'expo-router';
import { useEffect, useState } from 'react';
import { FlatList, Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { logEntries, logText, onLog } from '@/core/document/log';
import { share } from '@/src/platform/share';
import { Text } from '@/src/platform/text';
import { Scene } from '@/src/stage/Scene';
import { useI18n } from '@/src/ui/i18n';
import { page } from '@/src/ui/page';
import { color, font, tabular } from '@/src/ui/theme';

/** What happened in this run of the app, newest first. */
export function Log() {
  const { t } = useI18n();
  const { bottom } = useSafeAreaInsets();
  const [entries, setEntries] = useState(() => [...logEntries()]);
  useEffect(() => onLog(() => setEntries([...logEntries()])), []);
  const sendAll = () => share.text(logText() || t('log.empty'), t('more.log'));
  return (
    <View style={styles.screen}>
      <Stack.Screen
        options={{
          headerRight: () => (
            <Pressable role="button" hitSlop={10} onPress={sendAll} style={styles.share}>
              <Text style={styles.shareLabel}>{t('log.share')}</Text>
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
        ListEmptyComponent={<Text style={styles.empty}>{t('log.empty')}</Text>}
        renderItem={({ item: { at, event, detail } }) => (
          <View style={styles.entry}>
            <Text style={styles.time}>{new Date(at).toLocaleTimeString()}</Text>
            <Text style={styles.event}>
              {event}
              {detail && <Text style={styles.detail}> {detail}</Text>}
            </Text>
          </View>
        )}
      />
    </View>
  );
}

const Rule = () => <View style={styles.rule} />;

const styles = StyleSheet.create({
  screen: { flex: 1 },
  share: { minHeight: 44, justifyContent: 'center', paddingHorizontal: 16 },
  shareLabel: { fontFamily: font.ui, fontSize: 16, lineHeight: 20, color: color.aqua },
  list: { paddingHorizontal: 20, paddingTop: 8 },
  empty: { marginTop: 48, textAlign: 'center', fontFamily: font.text, fontSize: 18, color: color.cream2 },
  entry: { paddingVertical: 10, gap: 2 },
  rule: { height: StyleSheet.hairlineWidth, backgroundColor: color.glassEdge },
  time: { ...tabular, fontFamily: font.ui, fontSize: 13, lineHeight: 17, color: color.cream3 },
  event: { fontFamily: font.ui, fontSize: 15, lineHeight: 21, color: color.cream },
  detail: { color: color.cream3 },
});
