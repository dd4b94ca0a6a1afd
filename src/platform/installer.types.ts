import type { FilePath } from './files.types';

/** Installs a new version of the app. */
export type Installer = {
  available: boolean;
  /** Whether a package has the same signer as the running app. */
  signerMatches(path: FilePath): boolean;
  /** Opens the phone's installer. Resolves when the user is back. */
  open(path: FilePath): Promise<void>;
};
