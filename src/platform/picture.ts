import type { TakePicture } from './picture.types';

export const takePicture = (async (view, size) => {
  try {
    const { captureRef } = await import('react-native-view-shot'); // missing from a build, it costs only pictures
    return await captureRef(view, { format: 'jpg', quality: 0.92, ...size });
  } catch {
    return null;
  }
}) satisfies TakePicture;
