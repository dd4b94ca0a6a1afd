import { useEffect, useSyncExternalStore } from 'react';
import { regionList } from '@/core/stage/falak/region-list';
import { falakRegionFor } from '@/core/stage/falak/regions';
import { DIVE_FOLDER } from '@/core/stage/falak/render';
import { fetchText } from '@/src/platform/fetch-text';
import { settings } from '@/src/state/settings';
import { stored } from '@/src/state/stored';

const LIST_MAX_BYTES = 256_000;

const list = regionList({
  kept: stored('velmo.falak.regions'),
  load: async (url) => {
    const text = await fetchText(url, LIST_MAX_BYTES);
    if (text === null) throw new Error('no answer');
    return JSON.parse(text);
  },
  now: Date.now,
});

/** The region around the user's place that has this set of pictures. Keeps the list of regions fresh while `isLive`. */
export function useRegion(set: string, isLive: boolean) {
  const { lat, lng } = settings.use(({ location }) => location);
  const regions = useSyncExternalStore(list.subscribe, list.read);
  useEffect(() => {
    if (isLive) void list.refresh();
  }, [isLive]);
  return falakRegionFor(regions, set, lat, lng);
}

export const diveFolder = (region: ReturnType<typeof useRegion>, set: string) =>
  region?.sets[set].dive ?? DIVE_FOLDER;
