import { brand, modelName, platformApiLevel } from 'expo-device';

/** The phone's maker and model, and Android's API level. */
export const deviceFacts = () => ({
  model: [brand, modelName].filter(Boolean).join(' ') || 'android',
  os: `android ${platformApiLevel}`,
});
