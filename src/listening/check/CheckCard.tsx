import { Pressable, StyleSheet, View } from 'react-native';
import type { CheckView } from '@/core/listening/check-view';
import { Text } from '@/src/platform/text';
import { useQuranFonts } from '@/src/quran/fonts';
import { tokenRuns } from '@/src/quran/script-text';
import { useI18n } from '@/src/ui/i18n';
import { LiveRegion } from '@/src/ui/LiveRegion';
import { text } from '@/src/ui/text-styles';
import { color, radius } from '@/src/ui/theme';
import { MushafText } from '../MushafText';
import { MARK_INK, Marks } from './marks';

type Props = {
  view: CheckView;
  from: number;
  listening?: boolean;
  /** Whether the words are shown. */
  open?: boolean;
  forListener?: boolean;
  onPeek?: (on: boolean) => void;
};

const PEEK_MS = 220;

/** The current ayah with its words hidden, and help when the reciter is stuck. */
export function CheckCard({ view, from, listening, open = false, forListener, onPeek }: Props) {
  const { t, number } = useI18n();
  useQuranFonts();
  const { ayah, marks, counts, prompt, ladder } = view;
  const tint = prompt && (prompt.slip ? color.error : color.gold);
  const edge = open ? color.aqua : tint;
  return (
    <Pressable
      aria-label={t('hifz.peek.help')}
      role="button"
      disabled={!listening}
      delayLongPress={PEEK_MS}
      onLongPress={() => onPeek?.(true)}
      onPressOut={() => onPeek?.(false)}
      testID="check.card"
      style={[styles.card, edge && { borderColor: edge }]}
    >
      <Marks marks={marks} label={counts} at={listening ? ayah - from : -1} />
      <View style={styles.head}>
        <Text style={text.label}>{t('hifz.ayah')}</Text>
        <Text style={text.bigFigure} testID="check.ayah">
          {number(ayah)}
        </Text>
        <Text style={[text.label, styles.end]}>{listening ? view.status : view.surah}</Text>
      </View>
      {forListener ? <LastAyah last={view.last} /> : <RecitedWords view={view} open={open} />}
      {prompt && !open && (
        <LiveRegion style={styles.prompt} testID="check.prompt">
          <Text style={[text.smallName, tint && { color: tint }]}>{prompt.label}</Text>
          {!forListener && prompt.words !== '' && (
            <MushafText small={prompt.whole}>{prompt.words}</MushafText>
          )}
          {!forListener && prompt.note !== '' && <Text style={text.help}>{prompt.note}</Text>}
        </LiveRegion>
      )}
      {listening && (
        <View style={styles.ladder}>
          {ladder.map(({ label, state }) => (
            <Text key={label} style={[text.label, styles.step, styles[state]]}>
              {label}
            </Text>
          ))}
        </View>
      )}
    </Pressable>
  );
}

/** A dash for each word, or the words themselves. */
function RecitedWords({ view: { tokens, dashes }, open }: { view: CheckView; open: boolean }) {
  if (open) {
    return (
      <MushafText testID="check.words">
        {tokenRuns(tokens, (at) => dashes[at]?.heard && styles.said)}
      </MushafText>
    );
  }
  return (
    <View aria-hidden style={styles.dashes}>
      {dashes.map(({ width, heard, hesitated }, at) => (
        <View
          // biome-ignore lint/suspicious/noArrayIndexKey: a dash is its place
          key={at}
          style={[styles.dash, { width }, heard && styles.heard, hesitated && styles.hesitated]}
        />
      ))}
    </View>
  );
}

function LastAyah({ last }: Pick<CheckView, 'last'>) {
  const { t } = useI18n();
  if (!last) return <Text style={text.lead}>{t('hifz.ear.waiting')}</Text>;
  const markStyle = { color: MARK_INK[last.mark] };
  return (
    <LiveRegion style={styles.last}>
      <Text style={[text.heading, markStyle]}>{last.sign}</Text>
      <Text style={[text.name, markStyle]}>{last.line}</Text>
      {last.words !== '' && <MushafText tint={markStyle.color}>{last.words}</MushafText>}
    </LiveRegion>
  );
}

const styles = StyleSheet.create({
  card: {
    gap: 16,
    padding: 20,
    borderWidth: 1,
    borderRadius: radius.card,
    borderColor: color.glassEdge,
    backgroundColor: 'rgba(6, 24, 36, 0.82)',
  },
  head: { flexDirection: 'row', alignItems: 'baseline', gap: 8 },
  end: { flex: 1, textAlign: 'right' },
  dashes: { flexDirection: 'row-reverse', flexWrap: 'wrap', columnGap: 8, rowGap: 18, paddingVertical: 10 },
  dash: { height: 4, borderRadius: 2, backgroundColor: 'rgba(246, 236, 216, 0.25)' },
  heard: { backgroundColor: color.cream },
  hesitated: { backgroundColor: MARK_INK.prompted },
  said: { opacity: 0.5 },
  prompt: { gap: 4 },
  ladder: { flexDirection: 'row', gap: 6 },
  step: { flex: 1, textAlign: 'center', letterSpacing: 0.5 },
  ahead: {},
  now: { color: color.gold },
  past: { color: color.goldLine },
  last: { gap: 4 },
});
