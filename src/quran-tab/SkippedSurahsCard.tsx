import { StyleSheet, View } from 'react-native';
import { isRunning } from '@/core/content/pack-downloads';
import { noticeText } from '@/core/player/texts';
import { voiceDownloads, voices } from '@/src/content/voices';
import { Text } from '@/src/platform/text';
import { quran } from '@/src/player/quran';
import { SmallButton } from '@/src/ui/controls/SmallButton';
import { useI18n } from '@/src/ui/i18n';
import { LiveText } from '@/src/ui/LiveRegion';
import { text } from '@/src/ui/text-styles';
import { restOfLine } from '@/src/ui/theme';
import { tabStyles } from './styles';

/** Names the surahs that a playlist skipped because they aren't on this phone, and downloads them. */
export function SkippedSurahsCard() {
  const i18n = useI18n();
  const { t, number } = i18n;
  const { notice, pack } = quran.use(({ player: { notice }, pack }) => ({ notice, pack }));
  voices.use(({ progress, storeVersion }) => [progress[pack], storeVersion]);
  if (notice?.kind !== 'queue-skipped') return null;
  const missing = [...new Set(notice.items.map(({ surah }) => surah))].filter(
    (surah) => !quran.hasAudio(surah),
  );
  if (missing.length === 0) return null;

  const progress = voiceDownloads.progress(pack);
  return (
    <View testID="listen.notice" style={[tabStyles.card, styles.box]}>
      <LiveText style={[text.body, styles.words]}>
        {progress.status === 'offline' ? t('player.notice.offline') : noticeText(notice, i18n)}
      </LiveText>
      {isRunning(progress) ? (
        <Text style={text.detail}>
          {t('player.notice.downloading', { done: number(progress.done), total: number(progress.total) })}
        </Text>
      ) : (
        <SmallButton
          icon="download"
          label={t('player.notice.download')}
          onPress={() => quran.fetchSurahs(missing)}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  box: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 12, padding: 16 },
  words: { ...restOfLine, flexBasis: 220 },
});
