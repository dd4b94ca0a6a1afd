import { type ComponentRef, useMemo, useRef, useState } from 'react';
import type { ScrollView, View } from 'react-native';
import { UserScroll } from '@/core/reader/user-scroll';
import type { VerticalSpan } from '@/core/reader/verse-list';
import { afterLayout } from '@/src/platform/after-layout';
import { backgroundTimers } from '@/src/platform/background-timers';
import { type Rows, screenRect } from './use-rows';

export type MeasuredList = ReturnType<typeof useMeasuredList>;

/**
 * Measures the list of verses and scrolls it. The bars cover its `top` and `bottom`. Returns a new record when these
 * change, so that effects run again that depend on the visible part.
 */
export function useMeasuredList(top: number, bottom: number, { elements, pause, restartAt }: Rows) {
  const frameRef = useRef<ComponentRef<typeof View>>(null);
  const listRef = useRef<ScrollView & { getInnerViewRef: () => View | null }>(null);
  const [userScroll] = useState(() => new UserScroll({ timers: backgroundTimers, now: Date.now }));
  return useMemo(() => {
    /** The part between the bars, on the screen. */
    const band = (): VerticalSpan => {
      const box = screenRect(frameRef.current);
      return box ? { top: box.top + top, bottom: box.bottom - bottom } : { top: 0, bottom: 0 };
    };
    /** The current scroll offset. It is measured, since scroll events come late after rows were added above. */
    const offset = () => {
      const box = screenRect(frameRef.current);
      const content = screenRect(listRef.current?.getInnerViewRef());
      return box && content ? box.top - content.top : 0;
    };
    /** All scrolls by the app go through here. */
    const scrollTo = (y: number, animated: boolean) => {
      userScroll.startAppScroll();
      pause();
      const list = listRef.current; // another one, if it starts again before the scroll
      afterLayout(() => list?.scrollTo({ y: Math.max(0, y), animated }));
    };
    const bringToTop = (y: number) => scrollTo(offset() + y - band().top, false);
    return {
      frameRef,
      listRef,
      userScroll,
      band,
      offset,
      width: () => screenRect(frameRef.current)?.width ?? 0,
      scrollTo,
      /** Scrolls until what is at `y` on the screen is right below the upper bar. */
      bringToTop,
      goTo: (ayah: number) => {
        userScroll.end(); // reported after the jump, a gliding scroll would take the reading place back
        const row = screenRect(elements.get(ayah));
        if (row) bringToTop(row.top);
        else restartAt(ayah);
      },
    };
  }, [top, bottom, userScroll, elements, pause, restartAt]);
}
