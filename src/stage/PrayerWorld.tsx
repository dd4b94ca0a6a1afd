import { type ComponentProps, useCallback, useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { railGuess } from '@/core/home/rail';
import {
  COMPACT_TEXT_CAP,
  compactFit,
  compactGuess,
  fittedLineBox,
  UPRIGHT_TEXT_CAP,
} from '@/core/stage/hero-fit';
import { heroSpoken } from '@/core/stage/hero-words';
import { Rail } from '@/src/home/Rail';
import { FitText } from '@/src/platform/fit-text';
import { useFontScale } from '@/src/platform/font-scale';
import { openPlace } from '@/src/shell/openers';
import { useTextScale } from '@/src/ui/display';
import { Gradient } from '@/src/ui/Gradient';
import { useI18n } from '@/src/ui/i18n';
import { useSides } from '@/src/ui/layout';
import { Tap } from '@/src/ui/Tap';
import { color, font, stageEdge } from '@/src/ui/theme';
import { Chips } from './Chips';
import { Countdown } from './Countdown';
import { HeroTimes } from './HeroTimes';
import { Layer, StageText, spaced } from './pieces';
import { Scene } from './Scene';
import { HERO_POOL } from './skies';
import type { WorldProps } from './worlds';

export const PrayerGround = ({ model }: WorldProps) => <Scene stage night={model.view.dim} />;

/** The home's hero: the prayer at hand or the next one, between the place and the day's rail. */
export const PrayerWorld = (world: WorldProps) =>
  world.frame.compact ? <LowWorld {...world} /> : <UprightWorld {...world} />;

function UprightWorld(world: WorldProps) {
  const { frame, model, chips, masjid, place } = world;
  const { shift, tablet, width } = frame;
  const { hero } = model.view;
  const textScale = useTextScale();
  const look = tablet ? tabletStyles : phoneStyles;
  const cap = UPRIGHT_TEXT_CAP;
  return (
    <View
      style={[
        styles.world,
        useSidePadding(),
        { paddingTop: frame.top + 8, paddingBottom: frame.bottom + 10 },
      ]}
    >
      <View style={styles.column}>
        <Gradient spec={HERO_POOL} pointerEvents="none" style={styles.pool} />
        <View style={styles.above} />
        {masjid !== '' && (
          <Layer shift={shift} depth={1}>
            <MasjidLine masjid={masjid} lines={2} style={look.title} />
          </Layer>
        )}
        <Layer shift={shift} depth={1}>
          <StageText
            testID="home.hero.place"
            numberOfLines={1}
            style={[
              styles.title,
              masjid ? look.place : look.title,
              styles.apart,
              chips.length > 0 && styles.close,
            ]}
          >
            {place}
          </StageText>
        </Layer>
        {chips.length > 0 && (
          <Layer shift={shift} depth={1}>
            <Chips chips={chips} doors={doorsOf(world)} cap={cap} />
          </Layer>
        )}
        <HeroButton {...world} style={styles.hero}>
          <Layer shift={shift} depth={1}>
            <StageText style={[styles.label, look.label]}>{hero.label.toUpperCase()}</StageText>
          </Layer>
          <Layer shift={shift} depth={3} style={look.nameRow}>
            <FitText scaleCap={cap} style={[styles.name, look.name]}>
              {hero.name.toUpperCase()}
            </FitText>
          </Layer>
          <Layer shift={shift} depth={2} style={styles.times} testID="home.hero.times">
            <HeroTimes hero={hero} big tablet={tablet} cap={cap} sign={signOf(world)} />
          </Layer>
          <Layer shift={shift} depth={2} style={look.line}>
            <Countdown parts={hero.line} width={width} tablet={tablet} compact={false} cap={cap} />
          </Layer>
          {hero.extra !== '' && (
            <Layer shift={shift} depth={1} style={styles.extraRow}>
              <StageText style={[styles.extra, { fontSize: textScale(tablet ? 17 : 14.5) }]}>
                {hero.extra}
              </StageText>
            </Layer>
          )}
        </HeroButton>
        <View style={styles.below} />
      </View>
      <RailBlock {...world} />
    </View>
  );
}

/** On a low stage the name and its times stand side by side, and rows give way until the rest fits. */
function LowWorld(world: WorldProps) {
  const { frame, model, chips, masjid, place } = world;
  const { shift, width } = frame;
  const { hero, rail } = model.view;
  const textScale = useTextScale();
  const fontScale = useFontScale();
  const cap = COMPACT_TEXT_CAP;
  const fitScale = Math.min(fontScale, cap);

  const placeKey = [fontScale, masjid, place, ...chips.map(({ id, text }) => id + text)].join('|');
  const [placeHeight, measurePlace] = useHeight(placeKey);
  const [timesHeight, measureTimes] = useHeight();
  const [railHeight, measureRail] = useHeight();
  const guess = compactGuess({
    fontScale,
    textSize: textScale(100) / 100,
    chips: chips.length > 0,
    extra: hero.extra !== '',
    times: hero.steps?.length ? (hero.now ? 'stepRow' : 'steps') : 'columns',
  });
  const show = compactFit(frame.height - frame.top - frame.bottom - 8, {
    ...guess,
    place: placeHeight === null ? guess.place : placeHeight + 8,
    times: timesHeight ?? guess.times,
    rail: railHeight ?? railGuess(fontScale, { iqamahs: rail.iqamahs, fast: rail.fast !== null }),
  });
  const countdown = show.line && (
    <Layer shift={shift} depth={2} style={{ marginTop: show.lineUnderName ? 4 : 8 }}>
      <Countdown parts={hero.line} width={width} tablet={false} compact cap={cap} />
    </Layer>
  );
  return (
    <View
      style={[styles.world, useSidePadding(), { paddingTop: frame.top + 4, paddingBottom: frame.bottom + 4 }]}
    >
      {show.place && (
        <Layer shift={shift} depth={1} style={styles.lowPlace}>
          <View style={styles.lowPlaceRow} onLayout={measurePlace}>
            {masjid !== '' && <MasjidLine masjid={masjid} lines={1} style={phoneStyles.title} />}
            <StageText
              testID="home.hero.place"
              numberOfLines={1}
              maxFontSizeMultiplier={cap}
              style={[styles.title, styles.lowPlaceText, !masjid && phoneStyles.title]}
            >
              {place}
            </StageText>
            <Chips chips={chips} doors={doorsOf(world)} cap={cap} style={styles.lowChips} />
          </View>
        </Layer>
      )}
      <HeroButton {...world} style={styles.lowHero}>
        <View style={styles.half}>
          {show.label && (
            <Layer shift={shift} depth={1}>
              <StageText
                testID="home.hero.label"
                numberOfLines={1}
                maxFontSizeMultiplier={cap}
                style={[styles.label, phoneStyles.label, styles.lowLabel]}
              >
                {hero.label.toUpperCase()}
              </StageText>
            </Layer>
          )}
          <Layer
            shift={shift}
            depth={3}
            testID="home.hero.name"
            style={{ height: fittedLineBox(46, fitScale), marginTop: show.label ? 2 : 0, maxWidth: '100%' }}
          >
            <FitText scaleCap={cap} style={[styles.name, phoneStyles.name]}>
              {hero.name.toUpperCase()}
            </FitText>
          </Layer>
          {show.extra && (
            <Layer
              shift={shift}
              depth={1}
              style={{ height: fittedLineBox(textScale(20), fitScale), marginTop: 8, maxWidth: '100%' }}
            >
              <FitText
                scaleCap={cap}
                style={[styles.extra, { fontSize: textScale(14.5), lineHeight: textScale(20) }]}
              >
                {hero.extra}
              </FitText>
            </Layer>
          )}
          {show.lineUnderName && countdown}
        </View>
        <View style={styles.half}>
          <Layer shift={shift} depth={2} testID="home.hero.times" onLayout={measureTimes}>
            <HeroTimes hero={hero} big tablet={false} cap={cap} sign={signOf(world)} />
          </Layer>
          {!show.lineUnderName && countdown}
        </View>
      </HeroButton>
      {show.rail && (
        <View onLayout={measureRail}>
          <RailBlock {...world} />
        </View>
      )}
    </View>
  );
}

/** Keeps clear of a camera beside the stage. */
function useSidePadding() {
  const { left, right } = useSides().column;
  return { paddingLeft: left, paddingRight: right };
}

/** A height measured under this key, in whole px; null until then. */
function useHeight(key = '') {
  const [measured, setMeasured] = useState<{ key: string; height: number } | null>(null);
  const measure = useCallback(
    ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
      const height = Math.ceil(layout.height);
      setMeasured((known) => (known?.key === key && known.height === height ? known : { key, height }));
    },
    [key],
  );
  return [measured?.key === key ? measured.height : null, measure] as const;
}

