import { useEffect } from 'react';
import { planDayOf } from '@/core/document/plan';
import { reckoningOf } from '@/core/masjid/reckoning';
import { withPlansToday } from '@/core/plans/list';
import { settings } from '@/src/state/settings';
import { useNow } from '@/src/ui/clock';
import { useI18n } from '@/src/ui/i18n';
import { useOnChange } from '@/src/ui/use-on-change';
import { announceProgress } from './progress';

/** Gives each plan its share of the day, and shows a message when reading has completed a part. Draws nothing. */
export function PlanUpkeep() {
  const i18n = useI18n();
  const plans = settings.use(({ quran }) => quran.plans);
  const day = useNow(planDayOf);
  const reckoning = settings.use((now) => JSON.stringify(reckoningOf(now)));
  useEffect(() => announceProgress(plans, i18n), [plans, i18n]);
  // A new plan needs its share as well, and a masjid may announce the Eid that ends one.
  useOnChange([plans, day, reckoning], () => {
    const now = settings.read();
    if (withPlansToday(now, day) !== now) settings.update((latest) => withPlansToday(latest, day));
  });
  return null;
}
