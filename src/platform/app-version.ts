import { nativeBuildVersion } from 'expo-application';
import Constants from 'expo-constants';

/** The version of the installed app. In the browser the build number is 0. */
export const appVersion = {
  name: Constants.expoConfig?.version ?? '',
  code: Number(nativeBuildVersion) || 0,
};
