import { StyleSheet, View } from 'react-native';
import type { CivilDate } from '@/core/prayer/civil-date';
import { calendarMoonOn, calendarMoonTonight } from '@/core/stage/moon';
import { useView } from '@/src/state/use-view';
import { fadeStyle } from '@/src/ui/fade-style';
import { Gradient } from '@/src/ui/Gradient';
import { useSides } from '@/src/ui/layout';
import { color, font } from '@/src/ui/theme';
import { StageText } from '../pieces';
import { CALENDAR_SKY, STAR_FIELD } from '../skies';
import { MoonDisc } from './MoonDisc';

/** Tonight's Moon where the user is, or that of the evening of `peek`. */
export const useMoon = (peek: CivilDate | null = null) =>
  useView(
    (now, { location }, i18n) =>
      peek ? calendarMoonOn(peek, location.lat, i18n) : calendarMoonTonight(now, location.lat),
    [peek],
  );

export const MOON_SIZE = { phone: 84, tablet: 120 };
/** How far the Moon stands below the home's bars. */
export const MOON_TOP = 14;

/** The Moon's size, and its distance from the stage's right edge. */
export function useMoonPlace(width: number, tablet: boolean) {
  const { right } = useSides().column;
  return {
    size: MOON_SIZE[tablet ? 'tablet' : 'phone'],
    right: Math.max(22 + right, tablet ? width / 2 - 340 : 0),
  };
}

/** Between the words and the sky's edge. */
export const skyMargin = (width: number, tablet: boolean, room = 680) =>
  tablet ? Math.max(14, (width - room) / 2) : 14;

const MOON_FADE_MS = 200;

type Props = {
  width: number;
  top: number;
  tablet: boolean;
  peek?: CivilDate | null;
  reducedMotion?: boolean;
  /** Replaces the usual size; 0 for no Moon. */
  moonSize?: number;
  /** Replaces the usual distance from the right edge. */
  moonRight?: number;
  /** The days are scrolled to the Moon's place. */
  isMoonHidden?: boolean;
};

/** A night sky with the Moon. */
export function CalendarGround(props: Props) {
  const {
    width,
    top,
    tablet,
    peek = null,
    reducedMotion = true,
    moonSize,
    moonRight,
    isMoonHidden = false,
  } = props;
  const { elongation, turned, label } = useMoon(peek);
  const { size: usual, right: usualRight } = useMoonPlace(width, tablet);
  const right = moonRight ?? usualRight;
  const margin = skyMargin(width, tablet);
  const moonFade = fadeStyle(!isMoonHidden, reducedMotion ? 0 : MOON_FADE_MS);
  return (
    <View style={styles.sky}>
      <Gradient spec={CALENDAR_SKY} style={styles.fill} />
      {STAR_FIELD.map(({ x, y, radius, opacity }) => (
        <View key={`${x} ${y}`} style={[styles.star, starAt(x * margin, y, 2.8 * radius), { opacity }]} />
      ))}
      {label && moonSize !== 0 && (
        <StageText
          testID="home.calendar.moonLabel"
          numberOfLines={1}
          maxFontSizeMultiplier={1.3}
          style={[moonLabel, { top: top + 1, right }, moonFade]}
        >
          {label.toUpperCase()}
        </StageText>
      )}
      {moonSize !== 0 && (
        <View testID="home.calendar.moon" style={[styles.moon, { top: top + MOON_TOP, right }, moonFade]}>
          <MoonDisc
            elongation={elongation}
            turned={turned}
            size={moonSize ?? usual}
            reducedMotion={reducedMotion}
          />
        </View>
      )}
    </View>
  );
}

const starAt = (x: number, y: number, size: number) => ({
  [x < 0 ? 'left' : 'right']: Math.abs(x) - size / 2,
  top: `${y}%` as const,
  width: size,
  height: size,
  borderRadius: size / 2,
  marginTop: -size / 2,
});

const styles = StyleSheet.create({
  fill: { ...StyleSheet.absoluteFill },
  sky: { ...StyleSheet.absoluteFill, backgroundColor: '#02080d' },
  star: { position: 'absolute', backgroundColor: '#fff' },
  moon: { position: 'absolute' },
  label: {
    position: 'absolute',
    fontFamily: font.caps,
    fontSize: 11,
    lineHeight: 12,
    letterSpacing: 1.6,
    color: color.cream2,
  },
});

export const moonLabel = styles.label;
