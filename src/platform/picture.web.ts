import type { TakePicture } from './picture.types';

export const takePicture = (async (view, { width, height }) => {
  const node = view as unknown as HTMLElement;
  const size = { canvasWidth: width, canvasHeight: height, pixelRatio: 1 };
  try {
    const { toJpeg } = await import('html-to-image'); // fails without a network
    return await toJpeg(node, { quality: 0.92, ...size });
  } catch {
    return null;
  }
}) satisfies TakePicture;
