import { activeReadingId } from '@/core/plans/list';
import { settings } from '@/src/state/settings';
import { shared } from '@/src/state/shared';

type Asked = { sheet: 'plan' | 'log'; reading: string } | null;

/** The sheet that some screen has asked for; `PlanSheets` shows it over whatever is there. */
export const askedSheet = shared<Asked>(null);

/** To make, change or end the plan of a reading, by default of the active one. */
export const requestPlanSheet = (reading = activeReadingId(settings.read())) =>
  askedSheet.set({ sheet: 'plan', reading });

/** To log a sitting that was read without the app. */
export const requestLogSheet = (reading: string) => askedSheet.set({ sheet: 'log', reading });

export const closePlanSheets = () => askedSheet.set(null);
