import type { Installer } from './installer.types';

/** Not needed: a page is up to date whenever it is opened. */
export const installer = {
  available: false,
  signerMatches: () => false,
  open: async () => {},
} satisfies Installer;
