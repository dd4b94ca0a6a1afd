export type PhotoSource = 'camera' | 'library';

/** One picture as a small JPEG, without what the camera noted beside it: the place, the time, the phone. */
export type TakePhoto = (source: PhotoSource) => Promise<Uint8Array<ArrayBuffer> | 'cancelled' | 'denied'>;
