import type { Settings } from '@/core/document/document';
import { type PlanEvent, planComplete, planProgress } from '@/core/document/plan';
import type { QuranPlan } from '@/core/document/reading';
import type { I18n } from '@/core/text/i18n';
import { playHaptic } from '@/src/platform/haptics';
import { settings } from '@/src/state/settings';
import { toast } from '@/src/state/toast';

/** The plans as the user last saw them, to find out what has changed since. */
let known: readonly QuranPlan[] | undefined;

/** Changes plans on their own screens, where the user sees the change and needs no message. */
export function changePlans(change: (settings: Settings) => Settings): boolean {
  const saved = settings.update(change);
  known = settings.read().quran.plans;
  return saved;
}

/** Shows a message when reading or listening has completed a part of a plan. */
export function announceProgress(plans: readonly QuranPlan[], i18n: I18n) {
  const before = known ?? plans;
  known = plans;
  for (const plan of plans) {
    const event = eventOf(before.find(({ reading }) => reading === plan.reading) ?? null, plan);
    if (!event) continue;
    toast(textOf(event, i18n));
    void planHaptic(event);
    return;
  }
}

function eventOf(before: QuranPlan | null, plan: QuranPlan): PlanEvent | null {
  if (plan.kind === 'paced') return planProgress(before?.kind === 'paced' ? before : null, plan);
  return before && !planComplete(before) && planComplete(plan) ? { kind: 'khatmah' } : null;
}

const textOf = (event: PlanEvent, { t, prayer }: I18n) =>
  event.kind === 'sitting'
    ? t('plan.toast.sitting', { prayer: prayer(event.prayer) })
    : t(`plan.toast.${event.kind}`);

const BETWEEN_TAPS_MS = 70;

/** Vibrates: two light taps for a sitting, the pattern for success otherwise. */
async function planHaptic({ kind }: PlanEvent) {
  if (kind !== 'sitting') return playHaptic('success');
  await playHaptic('light');
  await new Promise((next) => setTimeout(next, BETWEEN_TAPS_MS));
  await playHaptic('light');
}
