import { Image, type ImageSource } from 'expo-image';
import { type ReactNode, useEffect, useRef } from 'react';
import { StyleSheet, Text, type TextStyle, View } from 'react-native';
import Animated, {
  Easing,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { CARDINALS, type DialMark, qiblaBetweenMarks } from '@/core/places/qibla-layout';
import type { QiblaView } from '@/core/places/qibla-view';
import { angleBetween } from '@/core/prayer/geo';
import { useReducedMotion } from '@/src/ui/display';
import { fadeStyle } from '@/src/ui/fade-style';
import { useI18n } from '@/src/ui/i18n';
import { color, font } from '@/src/ui/theme';

const TURN_MS = 240;
const GLOW_MS = 300;

type Props = { view: Pick<QiblaView, 'bearing' | 'heading' | 'facing' | 'spoken'>; size: number };

/** The dial always points north while the phone turns, as if it lay on the ground. The needle shows the qibla. */
export function QiblaDial({ view: { bearing, heading, facing, spoken }, size }: Props) {
  const dial = useTurn(-(heading ?? 0));
  const needle = useTurn((bearing ?? 0) - (heading ?? 0));
  const kaaba = size * KAABA_BOX;
  const gem = size * GEM_BOX;
  return (
    <View accessible role="img" aria-label={spoken} testID="qibla.dial" style={{ width: size, height: size }}>
      <Animated.View
        style={[styles.layer, styles.glow, { borderRadius: size / 2 }, fadeStyle(facing, GLOW_MS)]}
      />
      <Rotated by={dial} testID="qibla.dial.turned">
        <Picture source={require('@/src/assets/qibla/dial.png')} size={size} />
        {CARDINALS.map((mark) => (
          <Letter
            key={mark.key}
            mark={mark}
            look={CARDINAL}
            size={size}
            dial={dial}
            covered={covers(bearing, mark)}
          />
        ))}
        {qiblaBetweenMarks(bearing).map((mark) => (
          <Letter key={mark.key} mark={mark} look={BETWEEN} size={size} dial={dial} />
        ))}
      </Rotated>
      <Rotated by={needle} testID="qibla.needle">
        <Picture source={require('@/src/assets/qibla/needle.png')} size={size} />
        {bearing !== null && (
          <>
            <View style={[styles.gem, { width: gem, height: gem, left: (size - gem) / 2, top: gem / 2 }]} />
            <Upright by={needle} at={{ x: size / 2, y: (size / 2) * (1 - KAABA_RADIUS) }} box={kaaba}>
              <Picture testID="qibla.kaaba" source={require('@/src/assets/qibla/kaaba.png')} size={kaaba} />
            </Upright>
          </>
        )}
      </Rotated>
      <View
        style={[styles.index, { left: size / 2 - INDEX.width / 2 }, facing && { borderTopColor: color.aqua }]}
      />
      <View style={[styles.layer, styles.middle]}>
        {bearing === null ? (
          <Picture source={require('@/src/assets/qibla/kaaba.png')} size={kaaba} />
        ) : (
          <Picture source={require('@/src/assets/app/velmo-mark.png')} size={size * MARK_BOX} />
        )}
      </View>
    </View>
  );
}

// Lengths as shares of the dial's size, radii as shares of its half.
const MARK_BOX = 0.17;
const KAABA_BOX = 0.2;
const KAABA_RADIUS = 0.708;
const CARDINAL = { radius: 0.6, box: 0.16, type: 0.074, ink: color.goldLine };
const BETWEEN = { radius: 0.61, box: 0.12, type: 0.038, ink: 'rgba(246, 236, 216, 0.78)' };
/** In px: smaller letters can't be read. */
const FONT_SIZE_MIN = 11;
/** The gem on the rim beyond the Kaaba, where the bearing is read. */
const GEM_BOX = 0.018;
const INDEX = { width: 14, height: 12, above: 4 };

/** The Kaaba would hide half of a letter this near to the qibla. */
const COVERED_DEGREES = 18;
const covers = (bearing: number | null, { angle }: DialMark) =>
  bearing !== null && Math.abs(angleBetween(bearing, angle)) < COVERED_DEGREES;

/** Animates an angle to each new direction the short way round, so it can grow beyond a whole turn. */
function useTurn(direction: number): SharedValue<number> {
  const reducedMotion = useReducedMotion();
  const target = useRef(direction);
  const angle = useSharedValue(direction);
  useEffect(() => {
    target.current += angleBetween(target.current, direction);
    angle.value = reducedMotion
      ? target.current
      : withTiming(target.current, { duration: TURN_MS, easing: Easing.out(Easing.quad) });
  }, [angle, direction, reducedMotion]);
  return angle;
}

function Rotated({ by, testID, children }: { by: SharedValue<number>; testID: string; children: ReactNode }) {
  const turned = useAnimatedStyle(() => ({ transform: [{ rotate: `${by.value}deg` }] }));
  return (
    <Animated.View testID={testID} style={[styles.layer, turned]}>
      {children}
    </Animated.View>
  );
}

type UprightProps = {
  by: SharedValue<number>;
  at: { x: number; y: number };
  box: number;
  children: ReactNode;
};

/** Keeps its children upright, however the layer beneath them is turned. */
function Upright({ by, at, box, children }: UprightProps) {
  const back = useAnimatedStyle(() => ({ transform: [{ rotate: `${-by.value}deg` }] }));
  const place = { left: at.x - box / 2, top: at.y - box / 2, width: box, height: box };
  return <Animated.View style={[styles.middle, styles.placed, place, back]}>{children}</Animated.View>;
}

type LetterProps = {
  mark: DialMark;
  look: { radius: number; box: number; type: number; ink: string };
  size: number;
  dial: SharedValue<number>;
  covered?: boolean;
};

function Letter({ mark: { key, angle }, look, size, dial, covered = false }: LetterProps) {
  const { t } = useI18n();
  const [radius, turn] = [(look.radius * size) / 2, (angle * Math.PI) / 180];
  const at = { x: size / 2 + radius * Math.sin(turn), y: size / 2 - radius * Math.cos(turn) };
  const fontSize = Math.max(FONT_SIZE_MIN, size * look.type);
  const type: TextStyle = {
    fontSize,
    lineHeight: fontSize * 1.2,
    color: key === 'qibla.north' ? color.north : look.ink,
    opacity: covered ? 0 : 1,
  };
  return (
    <Upright by={dial} at={at} box={size * look.box}>
      <Text allowFontScaling={false} style={[styles.letter, type]}>
        {t(key)}
      </Text>
    </Upright>
  );
}

const Picture = ({ size, ...picture }: { source: ImageSource; size: number; testID?: string }) => (
  <Image
    {...picture}
    contentFit="contain"
    cachePolicy="memory"
    aria-hidden
    style={{ width: size, height: size }}
  />
);

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill },
  middle: { alignItems: 'center', justifyContent: 'center' },
  placed: { position: 'absolute' },
  glow: { borderWidth: 2, borderColor: color.aqua, boxShadow: `0 0 28px 4px ${color.aquaGlow}` },
  gem: {
    position: 'absolute',
    transform: [{ rotate: '45deg' }],
    backgroundColor: color.cream,
    boxShadow: `0 0 0 1.5px ${color.night}`,
  },
  letter: { fontFamily: font.caps },
  index: {
    position: 'absolute',
    top: -INDEX.above,
    borderLeftWidth: INDEX.width / 2,
    borderRightWidth: INDEX.width / 2,
    borderTopWidth: INDEX.height,
    borderColor: 'transparent',
    borderTopColor: color.cream,
  },
});
