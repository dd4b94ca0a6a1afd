import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { timesRoom, UPRIGHT_TEXT_CAP, uprightFit } from '@/core/home/hero-fit';
import { railGuess } from '@/core/home/rail-layout';
import { FitText } from '@/src/platform/fit-text';
import { useFontScale } from '@/src/platform/font-scale';
import { useTextScale } from '@/src/ui/display';
import { Gradient } from '@/src/ui/Gradient';
import { Countdown } from './Countdown';
import { Crossfade } from './Crossfade';
import { HeroChips } from './HeroChips';
import { MainTimes } from './HeroTimes';
import {
  chipHandlers,
  HeroButton,
  heroText,
  MasjidLine,
  phoneText,
  RailBlock,
  signProps,
  tabletText,
  useSidePadding,
} from './hero-parts';
import { Layer, StageText } from './pieces';
import { HERO_POOL } from './skies';
import { useHero, useHomeView } from './use-home-view';
import { useMeasuredHeight } from './use-measured-height';
import type { WorldProps } from './worlds';

const PADDING = { top: 8, bottom: 10 };
/** On a lower stage only the date above it tells the day of Ramadan. */
const ROOM_FOR_DAY = 440;
/** The estimated height of a row of chips, and the width from which two stand side by side. */
const CHIP_ROW = 37;
const TWO_CHIPS_WIDTH = 450;

/**
 * The hero of an upright stage, from the place down to the day's rail. On a small phone it leaves out what doesn't fit.
 */
