import { StyleSheet, View } from 'react-native';
import { settingsField, subfield } from '@/core/document/settings-fields';
import { whyText } from '@/core/player/for-now';
import { isActive } from '@/core/player/state';
import { waitingText } from '@/core/player/texts';
import { Text } from '@/src/platform/text';
import { openPlace } from '@/src/state/openers';
import { settings } from '@/src/state/settings';
import { toast } from '@/src/state/toast';
import { useI18n } from '@/src/ui/i18n';
import { Icon } from '@/src/ui/icons/Icon';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color, panel, radius } from '@/src/ui/theme';
import { requestPlaylistSheet } from './playlist-request';
import { quran } from './quran';
import { startPlaylist } from './start-playlist';
import { useForNow } from './use-for-now';

/** The playlist that suits the hour. The button plays it, the row opens it among the playlists. */
export function ForNowRow() {
  const i18n = useI18n();
  const { t } = i18n;
  const { now, list } = useForNow();
  const { isCurrent, isPlaying, waitingDetail } = quran.use(({ player, waiting }) => {
    const isCurrent = player.queue?.id === list.id && isActive(player);
    const waitingDetail =
      waiting?.queue?.id === list.id && (waitingText(waiting, i18n) ?? t('player.mini.loading'));
    return { isCurrent, isPlaying: isCurrent && player.status === 'playing', waitingDetail };
  });
  const [ref] = list.ref.split(' · ');
  const detail = waitingDetail || t('player.now.row', { why: whyText(now.why, i18n), ref });

  const play = () => (isCurrent ? quran.toggle() : toast(startPlaylist(list, i18n)));
  const open = () => {
    settings.update((now) => subfield(settingsField('quran'), 'side').set(now, 'listen'));
    requestPlaylistSheet(list.id);
    openPlace('/quran');
  };
  return (
    <View testID="forNow" style={styles.card}>
      <Tap
        aria-label={`${t('player.now.open', { name: list.name })}. ${detail}`}
        onPress={open}
        style={StyleSheet.absoluteFill}
        pressedStyle={styles.pressed}
      />
      <Tap
        testID="forNow.play"
        aria-label={isPlaying ? t('player.dock.pause') : t('player.now.play', { name: list.name })}
        hitSlop={6}
        onPress={play}
        style={styles.play}
        pressedStyle={{ opacity: 0.7 }}
      >
        <Icon name={isPlaying ? 'pause' : 'play'} size={18} color={color.night} />
      </Tap>
      <View aria-hidden pointerEvents="none" style={styles.words}>
        <Text numberOfLines={1} style={text.smallName}>
          {list.name}
        </Text>
        <Text numberOfLines={2} style={text.help}>
          {detail}
        </Text>
      </View>
      <View aria-hidden pointerEvents="none">
        <Icon name="chevronRight" size={18} color={color.cream3} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    ...panel,
    borderRadius: radius.strip,
    overflow: 'hidden',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    padding: 14,
  },
  pressed: { backgroundColor: 'rgba(255, 255, 255, 0.07)' },
  play: {
    width: 42,
    height: 42,
    borderRadius: 21,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: color.aqua,
  },
  words: { flex: 1, minWidth: 0, gap: 1 },
});
