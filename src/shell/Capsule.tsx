import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import {
  CAPSULE_BESIDE_TAB,
  CAPSULE_BOTTOM,
  CAPSULE_HEIGHT,
  CAPSULE_PAD,
  CAPSULE_TAB_HEIGHT,
  capsuleBesideStart,
  capsuleLabelScale,
  capsuleTabWidth,
  isBarePlace,
  miniOverTabs,
  placeOf,
} from '@/core/shell/tabs';
import { FitText } from '@/src/platform/fit-text';
import { useBarsBeside, useMiniPlayerVisible, useRowEdges } from '@/src/player/mini-room';
import { useBarSolid } from '@/src/state/bar-scrim';
import { paneList } from '@/src/state/pane-list';
import { useReducedMotion } from '@/src/ui/display';
import { fadeStyle } from '@/src/ui/fade-style';
import { PlaceIcon } from '@/src/ui/icons/Icon';
import { useLayout } from '@/src/ui/layout';
import { Tap } from '@/src/ui/Tap';
import { color, font } from '@/src/ui/theme';
import { BAR_FADE_MS } from './BarVeil';
import type { TabBarProps } from './TabsLayout';

const SLIDE_MS = 420;
const SLIDE = Easing.bezier(0.3, 1.35, 0.5, 1);

/** The floating tab bar. */
export function Capsule({ state, descriptors, navigation }: TabBarProps) {
  const { width, wide } = useLayout();
  const { bottom } = useSafeAreaInsets();
  const reducedMotion = useReducedMotion();
  const solid = useBarSolid() && !wide;
  const edges = useRowEdges();
  const mini = useMiniPlayerVisible(isBarePlace(state.routes[state.index].name));
  const miniOver = miniOverTabs(mini, paneList.use());
  const beside = useBarsBeside() && miniOver;
  const tabWidth = beside ? CAPSULE_BESIDE_TAB : capsuleTabWidth(width, state.routes.length);
  const highlight = useSlide(state.index * tabWidth, reducedMotion);

  return (
    <View
      testID="capsule.wrap"
      style={[
        styles.wrap,
        { bottom: bottom + CAPSULE_BOTTOM, right: 0 },
        beside && { alignItems: 'flex-start', paddingStart: capsuleBesideStart(edges) },
      ]}
    >
      <View testID="capsule" role="tablist" style={[styles.pill, wide && styles.dense]}>
        <Animated.View
          testID="capsule.solid"
          style={[styles.solid, fadeStyle(solid, reducedMotion ? 0 : BAR_FADE_MS)]}
        />
        <Animated.View
          testID="capsule.highlight"
          style={[styles.highlight, { width: tabWidth }, highlight]}
        />
        {state.routes.map((route, index) => {
          const chosen = index === state.index;
          const { title } = descriptors[route.key].options;
          const label = typeof title === 'string' ? title : route.name;
          const open = () => {
            const press = navigation.emit({ type: 'tabPress', target: route.key, canPreventDefault: true });
            if (!chosen && !press.defaultPrevented) navigation.navigate(route.name, route.params);
          };
          return (
            <Tap
              key={route.key}
              testID={`capsule.${route.name}`}
              role="tab"
              aria-selected={chosen}
              aria-label={label}
              onPress={open}
              onLongPress={() => navigation.emit({ type: 'tabLongPress', target: route.key })}
              style={[styles.tab, { width: tabWidth }]}
            >
              <PlaceIcon
                name={placeOf(route.name)?.icon ?? 'settings'}
                size={24}
                color={chosen ? color.gold : color.cream3}
              />
              <FitText
                lines={1}
                least={0.8}
                scaleCap={capsuleLabelScale(tabWidth)}
                style={[styles.label, chosen && styles.chosen]}
              >
                {label}
              </FitText>
            </Tap>
          );
        })}
      </View>
    </View>
  );
}

/** Slides to a place with a slight overshoot, from wherever it is. */
function useSlide(to: number, reducedMotion: boolean) {
  const x = useSharedValue(to);
  useEffect(() => {
    x.value = reducedMotion ? to : withTiming(to, { duration: SLIDE_MS, easing: SLIDE });
  }, [x, to, reducedMotion]);
  return useAnimatedStyle(() => ({ transform: [{ translateX: x.value }] }));
}

const styles = StyleSheet.create({
  wrap: { position: 'absolute', left: 0, alignItems: 'center', pointerEvents: 'box-none' },
  pill: {
    flexDirection: 'row',
    height: CAPSULE_HEIGHT,
    padding: CAPSULE_PAD,
    overflow: 'hidden',
    borderRadius: CAPSULE_HEIGHT / 2,
    borderWidth: 1,
    borderColor: color.glassEdge,
    backgroundColor: color.glass,
    boxShadow: '0 10px 30px rgba(0, 0, 0, 0.35)',
  },
  dense: { backgroundColor: color.glassQuran },
  solid: {
    position: 'absolute',
    inset: 0,
    borderTopWidth: 1,
    borderTopColor: color.glassHighlight,
    backgroundColor: color.glassQuranSolid,
  },
  highlight: {
    position: 'absolute',
    top: CAPSULE_PAD,
    left: CAPSULE_PAD,
    height: CAPSULE_TAB_HEIGHT,
    borderRadius: CAPSULE_TAB_HEIGHT / 2,
    backgroundColor: 'rgba(246, 236, 216, 0.09)',
  },
  tab: {
    height: CAPSULE_TAB_HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 3,
    borderRadius: CAPSULE_TAB_HEIGHT / 2,
  },
  label: { color: color.cream3, fontFamily: font.ui, fontSize: 12, lineHeight: 15, textAlign: 'center' },
  chosen: { color: color.cream },
});
