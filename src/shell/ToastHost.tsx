import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useFontScale } from '@/src/platform/font-scale';
import { Text } from '@/src/platform/text';
import { useBottomSpace } from '@/src/player/mini-room';
import { paneList } from '@/src/state/pane-list';
import { registerToastHost, toast } from '@/src/state/toast';
import { BALANCED_TEXT_PROPS, balanced } from '@/src/ui/BalancedText';
import { useI18n } from '@/src/ui/i18n';
import { LiveText } from '@/src/ui/LiveRegion';
import { useLayout, useWindowInsets } from '@/src/ui/layout';
import { text } from '@/src/ui/text-styles';
import { color, radius } from '@/src/ui/theme';
import { UndoLine } from '@/src/ui/UndoLine';

const FADE_IN_MS = 160;
const FADE_OUT_MS = 260;
const EDGE = 24;
/** At the phone's standard text size. Larger text has more of them. */
const LINES = 3;

type Offer = { text: string; run: () => unknown; ms: number; key: number };

/** Shows short messages and offers to undo, over every screen or `inSheet`. A new one replaces the last. */
export function ToastHost({ inSheet = false }: { inSheet?: boolean }) {
  const i18n = useI18n();
  const fontScale = useFontScale();
  const [message, setMessage] = useState('');
  const [heard, setHeard] = useState(false);
  const drawn = useRef(false);
  const [offer, setOffer] = useState<Offer | null>(null);
  const [lift, setLift] = useState<number | null>(null);
  const opacity = useSharedValue(0);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const fade = useAnimatedStyle(() => ({ opacity: opacity.value }));

  useEffect(() => {
    const unmount = registerToastHost({
      show: (text, ms, heard) => {
        const fadeOut = () => {
          opacity.value = withTiming(0, { duration: FADE_OUT_MS });
          timer.current = setTimeout(() => setMessage(''), FADE_OUT_MS);
        };
        clearTimeout(timer.current);
        setOffer(null);
        setMessage(text);
        setHeard(heard);
        opacity.value = withTiming(1, { duration: FADE_IN_MS });
        const end = setTimeout(fadeOut, ms);
        timer.current = end;
        return () => {
          if (timer.current !== end) return;
          clearTimeout(end);
          fadeOut();
        };
      },
      offer: (text, run, ms) => {
        clearTimeout(timer.current);
        opacity.value = 0;
        setMessage('');
        setOffer((last) => ({ text, run, ms, key: (last?.key ?? 0) + 1 }));
      },
      lift: setLift,
    });
    return () => {
      unmount(drawn.current);
      clearTimeout(timer.current);
    };
  }, [opacity]);
  useEffect(() => {
    drawn.current = message !== '';
  }, [message]);

  const place = usePosition(lift, inSheet);
  if (offer) {
    const putBack = () => {
      // Waits until the screen shows what the undo has changed.
      if (offer.run() !== false) setTimeout(() => toast(i18n.t('undo.done')));
    };
    return (
      <View style={[styles.place, place]} testID="toast.wrap">
        <UndoLine
          key={offer.key}
          text={offer.text}
          ms={offer.ms}
          onUndo={putBack}
          onGone={() => setOffer((now) => (now === offer ? null : now))}
          style={styles.offer}
          testID="toast.undo"
        />
      </View>
    );
  }
  if (!message) return null;
  const words = {
    ...BALANCED_TEXT_PROPS,
    style: [text.body, styles.message, balanced],
    numberOfLines: Math.ceil(LINES * fontScale),
    children: message,
  };
  return (
    <Animated.View testID="toast.wrap" style={[styles.place, styles.untouched, place, fade]}>
      {heard ? <Text {...words} /> : <LiveText alert {...words} />}
    </Animated.View>
  );
}

/** Places the toast above the bars, or above the list column while a reader stands beside it. */
function usePosition(lift: number | null, inSheet: boolean) {
  const list = paneList.use();
  const { width } = useLayout();
  const { bottom } = useSafeAreaInsets();
  const window = useWindowInsets();
  const overBars = bottom + useBottomSpace(false, 'toast');
  if (inSheet) return { bottom: window.bottom + EDGE, right: EDGE };
  if (list !== null) return { bottom: overBars, right: Math.max(EDGE, width - list + EDGE) };
  return { bottom: lift ?? overBars, right: EDGE };
}

const styles = StyleSheet.create({
  place: { position: 'absolute', left: EDGE, alignItems: 'center', pointerEvents: 'box-none' },
  untouched: { pointerEvents: 'none' },
  offer: { width: '100%', maxWidth: 520 },
  message: {
    maxWidth: 520,
    overflow: 'hidden',
    paddingHorizontal: 20,
    paddingVertical: 12,
    borderRadius: radius.strip,
    borderWidth: 1,
    borderColor: color.glassEdge,
    backgroundColor: color.glassQuranSolid,
    color: color.cream,
  },
});
