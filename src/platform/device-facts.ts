import { brand, modelName, osName, osVersion } from 'expo-device';

/** Which phone this is, as its maker calls it. */
export const deviceFacts = () => ({
  model: [brand, modelName].filter(Boolean).join(' ') || osName || 'android',
  os: `${osName ?? 'android'} ${osVersion ?? ''}`.trim().toLowerCase(),
});
