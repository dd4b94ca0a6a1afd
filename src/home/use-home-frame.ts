import { useCallback, useState } from 'react';
import { type LayoutChangeEvent, useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { dotsDrop } from '@/core/home/hero-fit';
import { timesFrame } from '@/core/home/times-panel';
import { useFontScale } from '@/src/platform/font-scale';
import { useBottomSpace } from '@/src/player/mini-room';
import { useTextScale } from '@/src/ui/display';
import { useLayout } from '@/src/ui/layout';
import { CHROME_HEIGHT, DECK_OPEN_TOP } from './Chrome';
import { DECK_BAR, DECK_HIDDEN } from './deck/Deck';
import { DOTS_ROOM, DOTS_TOP } from './ModeDots';

/** Where things stand on the home, in px from its edges. */
export function useHomeFrame(worlds: number) {
  const { kind, compact } = useLayout();
  const tablet = kind === 'tablet';
  const insets = useSafeAreaInsets();
  const fontScale = useFontScale();
  const textSize = useTextScale()(100) / 100;
  const foot = insets.bottom + useBottomSpace(true, 'home');
  const { width, height, measure } = useSize();
  const [chromeHeight, setChromeHeight] = useState(0);

  const dots = worlds > 1 && !compact;
  // A larger text size makes the chrome higher.
  const drop = dots ? dotsDrop(chromeHeight) : 0;
  const deckTop = insets.top + DECK_OPEN_TOP;
  return {
    width,
    height,
    measure,
    tablet,
    foot,
    dots,
    setChromeHeight,
    top: insets.top + CHROME_HEIGHT + (dots ? DOTS_ROOM : 0) + drop,
    dotsTop: insets.top + DOTS_TOP + drop,
    deck: { top: deckTop, range: Math.max(1, height + DECK_HIDDEN - deckTop), bodyTop: deckTop + DECK_BAR },
    times: timesFrame({ insetTop: insets.top, foot, tablet, height, fontScale, textSize }),
  };
}

/** The home's size once it is measured, until then the window's. Ignores changes of less than a pixel. */
function useSize() {
  const window = useWindowDimensions();
  const [measured, setMeasured] = useState<{ width: number; height: number } | null>(null);
  const measure = useCallback(({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    const { width, height } = layout;
    setMeasured((known) =>
      known && Math.abs(known.width - width) <= 0.5 && Math.abs(known.height - height) <= 0.5
        ? known
        : { width, height },
    );
  }, []);
  return { ...(measured ?? { width: window.width, height: window.height }), measure };
}
