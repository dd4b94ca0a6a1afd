import { memo, type PropsWithChildren, type ReactNode, useContext, useEffect, useMemo } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { GestureDetector, type GestureType } from 'react-native-gesture-handler';
import Animated, {
  Extrapolation,
  interpolate,
  type SharedValue,
  useAnimatedStyle,
} from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { withQuran } from '@/core/document/document';
import { QURAN_SIDES, type QuranSide } from '@/core/document/terms';
import { layoutOf } from '@/core/shell/layout';
import { CAPSULE_TOP } from '@/core/shell/tabs';
import { EDGE_FADE } from '@/src/platform/fade-length';
import { fadingEdgeProps } from '@/src/platform/fading-edges';
import { inertProps } from '@/src/platform/inert';
import { PanAwareScroll } from '@/src/platform/pan-aware-scroll';
import { useBottomSpace } from '@/src/player/mini-room';
import { loadQuranFonts } from '@/src/quran/fonts';
import { ReaderView } from '@/src/reader/ReaderView';
import { useBarScrim } from '@/src/state/bar-scrim';
import { ReaderPaneContext } from '@/src/state/reader-pane';
import { settings } from '@/src/state/settings';
import { useReducedMotion } from '@/src/ui/display';
import { BottomInset, LayoutFrame, useLayout, useSides } from '@/src/ui/layout';
import { COMPACT_HEIGHT, WIDE_WIDTH } from '@/src/ui/page';
import { color } from '@/src/ui/theme';
import { ListenSide } from './ListenSide';
import { ReadSide } from './ReadSide';
import { SideSwitch } from './SideSwitch';
import { HifzSideContext } from './sides';
import { TabGround } from './TabGround';
import { useSidePager } from './use-side-pager';
import { useSplitView } from './use-split-view';

/** The Quran to read, to hear and to learn by heart, side by side. */
export function QuranTab() {
  const { top, bottom: safeBottom } = useSafeAreaInsets();
  const window = useLayout();
  const { column } = useSides();
  const reducedMotion = useReducedMotion();
  const HifzSide = useContext(HifzSideContext);
  const sides = QURAN_SIDES.filter((side) => side !== 'hifz' || HifzSide);
  const stored = settings.use(({ quran }) => quran.side);
  const { position, sideWidth, pan, shown, isMounted, showSide } = useSidePager({
    index: Math.max(0, sides.indexOf(stored)),
    count: sides.length,
    reducedMotion,
    onRest: (at) => storeSide(sides[at]),
  });
  const pane = useSplitView(sides[shown] === 'read', window);
  const width = pane?.widths.list ?? window.width;
  useEffect(loadQuranFonts, []);

  const bottom = safeBottom + useBottomSpace(false, 'list', pane?.widths.list ?? null);
  const margin = layoutOf(width, window.height).readingPad(WIDE_WIDTH);
  const paddingLeft = margin + column.left;
  const paddingRight = margin + (pane ? 0 : column.right);
  const pad = useMemo(() => ({ paddingLeft, paddingRight }), [paddingLeft, paddingRight]);
  return (
    <View testID="quran" style={styles.screen}>
      <TabGround />
      <GestureDetector gesture={pan}>
        <View
          onLayout={({ nativeEvent }) => {
            sideWidth.value = nativeEvent.layout.width;
          }}
          style={[styles.column, { width }]}
        >
          <LayoutFrame width={width} height={window.height}>
            <ReaderPaneContext value={pane?.opener ?? null}>
              <View
                testID="quran.bar"
                style={[pad, { paddingTop: top + (window.height < COMPACT_HEIGHT ? 2 : 10) }]}
              >
                <SideSwitch sides={sides} shown={shown} position={position} onChange={showSide} />
              </View>
              <View style={styles.sides}>
                {sides.map(
                  (side, at) =>
                    isMounted(at) && (
                      <SidePage
                        key={side}
                        side={side}
                        at={at}
                        position={position}
                        sideWidth={sideWidth}
                        shown={at === shown}
                      >
                        <Side side={side} active={at === shown} pan={pan} pad={pad} bottom={bottom} />
                      </SidePage>
                    ),
                )}
              </View>
            </ReaderPaneContext>
          </LayoutFrame>
        </View>
      </GestureDetector>
      {pane && (
        <View testID="quran.pane" style={styles.pane}>
          <LayoutFrame width={pane.widths.reader} height={window.height}>
            {/* The tab bar stays in the middle, as on all tabs. */}
            <BottomInset by={CAPSULE_TOP}>
              <ReaderView params={pane.params} pane={pane.reader} />
            </BottomInset>
          </LayoutFrame>
        </View>
      )}
    </View>
  );
}

const storeSide = (side: QuranSide) =>
  settings.update((now) => (now.quran.side === side ? now : withQuran(now, { side })));

type SidePageProps = {
  side: QuranSide;
  at: number;
  position: SharedValue<number>;
  sideWidth: SharedValue<number>;
  shown: boolean;
  children: ReactNode;
};

function SidePage({ side, at, position, sideWidth, shown, children }: SidePageProps) {
  const place = useAnimatedStyle(() => {
    const away = position.value - at;
    return {
      transform: [{ translateX: -sideWidth.value * Math.min(1, Math.max(-1, away)) }],
      opacity: interpolate(Math.abs(away), [0, 0.85], [1, 0], Extrapolation.CLAMP),
    };
  });
  return (
    <Animated.View testID={`quran.side.${side}`} style={[StyleSheet.absoluteFill, place]}>
      <View {...inertProps(!shown)} style={styles.page}>
        {children}
      </View>
    </Animated.View>
  );
}

type SideProps = {
  side: QuranSide;
  /** Whether it is the one that shows. */
  active: boolean;
  pan: GestureType;
  pad: { paddingLeft: number; paddingRight: number };
  bottom: number;
};

/** Memoised, since the tab renders for reasons that don't concern its lists, such as a screen that covers it. */
const Side = memo(({ side, ...room }: SideProps) => {
  const HifzSide = useContext(HifzSideContext);
  if (side === 'read') return <ReadSide {...room} />;
  return (
    <SideScroll side={side} {...room}>
      {side === 'listen' ? <ListenSide /> : HifzSide && <HifzSide />}
    </SideScroll>
  );
});

const SideScroll = ({ side, active, pan, pad, bottom, children }: PropsWithChildren<SideProps>) => (
  <PanAwareScroll pans={[pan]}>
    <ScrollView
      testID={`quran.${side}.scroll`}
      {...useBarScrim({ active })}
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
      {...fadingEdgeProps('top')}
      contentContainerStyle={[pad, { paddingTop: EDGE_FADE, paddingBottom: bottom }]}
    >
      {children}
    </ScrollView>
  </PanAwareScroll>
);

const styles = StyleSheet.create({
  screen: { flex: 1, flexDirection: 'row', overflow: 'hidden', backgroundColor: '#05121c' },
  column: { overflow: 'hidden' },
  pane: {
    flex: 1,
    overflow: 'hidden',
    borderLeftWidth: StyleSheet.hairlineWidth,
    borderLeftColor: color.glassEdge,
  },
  sides: { flex: 1, overflow: 'hidden' },
  page: { flex: 1 },
});
