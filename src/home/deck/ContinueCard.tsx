import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '@/src/platform/text';
import { text } from '@/src/ui/text-styles';
import { color, font, panel, tabular } from '@/src/ui/theme';
import { PressCard } from './PressCard';
import { RoundButton } from './RoundButton';

type Props = {
  label: string;
  title: string;
  detail: string;
  /** How far the surah is read, from 0 to 1. */
  progress: number;
  playing: boolean;
  onPress: () => void;
  onPlay: () => void;
  playLabel: string;
  /** The surah's name as it is drawn in the mushaf; without it the plain Arabic text stands there. */
  calligraphy?: ReactNode;
  arabic?: string;
};

/** Goes on reading, or listening, where the user left off. */
export function ContinueCard(card: Props) {
  const { label, title, detail, progress, playing, onPress, onPlay, playLabel, calligraphy, arabic } = card;
  const read = Math.round(Math.min(1, Math.max(0, progress)) * 100);
  return (
    <PressCard
      label={`${label}. ${title}. ${detail}`}
      onPress={onPress}
      style={styles.card}
      actions={
        <RoundButton
          filled
          icon={playing ? 'pause' : 'play'}
          label={playLabel}
          onPress={onPlay}
          size={46}
          style={styles.play}
        />
      }
    >
      <View style={styles.watermark}>
        {calligraphy ??
          (arabic && (
            <Text numberOfLines={1} style={styles.arabic}>
              {arabic}
            </Text>
          ))}
      </View>
      <Text style={[text.label, { color: color.aqua }]}>{label}</Text>
      <Text numberOfLines={1} style={[text.heading, styles.title]}>
        {title}
      </Text>
      <Text numberOfLines={1} style={[text.body, tabular]}>
        {detail}
      </Text>
      <View style={styles.track}>
        <View testID="deck.continue.read" style={[styles.read, { width: `${read}%` }]} />
      </View>
    </PressCard>
  );
}

const styles = StyleSheet.create({
  card: { ...panel, paddingVertical: 18, paddingHorizontal: 20 },
  watermark: { position: 'absolute', top: -4, right: 0 },
  arabic: {
    fontFamily: font.arabic,
    fontSize: 44,
    lineHeight: 72,
    writingDirection: 'rtl',
    color: color.gold,
    opacity: 0.22,
  },
  title: { marginTop: 8 },
  track: {
    height: 4,
    marginTop: 34,
    marginBottom: 8,
    marginEnd: 66,
    borderRadius: 2,
    backgroundColor: color.glassEdge,
  },
  read: { height: 4, borderRadius: 2, backgroundColor: color.aqua },
  play: { position: 'absolute', right: 18, bottom: 16 },
});
