import { log } from '@/core/document/log';
import type { MasjidAdded } from '@/core/document/masjid';
import { SUBMISSION_PHOTO_MAX_BYTES } from '@/core/masjid/submission';
import { files } from '@/src/platform/files';
import type { FilePath } from '@/src/platform/files.types';
import { takePhoto } from '@/src/platform/photos';
import type { PhotoSource } from '@/src/platform/photos.types';

// Stores the photo of a masjid's timetable. The open form has a draft. Once the masjid is saved, its photo is stored
// under the time at which it was added, so that it never goes with another masjid.

const DRAFT = 'cache/masjids/timetable-photo';
const HELD = 'documents/masjids/photos';

const heldAt = (at: MasjidAdded['at']): FilePath => `${HELD}/${Date.parse(at)}`;

export type PhotoPick =
  { kind: 'picked'; bytes: number } | { kind: 'cancelled' | 'denied' | 'too-large' | 'failed' };

/** Takes or chooses the photo for the form that is open. */
export async function pickTimetablePhoto(source: PhotoSource): Promise<PhotoPick> {
  try {
    const photo = await takePhoto(source);
    if (typeof photo === 'string') return { kind: photo };
    const bytes = photo.length;
    if (bytes === 0) return { kind: 'failed' };
    if (bytes > SUBMISSION_PHOTO_MAX_BYTES) {
      log('masjid-photo-too-large', { bytes });
      return { kind: 'too-large' };
    }
    await files.writeBytes(DRAFT, photo);
    log('masjid-photo-picked', { source, bytes });
    return { kind: 'picked', bytes };
  } catch (error) {
    log('masjid-photo-error', { error: String(error) });
    return { kind: 'failed' };
  }
}

export const dropDraftPhoto = () => files.remove(DRAFT);

/**
 * Gives the form's photo to the masjid that was added with it. It replaces any other photo. If the phone has cleared its
 * cache since, the masjid goes without.
 */
export function holdPhoto(at: MasjidAdded['at']) {
  try {
    dropPhotos();
    files.move(DRAFT, heldAt(at));
  } catch (error) {
    log('masjid-photo-lost', { error: String(error) });
  }
}

/** Its size in bytes, or null. */
export const heldPhoto = (at: MasjidAdded['at']) => files.size(heldAt(at));
export const photoBytes = (at: MasjidAdded['at']) => files.readBytes(heldAt(at));

export const dropPhoto = (at: MasjidAdded['at']) => files.remove(heldAt(at));
export const dropPhotos = () => files.remove(HELD);
