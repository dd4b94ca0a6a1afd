import { useCallback, useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';

/**
 * A height measured under this key, in whole px; null until then. While another screen covers the home all of it
 * measures 0, which says nothing.
 */
export function useMeasuredHeight(key = '') {
  const [measured, setMeasured] = useState<{ key: string; height: number } | null>(null);
  const measure = useCallback(
    ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
      const height = Math.ceil(layout.height);
      if (height === 0) return;
      setMeasured((known) => (known?.key === key && known.height === height ? known : { key, height }));
    },
    [key],
  );
  return [measured?.key === key ? measured.height : null, measure] as const;
}
