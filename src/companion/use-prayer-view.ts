import type { DependencyList } from 'react';
import type { Settings } from '@/core/document/document';
import { prayersAt } from '@/core/document/updaters';
import type { PrayerContext } from '@/core/prayer/context';
import { tryCalculate } from '@/core/prayer/day';
import type { I18n } from '@/core/text/i18n';
import { useView } from '@/src/state/use-view';
import { useStableValue } from '@/src/ui/use-stable-value';

/** Like `useView`, with the current prayers. Null before there is a place, and where its times can't be calculated. */
export function usePrayerView<View>(
  make: (context: PrayerContext, settings: Settings, i18n: I18n) => View,
  inputs: DependencyList = [],
): View | null {
  const work = useStableValue(make, inputs);
  return useView(
    (now, settings, i18n) => {
      const context = settings.setupComplete ? tryCalculate(() => prayersAt(now, settings)) : null;
      return context && work(context, settings, i18n);
    },
    [work],
  );
}
