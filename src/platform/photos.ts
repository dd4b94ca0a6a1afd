import { File } from 'expo-file-system';
import { launchCameraAsync, launchImageLibraryAsync, requestCameraPermissionsAsync } from 'expo-image-picker';
import type { TakePhoto } from './photos.types';

const QUALITY = 0.35;

export const takePhoto = (async (source) => {
  if (source === 'camera' && !(await requestCameraPermissionsAsync()).granted) return 'denied';
  const launch = source === 'camera' ? launchCameraAsync : launchImageLibraryAsync;
  const { assets } = await launch({ mediaTypes: 'images', quality: QUALITY, exif: false });
  const [picture] = assets ?? [];
  return picture ? new File(picture.uri).bytes() : 'cancelled';
}) satisfies TakePhoto;
