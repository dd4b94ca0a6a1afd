import { activeReadingId } from '@/core/plans/list';
import { settings } from '@/src/state/settings';
import { shared } from '@/src/state/shared';

type SheetRequest = { sheet: 'plan' | 'log'; reading: string } | null;

/** The sheet that some screen has asked for; `PlanSheets` shows it over whatever is there. */
export const requestedSheet = shared<SheetRequest>(null);

/** To make, change or end the plan of a reading, by default of the active one. */
export const requestPlanSheet = (reading = activeReadingId(settings.read())) =>
  requestedSheet.set({ sheet: 'plan', reading });

/** To log a sitting that was read without the app. */
export const requestLogSheet = (reading: string) => requestedSheet.set({ sheet: 'log', reading });

export const closePlanSheets = () => requestedSheet.set(null);
