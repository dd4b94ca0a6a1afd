import { defaultSettings, type Settings } from '@/core/document/document';
import { type DirectoryMasjid, type MasjidPack, parseMasjidPack } from './directory';
import { type MasjidRecord, parseMasjidRecord } from './record';

// For the tests of the masjid: someone in London, and the masjids around.

export const inLondon = (fields: Partial<Settings> = {}): Settings => ({
  ...defaultSettings(),
  setupComplete: true,
  location: { label: 'London', lat: 51.5074, lng: -0.1278, zone: 'Europe/London' },
  ...fields,
});

/** A masjid of the directory, some kilometres north of London. */
export const listed = (id: string, fields: Partial<DirectoryMasjid> = {}): DirectoryMasjid => ({
  id,
  name: `Masjid ${id}`,
  lat: 51.55,
  lng: -0.1278,
  city: 'London',
  region: 'England',
  country: 'GB',
  website: `https://${id}.example`,
  facilities: '',
  jumuah: [],
  timetable: true,
  tradition: null,
  place: null,
  zone: '',
  ...fields,
});

/** A directory that lists these masjids. */
export const directoryOf = (...masjids: DirectoryMasjid[]): MasjidPack => {
  const rows = masjids.map((each) => [
    ...[each.id, each.name, each.lat, each.lng, each.city, each.region, each.country, each.website],
    ...[each.facilities, each.jumuah, Number(each.timetable), null, each.tradition, each.place, each.zone],
  ]);
  return parseMasjidPack({ version: 1, masjids: rows }) as MasjidPack;
};

export const recordOf = (fields: object = {}): MasjidRecord =>
  parseMasjidRecord({ vendor: 'page', fetchedAt: '2026-03-03T09:00:00Z', ...fields }) as MasjidRecord;

export const after = (minutes: number) => ({ mode: 'after' as const, minutes });
export const at = (minutes: number) => ({ mode: 'at' as const, minutes });
