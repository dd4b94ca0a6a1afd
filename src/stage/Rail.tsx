import { memo, type ReactNode, useContext } from 'react';
import {
  type DimensionValue,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import Animated, { cubicBezier } from 'react-native-reanimated';
import {
  columnCentre,
  onSixColumns,
  RAIL_FONT_CAP,
  RAIL_LINE,
  RAIL_TEXT,
  railSummary,
} from '@/core/home/rail-layout';
import type { RailFast, RailSlot, RailView } from '@/core/home/rail-view';
import { FitText } from '@/src/platform/fit-text';
import { useFontScale } from '@/src/platform/font-scale';
import { Text } from '@/src/platform/text';
import { useView } from '@/src/state/use-view';
import { useI18n } from '@/src/ui/i18n';
import { Tap } from '@/src/ui/Tap';
import { color, font, stageEdge, tabular } from '@/src/ui/theme';
import { StageActive } from './world-frame';

type Props = {
  railAt: (now: Date) => RailView;
  tablet: boolean;
  reducedMotion: boolean;
  onPress: () => void;
  /** What a press does, for screen readers. */
  label: string;
};

/** The day under the hero: the five prayers and sunrise, and how far the day has come. */
export function Rail({ railAt, tablet, reducedMotion, onPress, label }: Props) {
  const i18n = useI18n();
  // Leaves out how far the day has come, which changes every minute, so that the rail doesn't re-render for it.
  const day = useView(
    (now) => {
      const rail = railAt(now);
      return { ...rail, progress: 0, fast: rail.fast && { ...rail.fast, lit: 0 } };
    },
    [railAt],
  );
  const { slots, sunrise, iqamahs, fast } = day;
  const place = (position: number) => columnCentre(onSixColumns(position, sunrise.at));
  const [fajr, ...others] = slots.map((slot) => (
    <Column
      key={slot.prayer}
      testID={`home.rail.${slot.prayer}`}
      name={slot.name}
      time={slot.time}
      iqamah={iqamahs ? slot.iqamah || ' ' : undefined}
      tablet={tablet}
      text={TEXT[slot.state]}
    >
      <View style={[styles.ring, tablet && styles.ringTablet, RING[slot.state]]}>
        <View style={[styles.dot, tablet && styles.dotTablet, DOT[slot.state]]} />
      </View>
    </Column>
  ));
  return (
    <Tap
      testID="home.rail"
      aria-label={`${railSummary(day, i18n)}. ${label}`}
      onPress={onPress}
      style={[styles.rail, fast && styles.roomForCaps]}
      pressedStyle={styles.pressed}
    >
      <View style={[styles.lines, fast && styles.underCaps]}>
        <RailLine from={place(0)} to={place(1)} style={styles.track} />
        {fast && <FastBand fast={fast} place={place} />}
        <Progress railAt={railAt} place={place} reducedMotion={reducedMotion} />
      </View>
      <View style={styles.columns}>
        {fajr}
        <Column
          testID="home.rail.sunrise"
          name={i18n.prayer('sunrise')}
          time={sunrise.time}
          iqamah={iqamahs ? ' ' : undefined}
          tablet={tablet}
          text={styles.faint}
        >
          <View style={[styles.ring, tablet && styles.ringTablet]}>
            <View style={[styles.sun, sunrise.past && styles.past]} />
          </View>
        </Column>
        {others}
      </View>
    </Tap>
  );
}

type Place = (position: number) => number;

/** The line up to the present moment. A component of its own, since it re-renders every minute. */
function Progress({
  railAt,
  place,
  reducedMotion,
}: Pick<Props, 'railAt' | 'reducedMotion'> & { place: Place }) {
  const { fast, progress } = useView(railAt, [railAt]);
  return (
    <>
      {fast && <RailLine from={place(fast.from)} to={place(fast.lit)} style={styles.fastLit} />}
      <RailLine from={place(0)} to={place(progress)} style={styles.done}>
        <Bead reducedMotion={reducedMotion} />
      </RailLine>
    </>
  );
}

const Bead = memo(function Bead({ reducedMotion }: { reducedMotion: boolean }) {
  const awake = useContext(StageActive);
  return (
    <View style={styles.bead}>
      <Animated.View style={[styles.glow, !reducedMotion && awake && PULSE]} />
      <View style={styles.light} />
    </View>
  );
});

const percent = (value: number): DimensionValue => `${value}%`;

type LineProps = { from: number; to: number; style: StyleProp<ViewStyle>; children?: ReactNode };

const RailLine = ({ from, to, style, children }: LineProps) => (
  <View style={[styles.line, style, { left: percent(from), width: percent(Math.max(0, to - from)) }]}>
    {children}
  </View>
);

function FastBand({ fast, place }: { fast: RailFast; place: Place }) {
  const [from, to] = [fast.from, fast.to].map(place);
  return (
    <>
      <View testID="home.rail.fast" style={styles.fill}>
        <RailLine from={from} to={to} style={styles.fast} />
      </View>
      <View style={[styles.cap, { left: percent(from) }]}>
        <FastLabel>{fast.start}</FastLabel>
      </View>
      <View style={[styles.cap, styles.capAround, { left: percent(to) }]}>
        <FastLabel>{fast.end}</FastLabel>
      </View>
    </>
  );
}

const FastLabel = ({ children }: { children: string }) => (
  <Text numberOfLines={1} maxFontSizeMultiplier={RAIL_FONT_CAP} style={styles.capText}>
    {children.toUpperCase()}
  </Text>
);

type ColumnProps = {
  testID: string;
  name: string;
  time: string;
  iqamah?: string;
  tablet: boolean;
  text: object;
  children: ReactNode;
};

function Column({ testID, name, time, iqamah, tablet, text, children }: ColumnProps) {
  const { words, small } = SIZES[tablet ? 'tablet' : 'phone'];
  return (
    <View testID={testID} style={styles.column}>
      <View style={styles.ringRow}>{children}</View>
      <Row size={words} style={text}>
        {name}
      </Row>
      <Row size={words} style={[styles.time, text]}>
        {time}
      </Row>
      {iqamah !== undefined && (
        <Row size={small} style={[styles.time, text]}>
          {iqamah}
        </Row>
      )}
    </View>
  );
}

const SIZES = { phone: { words: 13, small: 12 }, tablet: { words: 17, small: 15 } };

/** Keeps its height also if a long word has shrunk. */
function Row({ size, style, children }: { size: number; style: StyleProp<TextStyle>; children: string }) {
  const lineHeight = size * RAIL_LINE;
  const height = lineHeight * Math.min(RAIL_FONT_CAP, Math.max(1, useFontScale()));
  return (
    <View style={[styles.row, { height }]}>
      <FitText {...RAIL_TEXT} style={[styles.text, { fontSize: size, lineHeight }, style]}>
        {children}
      </FitText>
    </View>
  );
}

const PULSE = {
  animationName: {
    from: { opacity: 0.75, transform: [{ scale: 1 }] },
    to: { opacity: 0.4, transform: [{ scale: 1.5 }] },
  },
  animationDuration: 1300,
  animationTimingFunction: cubicBezier(0.45, 0, 0.55, 1),
  animationIterationCount: 'infinite',
  animationDirection: 'alternate',
} as const;

/** Wide enough for any label at the fast's end. */
const CAP_ROOM = 120;
/** The middle of the rings' row, where the track runs. */
const TRACK_Y = 11.5;
const circle = (size: number): ViewStyle => ({ width: size, height: size, borderRadius: size / 2 });
const GOLD_GLOW = 'rgba(245, 194, 124, 0.55)';

const styles = StyleSheet.create({
  rail: { paddingTop: 2 },
  roomForCaps: { paddingTop: 22 },
  pressed: { opacity: 0.7 },
  fill: { ...StyleSheet.absoluteFill },
  lines: { position: 'absolute', top: 2, left: 0, right: 0, height: 23 },
  underCaps: { top: 22 },
  line: { position: 'absolute', top: TRACK_Y - 0.75, height: 1.5, borderRadius: 1 },
  track: { backgroundColor: 'rgba(246, 236, 216, 0.28)' },
  done: { backgroundColor: color.gold },
  fast: { top: TRACK_Y - 2.5, height: 5, borderRadius: 3, backgroundColor: 'rgba(201, 169, 110, 0.35)' },
  fastLit: {
    top: TRACK_Y - 2.5,
    height: 5,
    borderRadius: 3,
    backgroundColor: color.goldLine,
    boxShadow: `0 0 8px ${GOLD_GLOW}`,
  },
  cap: { position: 'absolute', top: -20 },
  capAround: { width: CAP_ROOM, marginLeft: -CAP_ROOM / 2, alignItems: 'center' },
  capText: {
    ...stageEdge,
    fontFamily: font.caps,
    fontSize: 11,
    lineHeight: 14,
    letterSpacing: 1.2,
    color: color.gold,
  },
  bead: {
    position: 'absolute',
    right: 0,
    top: 0.75,
    width: 0,
    height: 0,
    alignItems: 'center',
    justifyContent: 'center',
  },
  glow: {
    position: 'absolute',
    ...circle(18),
    opacity: 0.75,
    backgroundColor: 'rgba(245, 194, 124, 0.35)',
    boxShadow: `0 0 8px ${GOLD_GLOW}`,
  },
  light: { position: 'absolute', ...circle(7), backgroundColor: '#fff6e2' },
  columns: { flexDirection: 'row' },
  column: { flex: 1, minWidth: 0, alignItems: 'center', paddingHorizontal: 2 },
  ringRow: { height: 23, alignItems: 'center', justifyContent: 'center' },
  ring: { ...circle(17), alignItems: 'center', justifyContent: 'center' },
  ringTablet: circle(21),
  dot: { ...circle(9), borderWidth: 1, borderColor: color.cream3, backgroundColor: color.night },
  dotTablet: circle(11),
  sun: { ...circle(5), backgroundColor: color.cream3 },
  past: { backgroundColor: color.goldLine, borderColor: color.goldLine },
  row: { maxWidth: '100%', marginBottom: 1, justifyContent: 'center' },
  text: { ...stageEdge, fontFamily: font.text, color: color.cream2 },
  time: { ...tabular, fontFamily: font.numeral },
  faint: { color: color.cream3 },
  plain: { color: color.cream },
  gold: { color: color.gold },
  ringOn: { backgroundColor: 'rgba(245, 194, 124, 0.25)' },
  ringNext: { backgroundColor: 'rgba(111, 224, 239, 0.16)' },
  dotOn: { backgroundColor: color.gold, borderColor: color.gold },
  dotNext: { borderColor: color.aqua },
});

type Looks = Record<RailSlot['state'], object>;
const TEXT: Looks = { on: styles.gold, next: styles.plain, past: {}, '': {} };
const RING: Looks = { on: styles.ringOn, next: styles.ringNext, past: {}, '': {} };
const DOT: Looks = { on: styles.dotOn, next: styles.dotNext, past: styles.past, '': {} };
