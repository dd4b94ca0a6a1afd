/** Fonts out of files, for texts that are shown for a while. */
export type FontFaces = {
  register: (family: string, address: string) => Promise<void>;
  isRegistered: (family: string) => boolean;
  /** Null where a family stays until the app ends. */
  unregister: ((family: string) => void) | null;
};
