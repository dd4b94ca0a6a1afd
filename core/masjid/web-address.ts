import { MASJID_URL_MAX } from '@/core/document/masjid-terms';

const WEB_ADDRESS = /^https?:\/\/[a-z\d-]+(\.[a-z\d-]+)+(:\d+)?(\/\S*)?$/i;

/** A typed or listed web address, ready to be requested and opened. Null if it doesn't look like one. */
export function normalizeMasjidUrl(text: string): string | null {
  const typed = text.trim();
  const address = /^https?:\/\//i.test(typed) ? typed : `https://${typed}`;
  return address.length <= MASJID_URL_MAX && WEB_ADDRESS.test(address) ? address : null;
}

/** Identifies a site, however its address is written. */
export const siteKey = (address: string) =>
  address
    .toLowerCase()
    .replace(/^https?:\/\/(www\.)?/, '')
    .replace(/\/$/, '');

export const sameSite = (one?: string | null, other?: string | null) =>
  Boolean(one && other) && siteKey(one ?? '') === siteKey(other ?? '');

export const hostOf = (address: string) => address.replace(/^https?:\/\//i, '').replace(/\/.*/, '');
