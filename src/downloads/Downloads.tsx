import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { reciterPack } from '@/core/content/list';
import { useContentList, useContentPickerAsk } from '@/src/content/catalog';
import { unlistedVoices, voices } from '@/src/content/voices';
import { useWifiOnly } from '@/src/content/wifi-gate';
import { files } from '@/src/platform/files';
import { Text } from '@/src/platform/text';
import { useAllPages } from '@/src/reader/page-fonts';
import { Scene } from '@/src/stage/Scene';
import { settings } from '@/src/state/settings';
import { useI18n } from '@/src/ui/i18n';
import { usePageStyle } from '@/src/ui/layout';
import { LeadText, RowGroup, SwitchRow } from '@/src/ui/rows';
import { text } from '@/src/ui/text-styles';
import { UserTextSize } from '@/src/ui/UserTextSize';
import { useOnChange } from '@/src/ui/use-on-change';
import { ModelRow } from './ModelRow';
import { PagesRow } from './PagesRow';
import { UnlistedVoiceRow } from './UnlistedVoiceRow';
import { useRemoveTap } from './use-remove-tap';
import { VoiceDownloadRow } from './VoiceDownloadRow';

/** Lists all large downloads: voices, printed pages, the listening model. */
export function Downloads() {
  const { t, bytes } = useI18n();
  const { bottom } = useSafeAreaInsets();
  const page = usePageStyle();
  const { packs } = useContentList();
  const { reciter, voice } = settings.use(({ quran }) => ({
    reciter: quran.reciter,
    voice: quran.player.voice,
  }));
  const [wifiOnly, setWifiOnly] = useWifiOnly();
  const freeBytes = useFreeBytes();
  const remove = useRemoveTap();
  useContentPickerAsk();

  const recited = reciterPack(reciter).id;
  const groups = [
    { title: t('downloads.reciters'), kind: 'recitation', inUse: (id: string) => id === recited },
    { title: t('downloads.translation'), kind: 'translation', inUse: () => voice !== 'recitation' },
  ];
  return (
    <View style={styles.screen}>
      <Scene dim />
      <ScrollView
        testID="downloads"
        contentContainerStyle={[page, styles.content, { paddingBottom: 32 + bottom }]}
      >
        <UserTextSize>
          <LeadText>
            {freeBytes === null ? t('downloads.sub.unknown') : t('downloads.sub', { free: bytes(freeBytes) })}
          </LeadText>
          <RowGroup>
            <SwitchRow
              title={t('downloads.wifi')}
              sub={t('downloads.wifi.help')}
              on={wifiOnly}
              onToggle={() => setWifiOnly(!wifiOnly)}
              testID="downloads.wifi"
            />
          </RowGroup>
          {groups.map(({ title, kind, inUse }) => {
            const rows = packs.filter((pack) => pack.kind === kind);
            if (rows.length === 0) return null;
            return (
              <RowGroup key={kind} title={title}>
                {rows.map((pack) => (
                  <VoiceDownloadRow
                    key={pack.id}
                    pack={pack}
                    inUse={inUse(pack.id)}
                    freeBytes={freeBytes}
                    remove={remove}
                  />
                ))}
                {kind === 'recitation' &&
                  unlistedVoices(packs).map((left) => (
                    <UnlistedVoiceRow key={left.id} left={left} remove={remove} />
                  ))}
              </RowGroup>
            );
          })}
          <RowGroup title={t('downloads.reading')}>
            <PagesRow freeBytes={freeBytes} remove={remove} />
          </RowGroup>
          <RowGroup title={t('downloads.hifz')}>
            <ModelRow remove={remove} />
          </RowGroup>
          <Text style={[text.fine, styles.note]}>{t('downloads.note')}</Text>
        </UserTextSize>
      </ScrollView>
    </View>
  );
}

/** Free space on the phone, updated whenever a file was added or removed. */
function useFreeBytes() {
  const changes = voices.use(({ storeVersion }) => storeVersion);
  const { have } = useAllPages();
  const [free, setFree] = useState<number | null>(null);
  useOnChange([changes, have], () => {
    files.room().then(setFree, () => setFree(null));
  });
  return free;
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  content: {},
  note: { marginTop: 24 },
});
