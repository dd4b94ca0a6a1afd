import { StyleSheet, View } from 'react-native';
import { UPRIGHT_TEXT_CAP } from '@/core/home/hero-fit';
import { FitText } from '@/src/platform/fit-text';
import { useFontScale } from '@/src/platform/font-scale';
import { useTextScale } from '@/src/ui/display';
import { Gradient } from '@/src/ui/Gradient';
import { Chips } from './Chips';
import { Countdown } from './Countdown';
import { Dissolve } from './Dissolve';
import { MainTimes } from './HeroTimes';
import {
  doorsOf,
  HeroButton,
  MasjidLine,
  onPhone,
  onTablet,
  RailBlock,
  signOf,
  useSidePadding,
  words,
} from './hero-parts';
import { Layer, StageText } from './pieces';
import { HERO_POOL } from './skies';
import { useHero } from './use-home';
import type { WorldProps } from './worlds';

/** One line under the other, from the place down to the day's rail. */
export function UprightHero(world: WorldProps) {
  const { frame, model, chips, masjid, place } = world;
  const { shift, tablet, width } = frame;
  const hero = useHero(model);
  const textScale = useTextScale();
  const look = tablet ? onTablet : onPhone;
  const cap = UPRIGHT_TEXT_CAP;
  const scale = Math.min(useFontScale(), cap);
  const lineHeight = textScale(tablet ? 23 : 20);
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
        <Layer shift={shift} depth={1} style={styles.place}>
          <StageText
            testID="home.hero.place"
            numberOfLines={1}
            style={[
              words.title,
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
          <Layer shift={shift} depth={1} testID="home.hero.label">
            <Dissolve of={hero.label}>
              {(label) => <StageText style={[words.label, look.label]}>{label.toUpperCase()}</StageText>}
            </Dissolve>
          </Layer>
          <Layer shift={shift} depth={3} testID="home.hero.name" style={look.nameRow}>
            <Dissolve of={hero.name}>
              {(name) => (
                <FitText scaleCap={cap} style={[words.name, look.name]}>
                  {name.toUpperCase()}
                </FitText>
              )}
            </Dissolve>
          </Layer>
          <Layer shift={shift} depth={2} style={styles.times} testID="home.hero.times">
            <MainTimes hero={hero} tablet={tablet} cap={cap} sign={signOf(world, hero)} />
          </Layer>
          <Layer shift={shift} depth={2} style={look.line}>
            <Countdown model={model} width={width} tablet={tablet} compact={false} cap={cap} />
          </Layer>
          <Layer shift={shift} depth={1} style={[styles.extraRow, { minHeight: lineHeight * scale }]}>
            <Dissolve of={hero.extra}>
              {(extra) => (
                <FitText
                  scaleCap={cap}
                  style={[words.extra, { fontSize: textScale(tablet ? 17 : 14.5), lineHeight }]}
                >
                  {extra}
                </FitText>
              )}
            </Dissolve>
          </Layer>
        </HeroButton>
        <View style={styles.below} />
      </View>
      <RailBlock {...world} />
    </View>
  );
}

const styles = StyleSheet.create({
  place: { maxWidth: '100%' },
  world: { flex: 1 },
  column: { flex: 1, alignItems: 'center', paddingHorizontal: 18 },
  pool: { position: 'absolute', top: 0, bottom: 0, width: '132%', maxWidth: 900 },
  // A little above the middle, so that more of the land below stays free.
  above: { flexGrow: 2 },
  below: { flexGrow: 3 },
  apart: { marginBottom: 26 },
  close: { marginBottom: 0 },
  hero: { width: '100%' },
  times: { marginTop: 18 },
  extraRow: { marginTop: 10 },
});
