import { File } from 'expo-file-system';
import { launchCameraAsync, launchImageLibraryAsync, requestCameraPermissionsAsync } from 'expo-image-picker';
import { joined } from './fetch-bytes';
import type { TakePhoto } from './photos.types';

const QUALITY = 0.35;

export const takePhoto = (async (source) => {
  if (source === 'camera' && !(await requestCameraPermissionsAsync()).granted) return 'denied';
  const launch = source === 'camera' ? launchCameraAsync : launchImageLibraryAsync;
  const { assets } = await launch({ mediaTypes: 'images', quality: QUALITY, exif: false });
  const [picture] = assets ?? [];
  return picture ? withoutMetadata(await new File(picture.uri).bytes()) : 'cancelled';
}) satisfies TakePhoto;

const EXIF_OR_XMP = 0xe1;
const PIXELS = 0xda;

/** The phone copies the photo's metadata into its smaller copy. What isn't a whole JPEG is returned as it is. */
function withoutMetadata(jpeg: Uint8Array<ArrayBuffer>) {
  const kept = [jpeg.subarray(0, 2)];
  let at = 2;
  while (jpeg[at] === 0xff && jpeg[at + 1] !== PIXELS) {
    const end = at + 2 + jpeg[at + 2] * 256 + jpeg[at + 3];
    if (jpeg[at + 1] !== EXIF_OR_XMP) kept.push(jpeg.subarray(at, end));
    at = end;
  }
  return jpeg[at] === 0xff ? joined([...kept, jpeg.subarray(at)]) : jpeg;
}
