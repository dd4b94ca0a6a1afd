import { randomUUID } from 'node:crypto';
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import type { Device } from './device';
import type { Permissions } from './permissions';

/** How long the library takes to copy a photo. */
const COPIED_WITHIN_MS = 500;
/** What every photo looks like as a JPEG of its pixels. */
export const REDRAWN = Buffer.from('a small JPEG');

/**
 * The camera app and the photo picker (`ImagePickerModule.kt` of expo-image-picker). Each lies in front of the app, which
 * is in the background meanwhile. The app gets a copy of the photo a moment after it is back: as a file of the same kind,
 * with all the metadata of the original but its size and orientation, and in base64 as a JPEG without any
 * (`CompressionImageExporter.kt`).
 */
export function makePictures(device: Device, permissions: Permissions) {
  const { clock, folder } = device;
  let open: { from: Source; close: (photo: Uint8Array | null) => void } | null = null;

  const launch = async (from: Source, options: { base64: boolean }) => {
    if (open) return { canceled: true, assets: null };
    device.leave();
    const photo = await new Promise<Uint8Array | null>((close) => {
      open = { from, close };
    });
    open = null;
    device.come();
    if (!photo) return { canceled: true, assets: null };
    await new Promise<void>((copied) => clock.after(COPIED_WITHIN_MS, copied));
    const place = join(folder, 'cache', 'ImagePicker');
    mkdirSync(place, { recursive: true });
    const file = join(place, `${randomUUID()}.jpeg`);
    writeFileSync(file, photo);
    const base64 = options.base64 ? REDRAWN.toString('base64') : null;
    return { canceled: false, assets: [{ uri: pathToFileURL(file).href, type: 'image', base64 }] };
  };
  const expo = () => ({
    ExponentImagePicker: {
      getCameraPermissionsAsync: () => permissions.read('camera'),
      requestCameraPermissionsAsync: () => permissions.ask('camera'),
      launchCameraAsync: async (options: { base64: boolean }) => {
        if (!(await permissions.ask('camera')).granted) throw new Error('User rejected permissions');
        return launch('camera', options);
      },
      launchImageLibraryAsync: (options: { base64: boolean }) => launch('library', options),
    },
  });
  /** An app that Android has ended meanwhile gets no photo. */
  const end = () => {
    open = null;
  };
  /** Takes or chooses a photo, or goes back without one. False while the app hasn't asked for it. */
  const givePhoto = (from: Source, photo: Uint8Array | null) => {
    if (open?.from !== from) return false;
    open.close(photo);
    return true;
  };
  return { expo, end, controls: { givePhoto } };
}

type Source = 'camera' | 'library';
