import type { FilePath } from './files.types';

/** How the app installs its own next version. */
export type Installer = {
  available: boolean;
  /** Whether a package was signed by the same hand as the running app. */
  signerMatches(path: FilePath): boolean;
  /** Opens the phone's installer on a package, and returns when it has been left. */
  open(path: FilePath): Promise<void>;
};
