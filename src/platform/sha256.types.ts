/** Digests bytes with the phone's or browser's native code, many times faster than JavaScript. */
export type Sha256 = (bytes: Uint8Array<ArrayBuffer>) => Promise<ArrayBuffer>;
