import type { TakePhoto } from './photos.types';

const QUALITY = 0.35;

export const takePhoto = (async (source) => {
  const file = await chosenFile(source === 'camera');
  if (!file) return 'cancelled';
  // Redrawing the picture removes its metadata.
  const picture = await createImageBitmap(file);
  const canvas = new OffscreenCanvas(picture.width, picture.height);
  canvas.getContext('2d')?.drawImage(picture, 0, 0);
  const jpeg = await canvas.convertToBlob({ type: 'image/jpeg', quality: QUALITY });
  return new Uint8Array(await jpeg.arrayBuffer());
}) satisfies TakePhoto;

const chosenFile = (camera: boolean) =>
  new Promise<File | undefined>((chosen) => {
    const input = document.createElement('input');
    input.type = 'file';
    input.accept = 'image/*';
    if (camera) input.capture = 'environment';
    input.onchange = () => chosen(input.files?.[0]);
    input.oncancel = () => chosen(undefined);
    input.click();
  });
