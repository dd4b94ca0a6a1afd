import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { reciterPack } from '@/core/content/list';
import { findPlaylist } from '@/core/player/playlists';
import { isActive } from '@/core/player/state';
import { SURAHS } from '@/core/quran/surahs';
import { Text } from '@/src/platform/text';
import { quran } from '@/src/player/quran';
import { SurahCardHead } from '@/src/quran/Names';
import { settings } from '@/src/state/settings';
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

/** Shows the recitation that is playing, or resumes the last one with one tap. */
export function ContinueListeningCard({ onReciter, style }: Props) {
  const { t } = useI18n();
  const current = useCurrent();
  const heard = useView(
    (_, settings, { t, number }) => {
      const { reciter, playlists } = settings.quran;
      const heard = current ?? settings.quran.heard;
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
    },
    [current],
  );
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
            icon={current?.isPlaying ? 'pause' : 'play'}
            label={t(current?.isPlaying ? 'player.dock.pause' : 'player.listen.resume')}
            busy={current?.isLoading}
            onPress={current ? quran.toggle : quran.resumeHeard}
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

/**
 * What the player plays, or null. The saved place follows only after the opening words. Until there is one, a paused
 * recitation counts too.
 */
function useCurrent() {
  const hasSaved = settings.use(({ quran }) => quran.heard !== null);
  return quran.use(({ player }) => {
    const { status, surah, ayah, queue } = player;
    if (!isActive(player) || (status === 'paused' && hasSaved)) return null;
    return {
      isPlaying: status !== 'paused',
      isLoading: status === 'loading',
      surah,
      ayah: Math.max(1, ayah),
      playlist: queue?.id ?? null,
    };
  });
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
  resume: { flexGrow: 2, minWidth: 150, alignSelf: 'auto' },
  reciter: { flexGrow: 1, minWidth: 110, alignSelf: 'auto', borderColor: color.aqua },
});
