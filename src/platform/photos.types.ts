export type PhotoSource = 'camera' | 'library';

/** Lets the user take or choose a photo. Returns a small JPEG without metadata, which would tell the place and time. */
export type TakePhoto = (source: PhotoSource) => Promise<Uint8Array<ArrayBuffer> | 'cancelled' | 'denied'>;
