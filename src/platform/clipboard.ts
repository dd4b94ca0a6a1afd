import { setStringAsync } from 'expo-clipboard';

/** False if the browser refused to copy. */
export const copyText = (text: string): Promise<boolean> => setStringAsync(text).catch(() => false);
