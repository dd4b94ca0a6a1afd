import { defaultSettings, type Settings } from './document';

/** Resets all settings except for the user's hifz and their count of fasts. */
export const afreshSettings = ({ hifz, fasting, shawwal }: Settings): Settings => ({
  ...defaultSettings(),
  hifz,
  fasting,
  shawwal,
});
