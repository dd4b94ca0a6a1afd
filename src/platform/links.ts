import { Linking } from 'react-native';
import { log } from '@/core/document/log';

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
  } catch (error) {
    log('link-not-opened', error); // no app on the phone can open it
    return false;
  }
}

/** Opens the app's page in the phone's settings. False in a browser, which has none. */
export async function openPhoneSettings(): Promise<boolean> {
  if (!Linking.openSettings) return false;
  await Linking.openSettings().catch((error) => log('phone-settings-not-opened', error));
  return true;
}
