import { Linking } from 'react-native';

const OPENED = ['https:', 'http:', 'tel:', 'mailto:'];

/**
 * Completes the address of a web page, a phone number or a mailbox. Null for anything else: addresses may come from
 * strangers, and some schemes would start an app or a script.
 */
export function toOpenableUrl(address: string): string | null {
  const text = address.trim();
  const whole = /^[a-z][a-z\d+.-]*:(?!\d)/i.test(text) ? text : `https://${text}`;
  const url = URL.canParse(whole) ? new URL(whole) : null;
  return url && OPENED.includes(url.protocol) ? whole : null;
}

/** False if the address couldn't be opened. */
export async function openLink(address: string): Promise<boolean> {
  const link = toOpenableUrl(address);
  if (!link) return false;
  try {
    await Linking.openURL(link);
    return true;
  } catch {
    return false; // no app on the phone can open it
  }
}

/** Opens the app's page in the phone's settings. Does nothing in a browser. */
export async function openPhoneSettings() {
  await Linking.openSettings?.();
}
