import { defaultSettings, type Settings } from '@/core/document/document';

/** The settings as on the first day, but for the user's hifz and the count of their fasts. */
export const afreshSettings = ({ hifz, fasting, shawwal }: Settings): Settings => ({
  ...defaultSettings(),
  hifz,
  fasting,
  shawwal,
});
