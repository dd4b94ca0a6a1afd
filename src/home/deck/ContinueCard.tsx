import { StyleSheet, View } from 'react-native';
import { FitText } from '@/src/platform/fit-text';
import { SurahCardHead } from '@/src/quran/Names';
import { text } from '@/src/ui/text-styles';
import { color, panel, tabular } from '@/src/ui/theme';
import { PressCard } from './PressCard';
import { RoundButton } from './RoundButton';

type Props = {
  label: string;
  title: string;
  surah: number;
  detail: string;
  /** How far the surah is read, from 0 to 1. */
  progress: number;
  playing: boolean;
  onPress: () => void;
  onPlay: () => void;
  playLabel: string;
};

/** Goes on reading, or listening, where the user left off. */
export function ContinueCard(card: Props) {
  const { label, title, surah, detail, progress, playing, onPress, onPlay, playLabel } = card;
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
      <SurahCardHead kicker={label} tint={color.aqua} title={title} surah={surah} />
      <FitText least={0.7} style={[text.body, tabular]}>
        {detail}
      </FitText>
      <View style={styles.track}>
        <View testID="deck.continue.read" style={[styles.read, { width: `${read}%` }]} />
      </View>
    </PressCard>
  );
}

const styles = StyleSheet.create({
  card: { ...panel, paddingVertical: 18, paddingHorizontal: 20 },
  track: {
    height: 4,
    marginTop: 30,
    marginBottom: 8,
    marginEnd: 66,
    borderRadius: 2,
    backgroundColor: color.glassEdge,
  },
  read: { height: 4, borderRadius: 2, backgroundColor: color.aqua },
  play: { position: 'absolute', right: 18, bottom: 16 },
});
