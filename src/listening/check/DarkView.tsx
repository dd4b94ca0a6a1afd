/*
 * Draws the screen shown while a check runs in the eyes mode. One Pressable fills it, so a tap
 * anywhere calls onTap and a long press anywhere calls onStop; what lies inside is only for
 * display. The marks, counts and current ayah come ready from the CheckView, and the legend
 * follows the talqin state.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import type { CheckView } from '@/core/listening/check-view';
import { surahName } from '@/core/player/texts';
import type { Portion } from '@/core/quran/units';
import type { TextKey } from '@/core/text/en';
import { Text } from '@/src/platform/text';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { color } from '@/src/ui/theme';
import { Marks } from './marks';

type Props = {
  view: CheckView;
  range: Portion;
  paused: boolean;
  /** Whether missing words are played in the reciter's voice. */
  talqin: 'off' | 'on' | 'waiting';
  onTap: () => void;
  onStop: () => void;
  children?: ReactNode;
};

/**
 * How long a touch must last to stop the check. Pressable doesn't call onPress for a touch that
 * has become a long press, so stopping doesn't also count as a tap.
 */
const STOP_MS = 900;

/** For reciting with closed eyes: a dark screen that is used by touch and haptics. */
export function DarkView({ view, range, paused, talqin, onTap, onStop, children }: Props) {
  const { t, number } = useI18n();
  // The ayah is numbered within the surah, while Marks counts beads from 0. In a portion from ayah
  // 5, ayah 7 is therefore bead 7 - 5 = 2.
  const { marks, counts, ayah, prompt } = view;
  const legend: TextKey[] = [
    'hifz.eyes.oneTap',
    talqin === 'on' ? 'hifz.eyes.twoTaps' : 'hifzR2.eyes.twoTaps',
    'hifz.eyes.buzz',
  ];
  if (talqin === 'on') legend.push('hifz.eyes.talqin');
  if (talqin === 'waiting') legend.push('hifzR2.talqin.waiting');
  // Without a prompt this is falsy, and the ring keeps the faint border of its own style.
  const edge = prompt && { borderColor: prompt.slip ? color.error : color.gold };
  return (
    <Pressable
      role="button"
      aria-label={t('hifz.eyes.tap')}
      delayLongPress={STOP_MS}
      onPress={onTap}
      onLongPress={onStop}
      testID="check.dark"
      style={styles.dark}
    >
      {children}
      <Marks dim marks={marks} label={counts} at={ayah - range.from} />
      <View style={[styles.ring, edge]}>
        <Text style={text.label}>{surahName(range.surah)}</Text>
        <Text style={text.bigFigure}>{number(ayah)}</Text>
        <Text style={text.label}>{t(paused ? 'hifz.paused' : 'hifz.eyes.listening')}</Text>
      </View>
      <View style={styles.legend}>
        {legend.map((key) => (
          <Text key={key} style={[text.fine, styles.centred]}>
            {t(key)}
          </Text>
        ))}
      </View>
      <Text style={[text.label, styles.centred]}>{t('hifz.eyes.tap')}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  dark: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'space-evenly',
    gap: 16,
    padding: 24,
    backgroundColor: '#02070b',
  },
  ring: {
    width: 190,
    height: 190,
    borderRadius: 95,
    borderWidth: 1,
    borderColor: 'rgba(246, 236, 216, 0.15)',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
  },
  legend: { gap: 4 },
  centred: { textAlign: 'center' },
});
