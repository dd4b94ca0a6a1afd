import { useRef, useState } from 'react';
import { View, type ViewProps } from 'react-native';
import type { Extent } from '@/core/shell/layout';
import { useSides } from './layout';

type Props = ViewProps & {
  /** Its position in the window, if known. */
  top?: number;
  /** Ignores the insets, except for a camera island. */
  islandOnly?: boolean;
};

/** Pads its content, so that it stays clear of the side insets and of a camera island. */
export function IslandClear({ top, islandOnly = false, testID = 'island.clear', style, ...view }: Props) {
  const ref = useRef<View>(null);
  const [place, setPlace] = useState<(Extent & { y: number }) | null>(null);
  const { island, across } = useSides();
  const measure = () =>
    ref.current?.measureInWindow((x, y, width) => {
      if (!Number.isFinite(y)) return;
      const known = Number.isFinite(x) && Number.isFinite(width);
      const now = { x: known ? x : 0, y, width: known ? width : 0 };
      const moved =
        !place || (['x', 'y', 'width'] as const).some((key) => Math.abs(now[key] - place[key]) >= 0.5);
      if (moved) setPlace(now);
    });
  const clear = !islandOnly || island !== null;
  const room = clear ? across(top ?? place?.y ?? 0, top === undefined ? place : null) : null;
  return (
    <View
      ref={ref}
      testID={testID}
      onLayout={top === undefined ? measure : undefined}
      style={[style, { paddingLeft: room?.left ?? 0, paddingRight: room?.right ?? 0 }]}
      {...view}
    />
  );
}
