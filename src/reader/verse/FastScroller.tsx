import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { juzOf, pageOf } from '@/core/quran/units';
import { scrollerAyah, scrollerFraction } from '@/core/reader/verse-list';
import { adjustableProps } from '@/src/platform/adjustable';
import { Text } from '@/src/platform/text';
import { fadeStyle } from '@/src/ui/fade-style';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { color, panel, tabular } from '@/src/ui/theme';
import { useOnChange } from '@/src/ui/use-on-change';

type Props = {
  surah: number;
  count: number;
  /** The ayah at the top of the list. */
  ayah: number;
  top: number;
  bottom: number;
  /** Called while the finger moves. */
  onAyah: (ayah: number) => void;
  /** Called when the finger is lifted. */
  onEnd: (ayah: number) => void;
};

const FADE_MS = 240;
const SHOWN_MS = 1300;

/** A handle at the screen's edge to reach any ayah of a long surah quickly. */
export function FastScroller({ surah, count, ayah, top, bottom, onAyah, onEnd }: Props) {
  const { t, number } = useI18n();
  const [track, setTrack] = useState(0);
  const [held, setHeld] = useState<number | null>(null);
  const grabbed = useRef(0);
  const at = held ?? ayah;
  const [shown, setShown] = useState(true);
  useOnChange([surah, at, held], () => {
    setShown(true);
    const timer = setTimeout(() => setShown(held !== null), SHOWN_MS);
    return () => clearTimeout(timer);
  });
  const handle = track * scrollerFraction(at, count);

  const point = (y: number) => {
    if (track <= 0) return;
    const next = scrollerAyah(y / track, count);
    if (next === held) return;
    setHeld(next);
    onAyah(next);
  };
  const letGo = () => {
    setHeld(null);
    if (held !== null) onEnd(held);
  };
  return (
    <View
      testID="reader.fast"
      {...adjustableProps({
        label: t('reader.fast'),
        text: t('hifz.ayahN', { n: number(at) }),
        now: at,
        min: 1,
        max: count,
        step: 1,
        onChange: (wanted) => {
          onAyah(wanted);
          onEnd(wanted);
        },
      })}
      onLayout={({ nativeEvent }) => setTrack(nativeEvent.layout.height)}
      onStartShouldSetResponder={() => true}
      onMoveShouldSetResponder={() => true}
      onResponderTerminationRequest={() => false}
      onResponderGrant={({ nativeEvent }) => {
        grabbed.current = nativeEvent.pageY - nativeEvent.locationY;
        point(nativeEvent.locationY);
      }}
      onResponderMove={({ nativeEvent }) => point(nativeEvent.pageY - grabbed.current)}
      onResponderRelease={letGo}
      onResponderTerminate={letGo}
      style={[
        styles.strip,
        { top, bottom, pointerEvents: shown ? 'auto' : 'none' },
        fadeStyle(shown, FADE_MS),
      ]}
    >
      <View
        style={[styles.handle, held !== null && styles.held, { transform: [{ translateY: handle - 17 }] }]}
      />
      {held !== null && (
        <View style={[styles.bubble, { transform: [{ translateY: handle - 34 }] }]}>
          <Text style={[text.bigFigure, tabular]}>{number(held)}</Text>
          <Text style={text.fine}>
            {t('reader.fast.where', {
              page: number(pageOf(surah, held)),
              juz: number(juzOf(surah, held)),
            })}
          </Text>
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  strip: { position: 'absolute', right: 0, width: 26, touchAction: 'none' } as object,
  handle: {
    position: 'absolute',
    right: 3,
    width: 5,
    height: 34,
    borderRadius: 4,
    backgroundColor: color.aqua,
    opacity: 0.5,
    pointerEvents: 'none', // Android would count the place of a touch from its top, not from the strip's
  },
  held: { right: 2, width: 7, opacity: 1 },
  bubble: {
    ...panel,
    position: 'absolute',
    right: 34,
    minWidth: 140,
    paddingVertical: 8,
    paddingHorizontal: 16,
    alignItems: 'center',
    borderRadius: 20,
    backgroundColor: color.glassQuran,
  },
});
