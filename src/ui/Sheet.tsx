import { createContext, type ReactNode, useContext, useEffect, useEffectEvent, useState } from 'react';
import {
  Keyboard,
  KeyboardAvoidingView,
  Pressable,
  type StyleProp,
  StyleSheet,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import {
  SHEET_AWAY_MS,
  SHEET_BACK_MS,
  SHEET_IN_MS,
  SHEET_OUT_MS,
  sheetCloses,
  sheetDragOwner,
  sheetOffset,
  veilShare,
} from '@/core/shell/sheet';
import { EDGE_FADE } from '@/src/platform/fade-length';
import { useFontScale } from '@/src/platform/font-scale';
import { Modal } from '@/src/platform/modal';
import { Text } from '@/src/platform/text';
import { blessed } from './blessed';
import { useReducedMotion } from './display';
import { IslandClear } from './IslandClear';
import { useI18n } from './i18n';
import { useSides, useWindowInsets } from './layout';
import { PAGE_WIDTH } from './page';
import { SheetBody } from './SheetBody';
import { SheetFooterContext } from './SheetFooter';
import { text } from './text-styles';
import { color } from './theme';
import { useDrag } from './use-drag';
import { useSecondTapGuard } from './use-second-tap-guard';
import { useSheetQueue } from './use-sheet-queue';

/** Of the space above the keyboard. */
const SHEET_MAX_HEIGHT = '86%';
/** In a lower window the subtitle scrolls with the body. Measured at the phone's standard text size. */
const SUBTITLE_FIXED_FROM = 360;

export type SheetProps = PanelProps & {
  open: boolean;
  /** Set `open` to false, but keep the content until `onGone`. */
  onClose: () => void;
  /** Called when the sheet has left the screen. */
  onGone?: () => void;
};

type PanelProps = {
  title?: string;
  /** A small line in capitals, instead of a title. */
  kicker?: string;
  subtitle?: string;
  children?: ReactNode;
  /** Stays below the scrolling body. */
  footer?: ReactNode;
  scroll?: boolean;
  /** Identifies the body's content. When it changes, the body scrolls to the top. */
  page?: string;
  closeLabel?: string;
  /** Called instead of `onClose` when a notice or a link opens another screen. */
  onLink?: () => void;
  /** For the panel's height or padding. */
  style?: StyleProp<ViewStyle>;
};

/** What is shown over each open sheet, since a sheet covers whatever lies over the screens. */
export const OverSheet = createContext<ReactNode>(null);

/** A panel from the bottom edge. The user closes it by a tap beside it, by going back, or by pulling it down. */
export function Sheet({ open, onClose, onGone, ...panel }: SheetProps) {
  const { shown, gone } = useSheetQueue(open, onGone);
  return shown ? <Panel open={open} onClose={onClose} gone={gone} {...panel} /> : null;
}

const SLOWING = Easing.out(Easing.cubic);
const FALLING = Easing.in(Easing.quad);

function Panel({
  open,
  onClose,
  gone,
  scroll = true,
  ...panel
}: PanelProps & { open: boolean; onClose: () => void; gone: () => void }) {
  const i18n = useI18n();
  const over = useContext(OverSheet);
  const reducedMotion = useReducedMotion();
  const keyboardUp = useKeyboardUp();
  const { bottom } = useWindowInsets();
  const { column } = useSides();
  const { height: windowHeight } = useWindowDimensions();
  const fontScale = useFontScale();
  const subtitleScrolls = scroll && windowHeight / fontScale < SUBTITLE_FIXED_FROM;
  const subtitle = panel.subtitle && (
    <Text style={[text.body, subtitleScrolls && styles.scrolling]}>{blessed(panel.subtitle)}</Text>
  );
  const [top, setTop] = useState(0);
  const [foot, setFoot] = useState<ReactNode>(null);
  const footer = panel.footer ?? foot;
  const guard = useSecondTapGuard([open, panel.page]);
  const below = 18 + (keyboardUp ? 0 : bottom);
  const runsOut = scroll && !footer;

  const rise = useSharedValue(0);
  const pull = useSharedValue(0);
  const height = useSharedValue(0);
  const grip = useSharedValue(0);
  const scrolled = useSharedValue(0);

  const leave = useEffectEvent(gone);
  const glide = useEffectEvent((to: number, ms: number, easing: typeof FALLING, then?: () => void) => {
    rise.value = withTiming(to, { duration: reducedMotion ? 0 : ms, easing }, (finished) => {
      if (finished && then) scheduleOnRN(then);
    });
  });
  useEffect(() => {
    if (!open) return glide(0, SHEET_OUT_MS, FALLING, () => leave());
    cancelAnimation(pull);
    pull.value = 0;
    glide(1, SHEET_IN_MS, SLOWING);
  }, [open, pull]);

  const drag = useDrag(
    {
      testID: 'sheet.pull',
      owns: ({ x, y }, down) => {
        'worklet';
        const onBody = down.y > top + grip.value;
        if (onBody && !scroll) return false;
        const owner = sheetDragOwner(x, y, onBody, scrolled.value);
        return owner && owner === 'sheet';
      },
      onTake: () => {
        'worklet';
        cancelAnimation(pull);
      },
      onMove: ({ y }) => {
        'worklet';
        pull.value = Math.max(0, y);
      },
      onRelease: (speed, finished) => {
        'worklet';
        const closes = finished && sheetCloses(pull.value, speed.y, height.value);
        const ms = closes ? SHEET_AWAY_MS : SHEET_BACK_MS;
        const motion = { duration: reducedMotion ? 0 : ms, easing: closes ? FALLING : SLOWING };
        pull.value = withTiming(closes ? height.value : 0, motion, (arrived) => {
          if (arrived && closes) scheduleOnRN(onClose);
        });
      },
    },
    [top, scroll, reducedMotion, onClose],
  );

  const veil = useAnimatedStyle(() => ({ opacity: veilShare(rise.value, pull.value, height.value) }));
  const place = useAnimatedStyle(() => ({
    transform: [{ translateY: sheetOffset(rise.value, pull.value, height.value, windowHeight) }],
  }));

  return (
    <Modal label={panel.title ?? panel.kicker} onBack={onClose} onLink={panel.onLink}>
      <KeyboardAvoidingView
        behavior="padding"
        testID="sheet.room"
        {...guard}
        style={[styles.room, { paddingLeft: column.left, paddingRight: column.right }]}
      >
        <Animated.View style={[styles.veil, veil]}>
          <Pressable
            role="button"
            aria-label={panel.closeLabel ?? i18n.t('sheet.close')}
            onPress={onClose}
            style={styles.veilButton}
          />
        </Animated.View>
        <GestureDetector gesture={drag}>
          {/* Doesn't move, since the drag is measured from here. */}
          <View pointerEvents="box-none" style={styles.place}>
            <Animated.View
              testID="sheet.panel"
              aria-modal
              onLayout={({ nativeEvent: { layout } }) => {
                height.value = layout.height;
                if (Math.abs(layout.y - top) >= 0.5) setTop(layout.y);
              }}
              style={[styles.panel, { paddingBottom: runsOut ? 0 : below }, panel.style, place]}
            >
              <View
                testID="sheet.grip"
                onLayout={({ nativeEvent: { layout } }) => {
                  grip.value = layout.y + layout.height;
                }}
              >
                <View style={styles.bar} />
                <Head {...panel} subtitle={!subtitleScrolls && subtitle} top={top} />
              </View>
              <SheetFooterContext value={setFoot}>
                {scroll ? (
                  <SheetBody pan={drag} offset={scrolled} page={panel.page} below={runsOut ? below : null}>
                    {subtitleScrolls && subtitle}
                    {panel.children}
                  </SheetBody>
                ) : (
                  <View style={styles.still}>{panel.children}</View>
                )}
              </SheetFooterContext>
              {footer}
            </Animated.View>
            {open && over}
          </View>
        </GestureDetector>
      </KeyboardAvoidingView>
    </Modal>
  );
}

type HeadProps = Pick<PanelProps, 'title' | 'kicker'> & { subtitle: ReactNode; top: number };

function Head({ title, kicker, subtitle, top }: HeadProps) {
  if (!title && !kicker && !subtitle) return null;
  return (
    <IslandClear testID="sheet.head" islandOnly top={top} style={styles.head}>
      {title ? (
        <Text role="heading" style={text.title}>
          {title}
        </Text>
      ) : (
        kicker && (
          <Text role="heading" aria-label={kicker} style={[text.label, styles.kicker]}>
            {kicker}
          </Text>
        )
      )}
      {subtitle}
    </IslandClear>
  );
}

/** Changes before the keyboard moves, if the phone reports that; otherwise afterwards. */
function useKeyboardUp() {
  const [up, setUp] = useState(false);
  useEffect(() => {
    const changes = [
      Keyboard.addListener('keyboardWillShow', () => setUp(true)),
      Keyboard.addListener('keyboardDidShow', () => setUp(true)),
      Keyboard.addListener('keyboardWillHide', () => setUp(false)),
      Keyboard.addListener('keyboardDidHide', () => setUp(false)),
    ];
    return () => {
      for (const change of changes) change.remove();
    };
  }, []);
  return up;
}

const styles = StyleSheet.create({
  room: { flex: 1 },
  veil: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(1, 7, 12, 0.55)' },
  veilButton: { flex: 1, cursor: 'auto' },
  place: { flex: 1, justifyContent: 'flex-end', alignItems: 'center' },
  panel: {
    width: '100%',
    maxWidth: PAGE_WIDTH,
    maxHeight: SHEET_MAX_HEIGHT,
    paddingHorizontal: 20,
    paddingTop: 10,
    borderTopLeftRadius: 28,
    borderTopRightRadius: 28,
    borderWidth: 1,
    borderBottomWidth: 0,
    borderColor: color.glassEdge,
    backgroundColor: color.glassQuranSolid,
    willChange: 'transform',
  } as ViewStyle,
  bar: { width: 36, height: 4, borderRadius: 2, alignSelf: 'center', backgroundColor: color.glassEdge },
  still: { paddingTop: EDGE_FADE },
  head: { paddingTop: 16, gap: 4 },
  kicker: { color: color.goldLine },
  scrolling: { marginBottom: EDGE_FADE },
});
