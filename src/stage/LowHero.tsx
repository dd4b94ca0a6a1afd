import { StyleSheet, View } from 'react-native';
import { COMPACT_TEXT_CAP, compactFit, compactGuess, fittedLineBox } from '@/core/home/hero-fit';
import { railGuess } from '@/core/home/rail-layout';
import { FitText } from '@/src/platform/fit-text';
import { useFontScale } from '@/src/platform/font-scale';
import { useTextScale } from '@/src/ui/display';
import { Gradient } from '@/src/ui/Gradient';
import { Countdown } from './Countdown';
import { Crossfade } from './Crossfade';
import { HeroChips, SHRINKS_FIRST } from './HeroChips';
import { MainTimes } from './HeroTimes';
import {
  chipHandlers,
  HeroButton,
  heroText,
  MasjidLine,
  phoneText,
  RailBlock,
  signProps,
  useSidePadding,
} from './hero-parts';
import { Layer, StageText } from './pieces';
import { LOW_POOL } from './skies';
import { useHero, useHomeView } from './use-home-view';
import { useMeasuredHeight } from './use-measured-height';
import type { WorldProps } from './worlds';

/** Keeps the rail clear of the deck's handle at the foot of the stage. */
const HANDLE_ROOM = 10;

/** The hero of a low stage: the name and its times side by side, and as many other rows as fit. */
export function LowHero(world: WorldProps) {
  const { frame, model, chips, masjid, place } = world;
  const { shift, width } = frame;
  const hero = useHero(model);
  const iqamahs = useHomeView(model, ({ rail }) => rail.iqamahs);
  const fast = useHomeView(model, ({ rail }) => rail.fast !== null);
  const textScale = useTextScale();
  const fontScale = useFontScale();
  const cap = COMPACT_TEXT_CAP;
  const fitScale = Math.min(fontScale, cap);

  const placeKey = [fontScale, masjid, place, ...chips.map(({ id, text }) => id + text)].join('|');
  const [placeHeight, measurePlace] = useMeasuredHeight(placeKey);
  const [timesHeight, measureTimes] = useMeasuredHeight();
  const [railHeight, measureRail] = useMeasuredHeight();
  const guess = compactGuess({
    fontScale,
    textSize: textScale(100) / 100,
    chips: chips.length > 0,
    // Always keeps room for the extra line, so that nothing moves when it comes or goes.
    extra: true,
  });
  const room = frame.height - frame.top - frame.bottom - HANDLE_ROOM;
  const heights = {
    ...guess,
    place: placeHeight === null ? guess.place : placeHeight + 8,
    times: timesHeight ?? guess.times,
    rail: railHeight ?? railGuess(fontScale, { iqamahs, fast }),
  };
  const withPlace = compactFit(room, heights);
  // If the place and its chips are hidden, the chip that says that no adhan will sound takes the room of the extra
  // line.
  const quiet = withPlace.place ? [] : chips.filter(({ id }) => id === 'quiet');
  const quietHeight = 16 + 17 * fitScale;
  const show = quiet.length
    ? compactFit(room, { ...heights, place: Number.POSITIVE_INFINITY, extra: quietHeight })
    : withPlace;
  const countdown = show.line && (
    <Layer shift={shift} depth={2} style={{ marginTop: show.lineUnderName ? 4 : 8 }}>
      <Countdown model={model} width={width} tablet={false} compact cap={cap} />
    </Layer>
  );
  return (
    <View
      style={[
        styles.world,
        useSidePadding(),
        { paddingTop: frame.top, paddingBottom: frame.bottom + HANDLE_ROOM },
      ]}
    >
      <Gradient spec={LOW_POOL} pointerEvents="none" style={StyleSheet.absoluteFill} />
      {show.place && (
        <Layer shift={shift} depth={1} style={styles.place}>
          <View style={styles.placeRow} onLayout={measurePlace}>
            {masjid !== '' && <MasjidLine masjid={masjid} lines={1} style={phoneText.title} />}
            <StageText
              testID="home.hero.place"
              numberOfLines={1}
              maxFontSizeMultiplier={cap}
              style={[heroText.title, styles.placeText, !masjid && phoneText.title]}
            >
              {place}
            </StageText>
            <HeroChips chips={chips} handlers={chipHandlers(world)} cap={cap} style={styles.chips} />
          </View>
        </Layer>
      )}
      <HeroButton row {...world} style={styles.hero}>
        <View style={styles.half}>
          {show.label && (
            <Layer shift={shift} depth={1} testID="home.hero.label">
              <Crossfade value={hero.label}>
                {(label) => (
                  <StageText
                    numberOfLines={1}
                    maxFontSizeMultiplier={cap}
                    style={[heroText.label, phoneText.label]}
                  >
                    {label.toUpperCase()}
                  </StageText>
                )}
              </Crossfade>
            </Layer>
          )}
          <Layer
            shift={shift}
            depth={3}
            testID="home.hero.name"
            style={{ height: fittedLineBox(46, fitScale), marginTop: show.label ? 2 : 0 }}
          >
            <Crossfade value={hero.name}>
              {(name) => (
                <FitText scaleCap={cap} style={[heroText.name, phoneText.name]}>
                  {name.toUpperCase()}
                </FitText>
              )}
            </Crossfade>
          </Layer>
          {show.extra && quiet.length > 0 && <View style={{ height: quietHeight }} />}
          {show.extra && quiet.length === 0 && (
            <Layer
              shift={shift}
              depth={1}
              style={{ height: fittedLineBox(textScale(20), fitScale), marginTop: 8 }}
            >
              <Crossfade value={hero.extra}>
                {(extra) => (
                  <FitText
                    scaleCap={cap}
                    style={[heroText.extra, { fontSize: textScale(14.5), lineHeight: textScale(20) }]}
                  >
                    {extra}
                  </FitText>
                )}
              </Crossfade>
            </Layer>
          )}
          {show.lineUnderName && countdown}
        </View>
        <View style={styles.half}>
          <Layer shift={shift} depth={2} testID="home.hero.times" onLayout={measureTimes}>
            <MainTimes hero={hero} tablet={false} cap={cap} sign={signProps(world, hero)} width={width / 2} />
          </Layer>
          {!show.lineUnderName && countdown}
        </View>
      </HeroButton>
      {show.extra && quiet.length > 0 && (
        <Layer shift={shift} depth={1} style={styles.quiet}>
          <HeroChips chips={quiet} handlers={chipHandlers(world)} cap={cap} style={styles.quietChip} />
        </Layer>
      )}
      {show.rail && (
        <View onLayout={measureRail}>
          <RailBlock {...world} />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  world: { flex: 1 },
  place: { marginBottom: 8, paddingHorizontal: 18 },
  placeRow: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 12 },
  placeText: { flexShrink: 1, maxWidth: '40%', fontSize: 15, lineHeight: 20 },
  // Shortens the chips before the names.
  chips: { flexShrink: SHRINKS_FIRST, flexWrap: 'nowrap', marginTop: 0 },
  hero: { flex: 1, paddingHorizontal: 18 },
  half: { flex: 1, minWidth: 0 },
  // Over the hero's start half, which is one button for screen readers.
  quiet: { width: '50%', height: 0, paddingStart: 18, justifyContent: 'flex-end' },
  quietChip: { flexShrink: 0, marginTop: 0, marginBottom: 4 },
});
