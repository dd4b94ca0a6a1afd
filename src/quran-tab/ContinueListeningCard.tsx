import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { reciterPack } from '@/core/content/list';
import { findPlaylist } from '@/core/player/playlists';
import { SURAHS } from '@/core/quran/surahs';
import { Text } from '@/src/platform/text';
import { quran } from '@/src/player/quran';
import { SurahCardHead } from '@/src/quran/Names';
import { useView } from '@/src/state/use-view';
import { Button } from '@/src/ui/controls/Button';
import { Gradient, type GradientSpec } from '@/src/ui/Gradient';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { color, radius, tabular } from '@/src/ui/theme';

const GROUND: GradientSpec = {
  linear: 129,
  stops: [
    [0, '#2b7f92'],
    [0.33, '#0f3447'],
    [0.71, '#0a2433'],
  ],
};

type Props = { onReciter: () => void; style?: StyleProp<ViewStyle> };

/** Resumes the last recitation with one tap. */
export function ContinueListeningCard({ onReciter, style }: Props) {
  const { t } = useI18n();
  const heard = useView((_, settings, { t, number }) => {
    const { heard, reciter, playlists } = settings.quran;
    const surah = heard && SURAHS[heard.surah - 1];
    if (!surah) return null;
    const list = findPlaylist(heard.playlist, playlists);
    const words = {
      ayah: number(heard.ayah),
      count: number(surah.ayahs),
      reciter: reciterPack(reciter).voice,
    };
    return {
      surah: surah.number,
      name: surah.name,
      line: list
        ? t('player.listen.heard.list', { ...words, playlist: list.name })
        : t('player.listen.heard', words),
    };
  });
  return (
    <View testID="listen.heard" style={[styles.card, style]}>
      <Gradient spec={GROUND} style={StyleSheet.absoluteFill} />
      <SurahCardHead
        kicker={t('player.listen.continue')}
        tint={color.cream}
        title={heard ? heard.name : t('player.listen.nothing')}
        surah={heard?.surah}
      />
      <Text style={[text.body, tabular, styles.line]}>
        {heard ? heard.line : t('player.listen.nothing.sub')}
      </Text>
      <View style={styles.buttons}>
        {heard && (
          <Button
            testID="listen.resume"
            icon="play"
            label={t('player.listen.resume')}
            onPress={quran.resumeHeard}
            style={styles.resume}
          />
        )}
        <Button
          outlined
          icon="headphones"
          label={t(heard ? 'player.listen.reciter' : 'player.listen.chooseReciter')}
          onPress={onReciter}
          style={styles.reciter}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    overflow: 'hidden',
    gap: 3,
    padding: 18,
    borderWidth: 1,
    borderRadius: radius.card,
    borderColor: 'rgba(111, 224, 239, 0.4)',
  },
  line: { flexGrow: 1 },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 10, marginTop: 14 },
  resume: { flexGrow: 2, flexBasis: 150, alignSelf: 'auto' },
  reciter: { flexGrow: 1, flexBasis: 110, alignSelf: 'auto', borderColor: color.aqua },
});
