import { activeReadingId } from '@/core/document/updaters';
import { settings } from '@/src/state/settings';
import { createSharedState } from '@/src/state/shared-state';

type SheetRequest = { sheet: 'plan' | 'log'; reading: string } | null;

/** The sheet that a screen has requested. `PlanSheets` shows it. */
export const requestedSheet = createSharedState<SheetRequest>(null);

/** Opens the sheet that makes, changes or ends the plan of a reading, by default of the active one. */
export const requestPlanSheet = (reading = activeReadingId(settings.read())) =>
  requestedSheet.set({ sheet: 'plan', reading });

/** Opens the sheet that logs a sitting read without the app. */
export const requestLogSheet = (reading: string) => requestedSheet.set({ sheet: 'log', reading });

export const closePlanSheets = () => requestedSheet.set(null);
