import { brand, modelName, osName, osVersion } from 'expo-device';

/** The phone's maker and model. */
export const deviceFacts = () => ({
  model: [brand, modelName].filter(Boolean).join(' ') || osName || 'android',
  os: `${osName ?? 'android'} ${osVersion ?? ''}`.trim().toLowerCase(),
});