export function UprightHero(world: WorldProps) {
  const { frame, model, masjid, place } = world;
  const { shift, tablet, width } = frame;
  const hero = useHero(model);
  const textScale = useTextScale();
  const fontScale = useFontScale();
  const look = tablet ? tabletText : phoneText;
  const cap = UPRIGHT_TEXT_CAP;
  const scale = Math.min(fontScale, cap);
  const lineHeight = textScale(tablet ? 23 : 20);

  const room = frame.height - frame.top - frame.bottom;
  const chips = world.chips.filter(({ id }) => id !== 'day' || room >= ROOM_FOR_DAY);
  const iqamahs = useHomeView(model, ({ rail }) => rail.iqamahs);
  const fast = useHomeView(model, ({ rail }) => rail.fast !== null);
  const texts = [width, fontScale, textScale(100)].join('|');
  const [placeHeight, measurePlace] = useMeasuredHeight(`${texts}|${masjid}|${place}`);
  const [chipsHeight, measureChips] = useMeasuredHeight(`${texts}|${chips.map(({ text }) => text)}`);
  const [countdownHeight, measureLine] = useMeasuredHeight(texts);
  const [railHeight, measureRail] = useMeasuredHeight(`${texts}|${iqamahs}|${fast}`);
  const fit = (extra: number) =>
    uprightFit(
      room - PADDING.top - PADDING.bottom,
      {
        place: placeHeight ?? (look.title.lineHeight + (masjid ? look.place.lineHeight + 3 : 0)) * scale,
        chips: chips.length && (chipsHeight ?? CHIP_ROW * (width < TWO_CHIPS_WIDTH ? chips.length : 1)),
        label: look.label.lineHeight * scale,
        name: look.name.lineHeight * scale,
        times: timesRoom(scale, tablet),
        line: countdownHeight ?? textScale(26) * scale,
        extra,
        rail: railHeight ?? railGuess(fontScale, { iqamahs, fast }),
      },
      tablet,
    );
  // Keeps room for an empty extra line, so that nothing moves when its text comes, unless the other lines need the
  // room.
  const withExtra = fit(lineHeight * scale);
  const { show, gaps } = hero.extra || withExtra.isAiry ? withExtra : fit(0);
  const isMeasured =
    (!show.place || placeHeight !== null) &&
    (!show.chips || chipsHeight !== null) &&
    (!show.rail || railHeight !== null);
  return (
    <View
      style={[
        styles.world,
        useSidePadding(),
        { paddingTop: frame.top + PADDING.top, paddingBottom: frame.bottom + PADDING.bottom },
        !useHasBeenTrue(isMeasured || withExtra.isAiry) && styles.unmeasured,
      ]}
    >
      <View style={styles.column}>
        <Gradient spec={HERO_POOL} pointerEvents="none" style={styles.pool} />
        <View style={styles.above} />
        {show.place && (
          <View onLayout={measurePlace} style={styles.place}>
            {masjid !== '' && (
              <Layer shift={shift} depth={1}>
                <MasjidLine masjid={masjid} lines={2} style={look.title} />
              </Layer>
            )}
            <Layer shift={shift} depth={1}>
              <StageText
                testID="home.hero.place"
                numberOfLines={1}
                style={[heroText.title, masjid ? look.place : look.title]}
              >
                {place}
              </StageText>
            </Layer>
          </View>
        )}
        {show.chips && (
          <Layer shift={shift} depth={1} onLayout={measureChips}>
            <HeroChips chips={chips} handlers={chipHandlers(world)} cap={cap} />
          </Layer>
        )}
        <HeroButton {...world} style={[styles.hero, { marginTop: gaps.place + gaps.chips }]}>
          {show.label && (
            <Layer shift={shift} depth={1} testID="home.hero.label" style={{ marginBottom: gaps.label }}>
              <Crossfade value={hero.label}>
                {(label) => <StageText style={[heroText.label, look.label]}>{label.toUpperCase()}</StageText>}
              </Crossfade>
            </Layer>
          )}
          <Layer shift={shift} depth={3} testID="home.hero.name">
            <Crossfade value={hero.name}>
              {(name) => (
                <FitText scaleCap={cap} style={[heroText.name, look.name]}>
                  {name.toUpperCase()}
                </FitText>
              )}
            </Crossfade>
          </Layer>
          <Layer shift={shift} depth={2} style={{ marginTop: gaps.times }} testID="home.hero.times">
            <MainTimes hero={hero} tablet={tablet} cap={cap} sign={signProps(world, hero)} width={width} />
          </Layer>
          {show.line && (
            <Layer shift={shift} depth={2} style={{ marginTop: gaps.line }} onLayout={measureLine}>
              <Countdown model={model} width={width} tablet={tablet} compact={false} cap={cap} />
            </Layer>
          )}
          {show.extra && (
            <Layer shift={shift} depth={1} style={{ marginTop: gaps.extra, minHeight: lineHeight * scale }}>
              <Crossfade value={hero.extra}>
                {(extra) => (
                  <FitText
                    scaleCap={cap}
                    style={[heroText.extra, { fontSize: textScale(tablet ? 17 : 14.5), lineHeight }]}
                  >
                    {extra}
                  </FitText>
                )}
              </Crossfade>
            </Layer>
          )}
        </HeroButton>
        <View style={[styles.below, { minHeight: gaps.rail }]} />
      </View>
      {show.rail && (
        <View onLayout={measureRail}>
          <RailBlock {...world} />
        </View>
      )}
    </View>
  );
}

function useHasBeenTrue(now: boolean) {
  const [ever, setEver] = useState(now);
  if (now && !ever) setEver(true);
  return now || ever;
}

const styles = StyleSheet.create({
  world: { flex: 1 },
  // Hidden until it is measured, since the lines may overlap on a low stage.
  unmeasured: { opacity: 0 },
  column: { flex: 1, alignItems: 'center', paddingHorizontal: 18 },
  pool: { position: 'absolute', top: 0, bottom: 0, width: '132%', maxWidth: 900 },
  // A little above the middle, so that more of the land below stays free.
  above: { flexGrow: 2 },
  below: { flexGrow: 3 },
  place: { maxWidth: '100%' },
  hero: { width: '100%' },
});
