import { nativeBuildVersion } from 'expo-application';
import Constants from 'expo-constants';

/** The installed app. In the browser there is no build to number: 0. */
export const appVersion = {
  name: Constants.expoConfig?.version ?? '',
  code: Number(nativeBuildVersion) || 0,
};
