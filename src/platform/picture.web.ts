import type { TakePicture } from './picture.types';

export const takePicture = (async (view, { width, height }) => {
  const { toJpeg } = await import('html-to-image');
  const node = view as unknown as HTMLElement;
  const size = { canvasWidth: width, canvasHeight: height, pixelRatio: 1 };
  return toJpeg(node, { quality: 0.92, ...size }).catch(() => null);
}) satisfies TakePicture;
