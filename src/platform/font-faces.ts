import { isLoaded, loadAsync } from 'expo-font';
import type { FontFaces } from './font-faces.types';

export const fontFaces = {
  register: (family, uri) => loadAsync({ [family]: { uri } }),
  isRegistered: isLoaded,
  unregister: null,
} satisfies FontFaces;
