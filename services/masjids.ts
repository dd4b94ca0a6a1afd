import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { type DirectoryMasjid, parseMasjidPack, pointOf, readMasjid } from '@/core/masjid/directory';
import { normalizeMasjidUrl, siteKey } from '@/core/masjid/web-address';
import { errorResponse, type Service } from './service';
import { timetable } from './timetables';

/**
 * Stands in for the service that reads masjids' websites. It never opens one: the masjids of the directory and their
 * timetables are invented. A website that can't be read is a normal answer, not an error.
 */
export function masjidLookup(packs: string, now: () => number): Service {
  let sites: Promise<ReadonlyMap<string, DirectoryMasjid>> | undefined;
  return async (_, { pathname, searchParams }) => {
    if (pathname !== '/v1/masjid') return null;
    const site = normalizeMasjidUrl(searchParams.get('url') ?? '');
    const day = searchParams.get('day') ?? '';
    if (!site || !/^\d{4}-\d{2}-\d{2}$/.test(day)) return errorResponse(400, 'bad-url');
    sites ??= websites(packs);
    const masjid = (await sites).get(siteKey(site));
    if (!masjid) return Response.json({ error: 'unreachable', message: 'No such site' });
    if (!masjid.timetable) return Response.json({ error: 'unsupported' });
    const point = pointOf(masjid);
    return Response.json(
      (point && timetable(masjid, point, day, new Date(now()))) ?? { error: 'nothing-found' },
    );
  };
}

async function websites(packs: string) {
  const text = await readFile(join(packs, 'masjids/v1/index.json'), 'utf8').catch(() => 'null');
  const masjids = parseMasjidPack(JSON.parse(text))?.rows.map(readMasjid) ?? [];
  return new Map(masjids.flatMap((masjid) => (masjid.website ? [[siteKey(masjid.website), masjid]] : [])));
}
