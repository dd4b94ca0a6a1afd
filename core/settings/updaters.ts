import type { CalcSettings } from '@/core/prayer/terms';
import type { Settings } from './document';

/** What the calculation of prayer times needs of the settings. */
export const toCalcSettings = ({
  location,
  method,
  school,
  adjustments,
  fajrDisplayEnd,
}: Settings): CalcSettings => ({
  location,
  method,
  school,
  adjustments,
  fajrDisplayEnd,
  isfarMinutes: 20,
  upcomingMinutes: 30,
});
