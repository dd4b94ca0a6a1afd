import { isAvailableAsync, shareAsync } from 'expo-sharing';
import { Share } from 'react-native';
import type { Sharing } from './share.types';

const taken = () => true;
const refused = () => false;

export const share = {
  text: (message, title) => Share.share({ message, title }).then(taken, refused),
  file: async (address, { type, title }) => {
    if (!(await isAvailableAsync().catch(refused))) return false;
    return shareAsync(address, { mimeType: type, dialogTitle: title }).then(taken, refused);
  },
} satisfies Sharing;
