import { type ComponentProps, type ReactNode, useCallback } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { heroAccessibilityLabel } from '@/core/home/hero-label';
import { withLetterSpacing } from '@/src/platform/letter-spacing';
import { TAILS } from '@/src/platform/text';
import { openPlace } from '@/src/state/openers';
import { useI18n } from '@/src/ui/i18n';
import { useSides } from '@/src/ui/layout';
import { Tap } from '@/src/ui/Tap';
import { color, font, stageEdge } from '@/src/ui/theme';
import { Layer, StageText } from './pieces';
import { Rail } from './Rail';
import { type HeroWithoutCountdown, useHero, useHomeView } from './use-home-view';
import type { WorldProps } from './worlds';

// What the upright and the low hero have in common.

/** Keeps clear of a camera beside the stage. */
export function useSidePadding() {
  const { left, right } = useSides().column;
  return { paddingLeft: left, paddingRight: right };
}

export const signProps = ({ onSound }: WorldProps, { sign }: HeroWithoutCountdown) => ({
  ...sign,
  onPress: () => onSound(sign.prayer),
});

const openMasjid = () => openPlace('/masjid');

export const chipHandlers = ({ onSound, onTravel }: WorldProps) => ({
  stillHere: onTravel,
  timesMoved: onTravel,
  chooseMasjid: openMasjid,
  quiet: () => onSound(),
});

type HeroProps = WorldProps & { children: ReactNode; style: StyleProp<ViewStyle>; row?: boolean };

/**
 * Makes the whole hero a button that opens the day panel. Screen readers can open the adhan's sound by a second action.
 */
export function HeroButton({ style, row = false, children, ...world }: HeroProps) {
  const i18n = useI18n();
  const { model, onRailPress } = world;
  const sign = signProps(world, useHero(model));
  return (
    <Tap
      testID="home.hero.main"
      accessibilityHint={i18n.t('home.rail.times')}
      accessibilityActions={[{ name: 'activate' }, { name: 'adhanSound', label: sign.label }]}
      onAccessibilityAction={({ nativeEvent }) =>
        nativeEvent.actionName === 'adhanSound' ? sign.onPress() : onRailPress()
      }
      onPress={onRailPress}
      style={style}
      pressedStyle={styles.pressed}
    >
      <HeroLabel model={model} />
      <View aria-hidden importantForAccessibility="no-hide-descendants" style={row && styles.row}>
        {children}
      </View>
    </Tap>
  );
}

/**
 * The button's label. A component of its own, since it changes every minute. Not `collapsable`, or Android would leave
 * out this view that has only a label.
 */
const HeroLabel = ({ model }: Pick<WorldProps, 'model'>) => (
  <View
    collapsable={false}
    role="img"
    aria-label={useHomeView(model, ({ hero }) => heroAccessibilityLabel(hero))}
  />
);

export function MasjidLine({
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
      <StageText numberOfLines={lines} style={[heroText.title, TAILS, style]}>
        {`${masjid}\u00a0`}
        <StageText style={styles.chevron}>›</StageText>
      </StageText>
    </Tap>
  );
}

export function RailBlock({ frame, model: { viewAt }, onRailPress }: WorldProps) {
  const i18n = useI18n();
  const railAt = useCallback((now: Date) => viewAt(now).view.rail, [viewAt]);
  return (
    <Layer shift={frame.shift} depth={1} style={frame.tablet ? tabletText.rail : phoneText.rail}>
      <Rail
        railAt={railAt}
        tablet={frame.tablet}
        reducedMotion={frame.reducedMotion}
        label={i18n.t('home.rail.times')}
        onPress={onRailPress}
      />
    </Layer>
  );
}

const styles = StyleSheet.create({
  masjid: { flexShrink: 1, alignItems: 'center' },
  chevron: { fontFamily: font.text },
  pressed: { opacity: 0.7 },
  row: { flex: 1, flexDirection: 'row', alignItems: 'center' },
});

export const heroText = StyleSheet.create({
  title: { fontFamily: font.title, textAlign: 'center' },
  label: { ...stageEdge, fontFamily: font.caps, color: color.cream },
  name: { ...stageEdge, fontFamily: font.caps, color: color.cream },
  extra: { ...stageEdge, fontFamily: font.text, color: color.cream, textAlign: 'center' },
});

export const phoneText = StyleSheet.create({
  title: { fontSize: 23, lineHeight: 27 },
  place: { fontSize: 15, lineHeight: 19, marginTop: 3 },
  label: { ...withLetterSpacing(4.6), fontSize: 11, lineHeight: 15 },
  name: { ...withLetterSpacing(13.6), fontSize: 40, lineHeight: 46 },
  rail: { marginHorizontal: 14 },
});

export const tabletText = StyleSheet.create({
  title: { fontSize: 31, lineHeight: 36 },
  place: { fontSize: 18, lineHeight: 23, marginTop: 3 },
  label: { ...withLetterSpacing(5.5), fontSize: 13, lineHeight: 18 },
  name: { ...withLetterSpacing(19.7), fontSize: 58, lineHeight: 64 },
  rail: { width: '100%', maxWidth: 680, alignSelf: 'center', paddingHorizontal: 14 },
});
