import { StyleSheet, View } from 'react-native';
import { surahName } from '@/core/player/texts';
import type { RemoteMessage, TvState } from '@/core/tv/messages';
import { Text } from '@/src/platform/text';
import { useI18n } from '@/src/ui/i18n';
import { Icon, type IconName } from '@/src/ui/icons/Icon';
import { Tap } from '@/src/ui/Tap';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';

type Props = { quran: TvState['quran']; send: (message: RemoteMessage) => () => void };

const STEPS: readonly { action: 'prevSurah' | 'prevAyah' | 'nextAyah' | 'nextSurah'; icon: IconName }[] = [
  { action: 'prevSurah', icon: 'prevSurah' },
  { action: 'prevAyah', icon: 'prevAyah' },
  { action: 'nextAyah', icon: 'nextAyah' },
  { action: 'nextSurah', icon: 'nextSurah' },
];

/** What a TV recites, with buttons to pause it and to move by an ayah or a surah. */
export function RecitationControls({ quran, send }: Props) {
  const { t, number } = useI18n();
  const place = quran && { surah: surahName(quran.surah), ayah: number(Math.max(1, quran.ayah)) };
  const step = ({ action, icon }: (typeof STEPS)[number]) => (
    <Tap
      key={action}
      aria-label={t(`player.dock.${action}`)}
      disabled={!quran}
      onPress={send({ type: 'quran', action })}
      style={[styles.step, !quran && { opacity: 0.35 }]}
    >
      <Icon name={icon} size={24} color={color.cream} />
    </Tap>
  );
  return (
    <View style={styles.controls}>
      <Text testID="tv.recitation" style={text.body}>
        {place ? t(quran.playing ? 'tvs.quran.nowPlaying' : 'tvs.quran.paused', place) : t('tvs.quran.idle')}
      </Text>
      <View style={styles.steps}>
        {STEPS.slice(0, 2).map(step)}
        <Tap
          testID="tv.toggle"
          aria-label={t(quran?.playing ? 'tvs.quran.pause' : 'tvs.quran.play')}
          onPress={send({ type: 'quran', action: 'toggle' })}
          style={styles.play}
        >
          <Icon name={quran?.playing ? 'pause' : 'play'} size={26} color={color.night} />
        </Tap>
        {STEPS.slice(2).map(step)}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  controls: { paddingVertical: 14, paddingHorizontal: 18, gap: 14 },
  steps: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  step: { width: 52, height: 52, alignItems: 'center', justifyContent: 'center' },
  play: {
    width: 60,
    height: 60,
    borderRadius: 30,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: color.aqua,
  },
});
