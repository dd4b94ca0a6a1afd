import { useCallback, useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';

/**
 * Measures a view's height in whole px. Null until then, and again after `key` has changed. Ignores 0, which everything
 * measures while another screen covers the home.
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
