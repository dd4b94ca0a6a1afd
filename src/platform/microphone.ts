import { AudioModule, getRecordingPermissionsAsync, requestRecordingPermissionsAsync } from 'expo-audio';
import type { Microphone } from './microphone.types';

export const microphone = {
  access: async () => {
    const { granted, canAskAgain, status } = await getRecordingPermissionsAsync();
    if (granted) return 'granted';
    return canAskAgain && status !== 'denied' ? 'undetermined' : 'denied';
  },
  // To ask anew for what is granted takes the app to the background for a moment, and the first words would be lost.
  ask: async () =>
    (await getRecordingPermissionsAsync()).granted || (await requestRecordingPermissionsAsync()).granted,
  open: async (hear) => {
    const stream = new AudioModule.AudioStream({ sampleRate: 16_000, channels: 1, encoding: 'float32' });
    const buffers = stream.addListener('audioStreamBuffer', ({ data, sampleRate }) =>
      hear(new Float32Array(data), sampleRate),
    );
    const close = () => {
      buffers.remove();
      stream.stop();
      stream.release();
    };
    try {
      await stream.start();
    } catch (error) {
      close();
      throw error;
    }
    return close;
  },
} satisfies Microphone;
