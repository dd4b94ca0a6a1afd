import { File } from 'expo-file-system';
import { launchCameraAsync, launchImageLibraryAsync, requestCameraPermissionsAsync } from 'expo-image-picker';
import type { TakePhoto } from './photos.types';

const QUALITY = 0.35;

export const takePhoto = (async (source) => {
  if (source === 'camera' && !(await requestCameraPermissionsAsync()).granted) return 'denied';
  const launch = source === 'camera' ? launchCameraAsync : launchImageLibraryAsync;
  const { assets } = await launch({ mediaTypes: 'images', quality: QUALITY, exif: false, base64: true });
  const [picture] = assets ?? [];
  if (!picture) return 'cancelled';
  // The file has the photo's metadata, and a PNG is a large PNG again. In base64 each is a small JPEG of its pixels.
  const file = new File(picture.uri);
  file.write(picture.base64 ?? '', { encoding: 'base64' });
  return file.bytes();
}) satisfies TakePhoto;