const signOf = ({ model, onSound }: WorldProps) => {
  const { sign } = model.view.hero;
  return { ...sign, onPress: () => onSound(sign.prayer) };
};

const openMasjid = () => openPlace('/masjid');

const doorsOf = ({ onSound, onTravel }: WorldProps) => ({
  stillHere: onTravel,
  timesMoved: onTravel,
  chooseMasjid: openMasjid,
  quiet: () => onSound(),
});

type Children = Pick<ComponentProps<typeof View>, 'children' | 'style'>;

/** The whole hero opens the day's times; a screen reader reaches the adhan's sound by an action of its own. */
function HeroButton({ style, children, ...world }: WorldProps & Children) {
  const i18n = useI18n();
  const { model, onRailPress } = world;
  const sign = signOf(world);
  return (
    <Tap
      testID="home.hero.main"
      aria-label={heroSpoken(model.view.hero)}
      accessibilityHint={i18n.t('home.rail.times')}
      accessibilityActions={[{ name: 'activate' }, { name: 'adhanSound', label: sign.label }]}
      onAccessibilityAction={({ nativeEvent }) =>
        nativeEvent.actionName === 'adhanSound' ? sign.onPress() : onRailPress()
      }
      onPress={onRailPress}
      style={style}
      pressedStyle={styles.pressed}
    >
      {children}
    </Tap>
  );
}

