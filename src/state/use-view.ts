import { type DependencyList, useContext, useMemo, useRef, useSyncExternalStore } from 'react';
import type { Settings } from '@/core/document/document';
import type { I18n } from '@/core/text/i18n';
import { ClockContext } from '@/src/ui/clock';
import { useI18n } from '@/src/ui/i18n';
import { reuseUnchanged } from '@/src/ui/reuse-unchanged';
import { useStableValue } from '@/src/ui/use-stable-value';
import { settings } from './settings';

/**
 * Runs a view function on the time and the settings. Re-renders only when the result has changed, and keeps the
 * identity of unchanged parts. `inputs` are the other values that `make` reads, as for `useMemo`.
 */
export function useView<View>(
  make: (now: Date, settings: Settings, i18n: I18n) => View,
  inputs: DependencyList = [],
): View {
  const clock = useContext(ClockContext);
  if (!clock) throw new Error('useView outside of the clock');
  const i18n = useI18n();
  const last = useRef<View>(undefined);
  const work = useStableValue(make, inputs);
  const view = useMemo(() => {
    let at: Date | undefined;
    let of: Settings | undefined;
    return () => {
      const now = clock.now();
      const chosen = settings.read();
      if (now !== at || chosen !== of) last.current = reuseUnchanged(last.current, work(now, chosen, i18n));
      at = now;
      of = chosen;
      return last.current as View;
    };
  }, [clock, i18n, work]);
  const subscribe = useMemo(
    () => (notify: () => void) => {
      const stops = [clock.subscribe(notify), settings.subscribe(notify)];
      return () => stops.forEach((stop) => void stop());
    },
    [clock],
  );
  return useSyncExternalStore(subscribe, view);
}
