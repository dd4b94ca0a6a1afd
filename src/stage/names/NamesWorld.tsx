import { Image } from 'expo-image';
import { useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { cubicBezier } from 'react-native-reanimated';
import { UPRIGHT_TEXT_CAP } from '@/core/home/hero-fit';
import { placeDay } from '@/core/prayer/hijri';
import { NAMES, nameBox, nameCardView, nameOfTheDay } from '@/core/stage/names';
import { NUR_GROUND } from '@/src/assets/names/pictures';
import { FitText } from '@/src/platform/fit-text';
import { withLetterSpacing } from '@/src/platform/letter-spacing';
import { useView } from '@/src/state/use-view';
import { useTextScale } from '@/src/ui/display';
import { Gradient } from '@/src/ui/Gradient';
import { useI18n } from '@/src/ui/i18n';
import { color, font, stageEdge, tabular } from '@/src/ui/theme';
import { useSidePadding } from '../hero-parts';
import { Layer, StageText } from '../pieces';
import { NAMES_POOL } from '../skies';
import { StageActive } from '../world-frame';
import type { WorldProps } from '../worlds';
import { NameArt, useWriting, WORDS_DELAY_MS, WORDS_MS } from './NameArt';

export const NamesGround = () => (
  <View style={styles.ground}>
    <Image
      source={NUR_GROUND}
      contentFit="cover"
      contentPosition="top center"
      cachePolicy="memory"
      style={styles.fill}
    />
  </View>
);

/** The Name of the day in gold, with its sound and its meaning. */
export function NamesWorld({ frame, onStage }: WorldProps) {
  const i18n = useI18n();
  const awake = useContext(StageActive);
  const sides = useSidePadding();
  const name = useView((now, { location }) => nameOfTheDay(NAMES, placeDay(now, location.zone ?? '')));
  const { box, compact, room } = useArtBox(frame, name?.number ?? 1);
  const isAnimated = onStage && awake && !frame.reducedMotion;
  const [writeCount, write] = useWriting(isAnimated, name?.number ?? 0);
  if (!name) return null;
  const { arabic, ...words } = nameCardView(name, i18n);
  return (
    <View
      pointerEvents="box-none"
      style={[styles.world, sides, { paddingTop: frame.top + 4, paddingBottom: frame.bottom + 6 }]}
    >
      <Gradient spec={NAMES_POOL} pointerEvents="none" style={styles.fill} />
      <View testID="home.names.words" pointerEvents="box-none" style={compact ? styles.row : styles.column}>
        <Layer shift={frame.shift} depth={3} style={compact ? undefined : styles.art}>
          <NameArt
            {...box}
            number={name.number}
            label={arabic}
            hint={i18n.t('names.writeAgain')}
            isAnimated={isAnimated}
            shift={frame.shift}
            writeCount={writeCount}
            onWrite={write}
          />
        </Layer>
        <Layer
          shift={frame.shift}
          depth={2}
          style={compact ? [styles.beside, { maxWidth: room }] : styles.under}
        >
          <Animated.View key={writeCount} style={writeCount > 0 && COME_BACK}>
            <Caption {...words} tablet={frame.tablet} />
          </Animated.View>
        </Layer>
      </View>
    </View>
  );
}

type CaptionProps = { transliteration: string; meaning: string; dayPosition: string; tablet: boolean };

function Caption({ transliteration, meaning, dayPosition, tablet }: CaptionProps) {
  const scale = useTextScale();
  const size = (phone: number, large: number) => scale(tablet ? large : phone);
  return (
    <View style={styles.caption}>
      <View style={styles.rule} />
      <FitText
        scaleCap={UPRIGHT_TEXT_CAP}
        style={[styles.sound, { fontSize: size(15, 18), lineHeight: size(22, 26) }]}
      >
        {transliteration.toUpperCase()}
      </FitText>
      <StageText style={[styles.meaning, { fontSize: size(27, 34), lineHeight: size(32, 40) }]}>
        {meaning}
      </StageText>
      <StageText style={[styles.position, { fontSize: size(14, 16), lineHeight: size(19, 22) }]}>
        {dayPosition}
      </StageText>
    </View>
  );
}

/** The largest box that leaves the words their room: above them, or on a low stage beside them. */
function useArtBox({ width, height, top, bottom, tablet, compact }: WorldProps['frame'], number: number) {
  const scale = useTextScale();
  const room = height - top - 4 - bottom;
  if (compact) return { compact, room: 0.45 * width, box: nameBox(number, 0.38 * width, 0.86 * (room - 6)) };
  const caption = scale(tablet ? 130 : 110) + 24;
  const most = tablet ? 330 : Math.min(260, Math.max(170, 0.3 * height));
  const box = nameBox(
    number,
    Math.min(0.84 * width, tablet ? 440 : 330),
    Math.min(room - 6 - caption - 28, most),
  );
  return { compact, room: width, box };
}

const COME_BACK = {
  animationName: {
    from: { opacity: 0, transform: [{ translateY: 8 }] },
    to: { opacity: 1, transform: [{ translateY: 0 }] },
  },
  animationDelay: WORDS_DELAY_MS,
  animationDuration: WORDS_MS,
  animationTimingFunction: cubicBezier(0.5, 1, 0.89, 1),
  animationFillMode: 'both',
} as const;

const styles = StyleSheet.create({
  fill: { ...StyleSheet.absoluteFill },
  ground: { ...StyleSheet.absoluteFill, backgroundColor: '#071522' },
  world: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  column: { alignItems: 'center', maxWidth: '100%', paddingHorizontal: 22 },
  row: { flexDirection: 'row', alignItems: 'center', maxWidth: '100%', paddingHorizontal: 22 },
  art: { marginTop: 6, marginBottom: 22 },
  under: { maxWidth: '100%' },
  beside: { marginStart: 28, flexShrink: 1 },
  caption: { alignItems: 'center' },
  rule: { width: 150, height: 1, marginBottom: 14, backgroundColor: color.goldLine, opacity: 0.8 },
  sound: {
    ...stageEdge,
    ...withLetterSpacing(3.4),
    fontFamily: font.caps,
    color: color.cream2,
    textAlign: 'center',
  },
  meaning: { marginTop: 8, fontFamily: font.title, textAlign: 'center' },
  position: { ...tabular, marginTop: 10, fontFamily: font.numeral, color: color.cream3, textAlign: 'center' },
});
