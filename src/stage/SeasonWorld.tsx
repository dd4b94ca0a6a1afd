import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { seasonWorldView } from '@/core/companion/season-world';
import { UPRIGHT_TEXT_CAP } from '@/core/home/hero-fit';
import { FitText } from '@/src/platform/fit-text';
import { person } from '@/src/state/records';
import { useView } from '@/src/state/use-view';
import { useTextScale } from '@/src/ui/display';
import { Tap } from '@/src/ui/Tap';
import { color, font, stageEdge, tabular } from '@/src/ui/theme';
import { CalendarGround, useMoonPlace } from './calendar/CalendarGround';
import { useSidePadding } from './hero-parts';
import { Layer, StageText, spaced } from './pieces';
import type { WorldProps } from './worlds';

/** The night of the season, with its Moon. */
export const SeasonSky = ({ frame: { width, top, tablet } }: WorldProps) => (
  <CalendarGround width={width} top={top} tablet={tablet} />
);

/** What the season asks for today, and the way to its page. */
export function SeasonWorld({ frame, model }: WorldProps) {
  const { width, top, bottom, tablet, shift, compact } = frame;
  const scale = useTextScale();
  const sides = useSidePadding();
  const moon = useMoonPlace(width, tablet);
  const records = person.use();
  const view = useView(
    (now, _, i18n) => {
      const { context, eff } = model.at(now);
      return seasonWorldView(context, eff, i18n, records);
    },
    [model, records],
  );
  if (!view) return null;
  const { kicker, title, subtitle, hero, rows } = view;
  const size = (phone: number, large: number) => scale(tablet ? large : phone);
  const side = tablet ? Math.max(22, width / 2 - 340) : 22;
  return (
    <Tap
      testID="home.season"
      aria-label={[kicker, title, subtitle].filter(Boolean).join('. ')}
      onPress={() => router.push('/season')}
      style={[styles.world, { paddingTop: top + 24, paddingBottom: bottom + 6 }]}
      pressedStyle={styles.pressed}
    >
      <View aria-hidden style={[sides, compact && styles.row]}>
        <View style={[{ paddingHorizontal: side }, compact && styles.half]}>
          {kicker !== '' && (
            <Layer shift={shift} depth={1} style={styles.kicker}>
              <StageText style={styles.label}>{kicker}</StageText>
            </Layer>
          )}
          <Layer shift={shift} depth={3}>
            <FitText
              lines={2}
              scaleCap={UPRIGHT_TEXT_CAP}
              style={[styles.title, tablet && styles.largeTitle]}
            >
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
            <Layer shift={shift} depth={2} style={styles.hero}>
              <StageText style={styles.label}>{hero.label.toUpperCase()}</StageText>
              <StageText style={[styles.time, tablet && styles.largeTime]}>{hero.time}</StageText>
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
            <View key={`${label} ${time}`} style={styles.line}>
              <StageText style={[styles.rowLabel, { fontSize: scale(tablet ? 20 : 18) }]}>{label}</StageText>
              <StageText style={[styles.rowTime, { fontSize: scale(tablet ? 22 : 19) }]}>{time}</StageText>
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
    fontSize: 38,
    lineHeight: 48, // a lower line would cut off the tail of a y
    color: color.gold,
    textAlign: 'center',
  },
  largeTitle: { fontSize: 52, lineHeight: 65 },
  subtitle: { marginTop: 6 },
  words: { fontFamily: font.text, color: color.cream2, textAlign: 'center' },
  hero: { marginTop: 22, alignItems: 'center' },
  label: {
    ...spaced(4),
    fontFamily: font.caps,
    fontSize: 11,
    lineHeight: 15,
    color: color.cream2,
    textAlign: 'center',
  },
  time: { ...tabular, fontFamily: font.numeral, fontSize: 64, lineHeight: 72 },
  largeTime: { fontSize: 84, lineHeight: 92 },
  rows: { marginTop: 18 },
  line: {
    flexDirection: 'row',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    gap: 16,
    paddingVertical: 11,
    borderTopWidth: 1,
    borderColor: 'rgba(246, 236, 216, 0.16)',
  },
  rowLabel: { flexShrink: 1, fontFamily: font.text, color: color.cream2 },
  rowTime: { ...tabular, fontFamily: font.numeral },
});
