import { type ReactNode, useEffect } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { announce } from '@/src/platform/announce';
import { EDGE_FADE } from '@/src/platform/fade-length';
import { fadingEdgeProps } from '@/src/platform/fading-edges';
import { FitText } from '@/src/platform/fit-text';
import { Icon } from '@/src/ui/icons/Icon';
import { useLayout, useSides } from '@/src/ui/layout';
import { PAGE_WIDTH } from '@/src/ui/page';
import { text } from '@/src/ui/text-styles';
import { color, radius, tabular } from '@/src/ui/theme';
import { useSettled } from '@/src/ui/use-second-tap-guard';

function useSidePadding() {
  const { readingPad } = useLayout();
  const { column } = useSides();
  const pad = readingPad(PAGE_WIDTH);
  return { paddingLeft: pad + column.left, paddingRight: pad + column.right };
}

type TopProps = {
  title: string;
  subtitle?: string;
  back: string;
  onBack: () => void;
  right?: ReactNode;
  /** The steps of the lesson: under the title, or beside it in a low window. */
  strip?: ReactNode;
};

export function TopBar({ title, subtitle, back, onBack, right, strip }: TopProps) {
  const { top } = useSafeAreaInsets();
  const { compact } = useLayout();
  return (
    <View style={[useSidePadding(), styles.top, { paddingTop: top + (compact ? 6 : 10) }]}>
      <View style={styles.topRow}>
        <Pressable
          role="button"
          aria-label={back}
          onPress={onBack}
          testID="hifz.back"
          style={({ pressed }) => [styles.side, pressed && { opacity: 0.7 }]}
        >
          <Icon name="chevronLeft" size={22} color={color.cream} />
        </Pressable>
        <View style={styles.titles}>
          <FitText role="heading" least={0.6} style={[text.cardTitle, tabular, styles.centred]}>
            {title}
          </FitText>
          {subtitle && (
            <FitText least={0.65} scaleCap={1.3} style={[text.label, styles.centred]}>
              {subtitle}
            </FitText>
          )}
        </View>
        {compact && strip}
        {right ?? <View style={styles.side} />}
      </View>
      {!compact && strip}
    </View>
  );
}

type BarProps = {
  children: ReactNode;
  /** Identifies the buttons. When it changes, the new ones ignore presses for a moment. */
  of?: string;
};

export function BottomBar({ children, of = '' }: BarProps) {
  const { bottom } = useSafeAreaInsets();
  const pointerEvents = useSettled(of) ? 'auto' : 'none';
  return (
    <View style={[useSidePadding(), styles.bar, { paddingBottom: bottom + 14, pointerEvents }]}>
      {children}
    </View>
  );
}

type BodyProps = {
  children: ReactNode;
  /** Stays in view under the scrolling content. */
  foot?: ReactNode;
  bar?: ReactNode;
  barOf?: string;
  /** Announced when the step appears. */
  says?: string;
};

/** The scrolling content of a step, with its buttons under it. */
export function StepBody({ children, foot, bar, barOf, says }: BodyProps) {
  const pad = useSidePadding();
  useEffect(() => {
    if (says) announce(says);
  }, [says]);
  return (
    <>
      <ScrollView
        testID="hifz.step"
        showsVerticalScrollIndicator={false}
        {...fadingEdgeProps('both', styles.scroll)}
        contentContainerStyle={[pad, styles.content]}
      >
        {children}
      </ScrollView>
      {foot && <View style={pad}>{foot}</View>}
      {bar && <BottomBar of={barOf}>{bar}</BottomBar>}
    </>
  );
}

export const lessonStyles = StyleSheet.create({
  card: {
    gap: 12,
    paddingVertical: 18,
    paddingHorizontal: 18,
    borderWidth: 1,
    borderRadius: radius.card,
    borderColor: color.glassEdge,
    backgroundColor: 'rgba(6, 24, 36, 0.82)',
  },
  centred: { textAlign: 'center' },
  /** A button that takes the free width of the bar. */
  grow: { flex: 1, alignSelf: 'auto' },
  /** A button with a long label beside a small one. */
  wide: { flex: 3, alignSelf: 'auto', paddingHorizontal: 6 },
});

const styles = StyleSheet.create({
  top: { gap: 12 },
  topRow: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  side: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  titles: { flex: 1, gap: 1 },
  centred: { textAlign: 'center' },
  scroll: { flex: 1 },
  content: { flexGrow: 1, gap: 14, paddingVertical: EDGE_FADE },
  bar: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingTop: 4 },
});
