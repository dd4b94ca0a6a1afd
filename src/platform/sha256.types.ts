/** The digest of what is held in memory, taken beside the app's own thread. */
export type Sha256 = (bytes: Uint8Array<ArrayBuffer>) => Promise<ArrayBuffer>;
