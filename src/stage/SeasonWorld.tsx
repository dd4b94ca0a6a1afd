import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { seasonWorldView } from '@/core/companion/season-world';
import { UPRIGHT_TEXT_CAP } from '@/core/home/hero-fit';
import { FitText } from '@/src/platform/fit-text';
import { withLetterSpacing } from '@/src/platform/letter-spacing';
import { person } from '@/src/state/records';
import { useView } from '@/src/state/use-view';
import { useTextScale } from '@/src/ui/display';
import { Tap } from '@/src/ui/Tap';
import { color, font, stageEdge, tabular } from '@/src/ui/theme';
import { CalendarGround, MOON_SIZE, MOON_TOP, useMoonPlace } from './calendar/CalendarGround';
import { useSidePadding } from './hero-parts';
import { Layer, StageText } from './pieces';
import { useShrinkToFit } from './use-shrink-to-fit';
import type { WorldProps } from './worlds';

/** The season's night sky, with the Moon. */
export const SeasonSky = ({ frame }: WorldProps) => (
  <CalendarGround width={frame.width} top={frame.top} tablet={frame.tablet} moonSize={moonSize(frame)} />
);

/** Smaller on a small phone, so that the words below the Moon have room. */
const moonSize = ({ height, top, bottom, tablet }: WorldProps['frame']) =>
  height - top - bottom < 440 ? 54 : MOON_SIZE[tablet ? 'tablet' : 'phone'];

/** What the season holds for today. A press opens its page. */
export function SeasonWorld({ frame, model }: WorldProps) {
  const { width, height, top, bottom, tablet, shift, compact } = frame;
  const scale = useTextScale();
  const sides = useSidePadding();
  const moon = { ...useMoonPlace(width, tablet), size: moonSize(frame) };
  const above = top + (compact ? 4 : MOON_TOP + moon.size + 4);
  const records = person.use();
  const view = useView(
    (now, settings, i18n) => {
      const { context } = model.viewAt(now);
      return seasonWorldView(context, settings, i18n, records);
    },
    [model, records],
  );
  const { factor, fit, key } = useShrinkToFit(frame, JSON.stringify(view), height - above - bottom - 6);
  if (!view) return null;
  const { kicker, title, subtitle, hero, rows } = view;
  const size = (phone: number, large: number) => scale(tablet ? large : phone) * factor;
  /** A font size with a line height that doesn't cut off the tail of a y. */
  const type = (phone: number, large: number, leading: number) => {
    const fontSize = (tablet ? large : phone) * factor;
    return { fontSize, lineHeight: Math.round(fontSize * leading) };
  };
  const side = tablet ? Math.max(22, width / 2 - 340) : 22;
  const times = [...(hero ? [hero] : []), ...rows].map(({ label, time }) => `${label} ${time}`);
  return (
    <Tap
      testID="home.season"
      aria-label={[kicker, title, subtitle, ...times].filter(Boolean).join('. ')}
      onPress={() => router.push('/season')}
      style={[styles.world, { paddingTop: above, paddingBottom: bottom + 6 }]}
      pressedStyle={styles.pressed}
    >
      <View key={key} aria-hidden onLayout={fit} style={[sides, compact && styles.row]}>
        <View style={[{ paddingHorizontal: side }, compact && styles.half]}>
          {kicker !== '' && (
            <Layer shift={shift} depth={1} style={styles.kicker}>
              <StageText style={styles.label}>{kicker}</StageText>
            </Layer>
          )}
          <Layer shift={shift} depth={3}>
            <FitText lines={2} scaleCap={UPRIGHT_TEXT_CAP} style={[styles.title, type(38, 52, 1.26)]}>
              {title}
            </FitText>
          </Layer>
          {subtitle !== '' && (
            <Layer shift={shift} depth={2} style={styles.subtitle}>
              <StageText style={[styles.words, { fontSize: size(17, 20), lineHeight: size(23, 27) }]}>
                {subtitle}
              </StageText>
            </Layer>
          )}
          {hero && (
            <Layer shift={shift} depth={2} style={{ marginTop: 22 * factor, alignItems: 'center' }}>
              <StageText style={styles.label}>{hero.label.toUpperCase()}</StageText>
              <StageText style={[styles.time, type(64, 84, 1.12)]}>{hero.time}</StageText>
            </Layer>
          )}
        </View>
        <Layer
          shift={shift}
          depth={1}
          style={[
            styles.rows,
            { marginStart: side, marginEnd: compact ? moon.right + moon.size + 16 : side },
            compact && styles.half,
          ]}
        >
          {rows.map(({ label, time }) => (
            <View key={`${label} ${time}`} style={[styles.line, { paddingVertical: 11 * factor }]}>
              <StageText style={[styles.rowLabel, { fontSize: size(18, 20) }]}>{label}</StageText>
              <StageText style={[styles.rowTime, { fontSize: size(19, 22) }]}>{time}</StageText>
            </View>
          ))}
        </Layer>
      </View>
    </Tap>
  );
}

const styles = StyleSheet.create({
  world: { flex: 1, justifyContent: 'center' },
  pressed: { opacity: 0.8 },
  row: { flexDirection: 'row', alignItems: 'center' },
  half: { flex: 1 },
  kicker: { marginBottom: 8 },
  title: {
    ...stageEdge,
    ...tabular,
    fontFamily: font.title,
    color: color.gold,
    textAlign: 'center',
  },
  subtitle: { marginTop: 6 },
  words: { fontFamily: font.text, color: color.cream2, textAlign: 'center' },
  label: {
    ...withLetterSpacing(4),
    fontFamily: font.caps,
    fontSize: 11,
    lineHeight: 15,
    color: color.cream2,
    textAlign: 'center',
  },
  time: { ...tabular, fontFamily: font.numeral },
  rows: { marginTop: 18 },
  line: {
    flexDirection: 'row',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    gap: 16,
    borderTopWidth: 1,
    borderColor: 'rgba(246, 236, 216, 0.16)',
  },
  rowLabel: { flexShrink: 1, fontFamily: font.text, color: color.cream2 },
  rowTime: { ...tabular, fontFamily: font.numeral },
});
