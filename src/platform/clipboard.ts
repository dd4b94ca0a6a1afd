import { setStringAsync } from 'expo-clipboard';

/** Whether the text could be copied: a browser may refuse. */
export const copyText = (text: string): Promise<boolean> => setStringAsync(text).catch(() => false);
