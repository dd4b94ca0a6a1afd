/** The digest of what is held in memory, as the phone or the browser itself takes it: many times faster than in script. */
export type Sha256 = (bytes: Uint8Array<ArrayBuffer>) => Promise<ArrayBuffer>;
