import { readFileSync } from 'node:fs';
import { expect, test, vi } from 'vitest';

const phone = vi.hoisted(() => ({ copy: new Uint8Array() }));

vi.mock('expo-image-picker', () => ({
  launchImageLibraryAsync: async () => ({ assets: [{ uri: 'file:///copy.jpeg' }] }),
}));
vi.mock('expo-file-system', () => ({
  File: class {
    bytes = async () => phone.copy;
  },
}));

const jpeg = [...readFileSync('services/packs/falak/v1/m1/phone/dive/asr.jpg')];
const JFIF_END = 20;
const exif = [0xff, 0xe1, 0, 14, ...Buffer.from('Exif\0\0London')];
const withExif = [...jpeg.slice(0, JFIF_END), ...exif, ...jpeg.slice(JFIF_END)];
const png = [0x89, ...Buffer.from('PNG\r\n')];

test.each([
  ['loses what its camera has written into it, and nothing else', withExif, jpeg],
  ['that is cut off stays as it is', withExif.slice(0, 30), withExif.slice(0, 30)],
  ['that isn’t a JPEG stays as it is', png, png],
  ['that is empty stays empty', [], []],
])('a photo %s', async (_, copy, sent) => {
  const { takePhoto } = await vi.importActual<typeof import('./photos')>('./photos.ts');
  phone.copy = new Uint8Array(copy);
  expect(Buffer.from((await takePhoto('library')) as Uint8Array).equals(Buffer.from(sent))).toBe(true);
});
