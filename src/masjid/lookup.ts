import { log } from '@/core/document/log';
import type { DirectoryMasjid } from '@/core/masjid/directory';
import type { MasjidRead } from '@/core/masjid/follow';
import { lookupMasjidRecord } from '@/core/masjid/record';
import { type LookupSite, lookupMasjid } from '@/core/masjid/sync';
import { civilDateAt } from '@/core/prayer/civil-date';
import type { ReadMasjidSite } from '@/core/settings/site-import';
import { getJson } from '@/src/platform/request';
import { masjidOfWebsite } from './directory';

// Reads the times of a masjid from its website, by the masjid service.

/**
 * The time zone in which each date ends last. A timetable that begins with its date has today's times wherever the
 * masjid is.
 */
const LAST_ZONE = 'Etc/GMT+12';

/** Reads a masjid's site by the masjid service. */
export const lookupSite: LookupSite = async (url, _, now) => {
  const result = await lookupMasjidRecord(url, now, LAST_ZONE, getJson);
  log('masjid-site-read', { url, ...(result.ok ? { zone: result.record.zone } : { error: result.error }) });
  return result;
};

/** For the settings, which follow a site by its typed address. */
export const readMasjidSite: ReadMasjidSite = (address, settings) =>
  lookupMasjid(address, settings, new Date(), lookupSite, masjidOfWebsite);

export type ReadResult = { read: MasjidRead } | { error: string };

export async function readSite(url: string, settings: Parameters<LookupSite>[1]): Promise<ReadResult> {
  const result = await lookupSite(url, settings, new Date());
  return result.ok ? { read: { url, record: result.record } } : { error: result.error };
}

const reads = new Map<string, Promise<ReadResult>>();

/**
 * Reads the website of a masjid in the directory, once a day for all screens: the app may stay open for weeks. A failed
 * request is tried again next time.
 */
export function readListed({ id, website }: DirectoryMasjid, settings: Parameters<LookupSite>[1]) {
  if (!website) return Promise.resolve<ReadResult>({ error: 'no-website' });
  const key = `${id} ${civilDateAt(new Date())}`;
  const known = reads.get(key);
  if (known) return known;
  const reading = readSite(website, settings);
  reads.set(key, reading);
  void reading.then((result) => 'error' in result && reads.delete(key));
  return reading;
}
