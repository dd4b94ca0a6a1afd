import { Linking } from 'react-native';

const OPENED = ['https:', 'http:', 'tel:', 'mailto:'];

/**
 * The address as it may be opened: a web page, a telephone or a mailbox. One without a scheme is a web page's.
 * Null for anything else, since addresses come from others and some schemes would start an app or a script.
 */
export function openable(address: string): string | null {
  const text = address.trim();
  const whole = /^[a-z][a-z\d+.-]*:(?!\d)/i.test(text) ? text : `https://${text}`;
  const url = URL.canParse(whole) ? new URL(whole) : null;
  return url && OPENED.includes(url.protocol) ? whole : null;
}

/** Whether the address could be opened. */
export async function openLink(address: string): Promise<boolean> {
  const link = openable(address);
  if (!link) return false;
  try {
    await Linking.openURL(link);
    return true;
  } catch {
    return false; // no app on the phone takes it
  }
}

/** The app's own page in the phone's settings; a browser has none. */
export async function openPhoneSettings() {
  await Linking.openSettings?.();
}
