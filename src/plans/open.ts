import { withQuran } from '@/core/document/document';
import { planDayOf } from '@/core/document/plan';
import { withActiveReading } from '@/core/document/updaters';
import { planPlaceOf } from '@/core/plans/due';
import { planFor } from '@/core/plans/list';
import type { AyahRef } from '@/core/quran/units';
import { openPlace, openReader } from '@/src/state/openers';
import { settings } from '@/src/state/settings';

export const openAyah = ({ surah, ayah }: AyahRef) => openReader({ n: String(surah), ayah: String(ayah) });

/** Goes on with the plan of a reading, which becomes the active one. Without a plan it opens the readings. */
export function openPlanReading(reading: string) {
  settings.update((now) => withActiveReading(now, reading));
  const plan = planFor(settings.read(), reading);
  if (plan) openAyah(planPlaceOf(plan, planDayOf(new Date())));
  else openPlanTab(reading);
}

/** The reading's plan in the Quran tab. */
export function openPlanTab(reading: string) {
  settings.update((now) => {
    const active = withActiveReading(now, reading);
    return active.quran.side === 'read' ? active : withQuran(active, { side: 'read' });
  });
  openPlace('/quran');
}
