import { withQuran } from '@/core/document/document';
import { planDayOf } from '@/core/document/plan';
import { withActiveReading } from '@/core/document/updaters';
import { planPlaceOf } from '@/core/plans/due';
import { planFor } from '@/core/plans/list';
import { paramsFor } from '@/core/reader/params';
import { openOnce } from '@/src/state/open-once';
import { settings } from '@/src/state/settings';

/**
 * Goes on with the plan of a reading, which becomes the active one. Without a plan it opens the readings. A new `from`
 * leads an open reader there even if its route names this ayah: it may show other pages, or belong to another reading.
 */
export function openPlanReading(reading: string, from?: string) {
  settings.update((now) => withActiveReading(now, reading));
  const plan = planFor(settings.read(), reading);
  if (!plan) return openPlanTab(reading);
  const params = paramsFor(planPlaceOf(plan, planDayOf(new Date())));
  openOnce({ pathname: '/surah/[n]', params: { ...params, ...(from && { from }) } });
}

/** The reading's plan in the Quran tab. */
export function openPlanTab(reading: string) {
  settings.update((now) => {
    const active = withActiveReading(now, reading);
    return active.quran.side === 'read' ? active : withQuran(active, { side: 'read' });
  });
  openOnce('/quran');
}
