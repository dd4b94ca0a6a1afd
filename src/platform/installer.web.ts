import type { Installer } from './installer.types';

/** A page is up to date whenever it is opened. */
export const installer = {
  available: false,
  signerMatches: () => false,
  open: async () => {},
} satisfies Installer;
