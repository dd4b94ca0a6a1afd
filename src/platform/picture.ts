import type { TakePicture } from './picture.types';

export const takePicture = (async (view, size) => {
  try {
    const { captureRef } = await import('react-native-view-shot'); // a build without it still runs
    return await captureRef(view, { format: 'jpg', quality: 0.92, ...size });
  } catch {
    return null;
  }
}) satisfies TakePicture;
