import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { pageScrolls } from '@/core/reader/page-room';
import type { Reader } from '@/core/reader/reader';
import type { ReaderState } from '@/core/reader/state';
import { inertProps } from '@/src/platform/inert';
import { useDockSpace } from '@/src/player/dock/Panel';
import { quran } from '@/src/player/quran';
import { ReaderDock } from '@/src/player/ReaderDock';
import { ink } from '@/src/quran/inks';
import { useReducedMotion } from '@/src/ui/display';
import { fadeStyle } from '@/src/ui/fade-style';
import { Gradient, type GradientSpec } from '@/src/ui/Gradient';
import { useLayout } from '@/src/ui/layout';
import { BARS_FADE_MS } from './ReaderBar';
import { useReaderToasts } from './use-reader-toasts';

type Props = { reader: Reader; state: ReaderState; barsShown: boolean; inPane: boolean };

/** The player's controls over the end of the text. Toasts stay above them. */
export function ReaderBottomBar({ reader, state: { place, mode }, barsShown, inPane }: Props) {
  const { bottom } = useSafeAreaInsets();
  const layout = useLayout();
  const dock = useDockSpace();
  const reducedMotion = useReducedMotion();
  const hasPlayerMessage = quran.use(
    ({ nextWait, waiting, player }) =>
      nextWait !== null ||
      player.sajdah ||
      player.status === 'error' ||
      (waiting !== null && waiting.why !== 'coming'),
  );
  const isShown = barsShown || hasPlayerMessage;
  useReaderToasts(bottom + (isShown ? dock : 16), inPane);
  const textScrolls = mode === 'verse' || pageScrolls(layout);
  return (
    <View
      testID="reader.dock"
      {...(!isShown && inertProps(true))}
      style={[styles.dock, !isShown && styles.hidden, fadeStyle(isShown, reducedMotion ? 0 : BARS_FADE_MS)]}
    >
      {textScrolls && (
        <Gradient spec={FADE} pointerEvents="none" style={[styles.fade, { height: bottom + dock + 30 }]} />
      )}
      <ReaderDock
        surah={place.surah}
        cursor={place.ayah}
        onCursor={reader.toAyah}
        onSurah={reader.openSurah}
      />
    </View>
  );
}

/** Darkens the text before it goes under the controls. */
const FADE: GradientSpec = {
  linear: 'top',
  stops: [
    [0, ink.barSolid, 1],
    [0.7, ink.barSolid, 0.92],
    [1, ink.barSolid, 0],
  ],
};

const styles = StyleSheet.create({
  dock: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
  hidden: { pointerEvents: 'none' },
  fade: { position: 'absolute', left: 0, right: 0, bottom: 0 },
});
