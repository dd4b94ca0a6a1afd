import { type ReactNode, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import { ayahAtMs, ayahTicks } from '@/core/content/packs';
import { clamp } from '@/core/numbers';
import type { DockPlace } from '@/core/player/dock-view';
import { clock } from '@/core/player/texts';
import { adjustableProps } from '@/src/platform/adjustable';
import { FitText } from '@/src/platform/fit-text';
import { Text } from '@/src/platform/text';
import { quran } from '@/src/player/quran';
import { timings } from '@/src/player/timings';
import { toast } from '@/src/state/toast';
import { useI18n } from '@/src/ui/i18n';
import { text } from '@/src/ui/text-styles';
import { color, tabular } from '@/src/ui/theme';
import { SCRUB_HEIGHT } from './Panel';

/** With more ayahs than this, their marks would touch. */
const TICKS_MAX = 80;
/** Seeks less often than the finger moves: each seek takes the player a moment. */
const SEEK_EVERY_MS = 220;
const THUMB = 14;

type Props = {
  follows: boolean;
  /** The current ayah, for the screen reader. */
  title: string;
  onStep: (step: 1 | -1) => void;
};

type ScrubProps = Props & { place: DockPlace; onCursor: (ayah: number) => void; children: ReactNode };

const cuesOf = (pack: string, surah: number) => timings.read(pack)?.cues(surah) ?? [];

function useSurahProgress(follows: boolean) {
  return quran.use(({ player, pack }) => {
    const { surah, ayah, prelude } = player;
    if (!follows) return { at: 0, total: 0, surah: 0, pack };
    const cues = cuesOf(pack, surah);
    const total = player.durationMs || (cues.at(-1)?.endMs ?? 0);
    // While the openings play, the mark stays where the recitation will start.
    const at = prelude && ayah > 1 ? cues[ayah - 1].startMs : player.positionMs;
    return { at: Math.min(at, total), total, surah, pack };
  });
}

function useStepProps(title: string, onStep: Props['onStep']) {
  const { t } = useI18n();
  return adjustableProps({
    label: t('player.dock.scrub'),
    now: 0,
    min: -1,
    max: 1,
    step: 1,
    text: title,
    onChange: (way) => onStep(way < 0 ? -1 : 1),
  });
}

/** Shows how much of the surah has played. */
export function ProgressLine({ follows, title, onStep }: Props) {
  const { at, total } = useSurahProgress(follows);
  return (
    <View {...useStepProps(title, onStep)} testID="dock.scrub" style={styles.slim}>
      <View style={styles.rail}>
        <View style={[styles.fill, { width: `${total ? (at / total) * 100 : 0}%` }]} />
      </View>
    </View>
  );
}

/** Shows how much of the surah has played, and seeks when dragged. Below its children, shows the times and the ayah. */
export function ScrubBar({ place, follows, title, onStep, onCursor, children }: ScrubProps) {
  const { t } = useI18n();
  const { at, total, surah, pack } = useSurahProgress(follows);
  const [drag, setDrag] = useState<number | null>(null);
  const [width, setWidth] = useState(1);
  const lastSeekAt = useRef(0);
  const cues = follows ? cuesOf(pack, surah) : [];
  const ticks = cues.length > 1 && cues.length <= TICKS_MAX ? ayahTicks(cues, total) : [];
  const share = drag ?? (total ? at / total : 0);

  const dragTo = (x: number, last: boolean) => {
    setDrag(null);
    if (!follows) return;
    const to = clamp(x / width, 0, 1);
    if (!last) setDrag(to);
    if (!last && Date.now() - lastSeekAt.current <= SEEK_EVERY_MS) return;
    lastSeekAt.current = Date.now();
    quran.seek(to);
    if (surah === place.surah && cues.length) onCursor(Math.max(ayahAtMs(cues, to * total), 1));
  };
  // Starts at the first touch, so that no other gesture takes the drag.
  const pan = Gesture.Pan()
    .runOnJS(true)
    .minDistance(0)
    .maxPointers(1)
    .shouldCancelWhenOutside(false)
    .onBegin(({ x }) => (follows ? dragTo(x, false) : toast(t('player.dock.pressPlay'))))
    .onUpdate(({ x }) => dragTo(x, false))
    .onEnd(({ x }) => dragTo(x, true))
    .onFinalize(() => setDrag(null));

  const elapsed = share * total;
  return (
    <View>
      <GestureDetector gesture={pan}>
        <View
          {...useStepProps(title, onStep)}
          testID="dock.scrub"
          onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width || 1)}
          style={styles.full}
        >
          <View style={[styles.rail, styles.thick]}>
            <View style={[styles.fill, { width: `${share * 100}%` }]} />
            {ticks.map((tick) => (
              <View key={tick} style={[styles.tick, { left: `${tick * 100}%` }]} />
            ))}
          </View>
          <View style={[styles.thumb, { left: share * width - THUMB / 2 }]} />
        </View>
      </GestureDetector>
      {children}
      <View style={styles.times}>
        <Text style={[text.fine, tabular]}>{t('player.dock.elapsed', { time: clock(elapsed) })}</Text>
        <View style={styles.title}>
          <FitText least={0.55} style={[text.detail, styles.centred]}>
            {title}
          </FitText>
        </View>
        {total > 0 && (
          <Text style={[text.fine, tabular]}>
            {t('player.dock.remaining', { time: clock(total - elapsed) })}
          </Text>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  slim: { height: 12, marginHorizontal: 22, justifyContent: 'center' },
  full: { height: SCRUB_HEIGHT, marginHorizontal: 6, justifyContent: 'center', userSelect: 'none' },
  rail: { height: 2, borderRadius: 2, backgroundColor: color.glassEdge, overflow: 'hidden' },
  thick: { height: 4 },
  fill: { height: '100%', backgroundColor: color.aqua },
  tick: { position: 'absolute', width: 1, height: '100%', backgroundColor: color.night },
  thumb: {
    position: 'absolute',
    width: THUMB,
    height: THUMB,
    borderRadius: THUMB / 2,
    backgroundColor: color.aqua,
  },
  times: { flexDirection: 'row', justifyContent: 'space-between', gap: 8, marginHorizontal: 6 },
  title: { flex: 1, minWidth: 0 },
  centred: { textAlign: 'center' },
});
