/** Loads fonts from files, and removes them when they are no longer needed. */
export type FontFaces = {
  register: (family: string, address: string) => Promise<void>;
  isRegistered: (family: string) => boolean;
  /** Null if fonts can't be removed. */
  unregister: ((family: string) => void) | null;
};
