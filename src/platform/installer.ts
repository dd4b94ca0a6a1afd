import { File } from 'expo-file-system';
import { startActivityAsync } from 'expo-intent-launcher';
import { files } from './files';
import type { Installer } from './installer.types';
import { updateNative } from './update-native';

const MAY_READ = 1;

export const installer = {
  available: true,
  // Without the module Android's installer checks this: it never replaces an app by one of another signer.
  signerMatches: (path) => updateNative?.signerMatches?.(files.address(path)) ?? true,
  open: async (path) => {
    await startActivityAsync('android.intent.action.VIEW', {
      data: new File(files.address(path)).contentUri,
      type: 'application/vnd.android.package-archive',
      flags: MAY_READ,
    });
  },
} satisfies Installer;