function MasjidLine({
  masjid,
  lines,
  style,
}: {
  masjid: string;
  lines: number;
  style: ComponentProps<typeof StageText>['style'];
}) {
  const i18n = useI18n();
  return (
    <Tap
      aria-label={i18n.t('home.masjid.open', { masjid })}
      hitSlop={8}
      onPress={openMasjid}
      style={styles.masjid}
      pressedStyle={styles.pressed}
    >
      <StageText numberOfLines={lines} style={[styles.title, style]}>
        {masjid} <StageText style={styles.chevron}>›</StageText>
      </StageText>
    </Tap>
  );
}

function RailBlock({ frame, model, onRailPress }: WorldProps) {
  const i18n = useI18n();
  return (
    <Layer shift={frame.shift} depth={1} style={frame.tablet ? tabletStyles.rail : phoneStyles.rail}>
      <Rail
        view={model.view.rail}
        tablet={frame.tablet}
        still={frame.still}
        label={i18n.t('home.rail.times')}
        onPress={onRailPress}
      />
    </Layer>
  );
}

const styles = StyleSheet.create({
  world: { flex: 1 },
  column: { flex: 1, alignItems: 'center', paddingHorizontal: 18 },
  pool: { ...StyleSheet.absoluteFill },
  // A little above the middle, so that more of the land below stays free.
  above: { flexGrow: 2 },
  below: { flexGrow: 3 },
  apart: { marginBottom: 26 },
  close: { marginBottom: 0 },
  masjid: { flexShrink: 1, alignItems: 'center' },
  title: { fontFamily: font.title, textAlign: 'center' },
  chevron: { fontFamily: font.text, color: color.cream3 },
  hero: { alignItems: 'center', maxWidth: '100%' },
  pressed: { opacity: 0.7 },
  label: { fontFamily: font.caps, color: color.cream2 },
  name: { ...stageEdge, fontFamily: font.caps, color: color.cream },
  times: { marginTop: 18, maxWidth: '100%' },
  extraRow: { marginTop: 10 },
  extra: { ...stageEdge, fontFamily: font.text, color: color.cream, opacity: 0.86, textAlign: 'center' },
  lowPlace: { marginBottom: 8, paddingHorizontal: 18 },
  lowPlaceRow: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 12 },
  lowPlaceText: { flexShrink: 0, maxWidth: '40%', fontSize: 15, lineHeight: 20 },
  lowChips: { flexShrink: 0, flexWrap: 'nowrap', marginTop: 0, marginBottom: 0 },
  lowHero: { flex: 1, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 18 },
  half: { flex: 1, minWidth: 0, alignItems: 'center' },
  lowLabel: { lineHeight: 15 },
});

const phoneStyles = StyleSheet.create({
  title: { fontSize: 23, lineHeight: 27 },
  place: { fontSize: 15, lineHeight: 19, marginTop: 3 },
  label: { ...spaced(4.6), fontSize: 11 },
  nameRow: { marginTop: 14, maxWidth: '100%' },
  name: { ...spaced(13.6), fontSize: 40, lineHeight: 46 },
  line: { marginTop: 14, maxWidth: '100%' },
  rail: { marginHorizontal: 14 },
});

const tabletStyles = StyleSheet.create({
  title: { fontSize: 31, lineHeight: 36 },
  place: { fontSize: 18, lineHeight: 23, marginTop: 3 },
  label: { ...spaced(5.5), fontSize: 13 },
  nameRow: { marginTop: 16, maxWidth: '100%' },
  name: { ...spaced(19.7), fontSize: 58, lineHeight: 64 },
  line: { marginTop: 26, maxWidth: '100%' },
  rail: { width: '100%', maxWidth: 680, alignSelf: 'center', paddingHorizontal: 14 },
});
