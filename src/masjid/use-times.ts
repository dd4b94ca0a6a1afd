import { useEffect, useState } from 'react';
import type { MasjidState } from '@/core/document/masjid';
import type { FridaySettings } from '@/core/document/masjid-times';
import type { DirectoryMasjid } from '@/core/masjid/directory';
import { timesOf } from '@/core/masjid/follow';
import { settings } from '@/src/state/settings';
import { readListed } from './lookup';

type Times = { of: string; times: { masjid: MasjidState; friday: FridaySettings } | null };

/** The times of a masjid that the user doesn't follow, read when its page opens. Pass null for none. */
export function useMasjidTimes(entry: DirectoryMasjid | null) {
  const [read, setRead] = useState<Times | null>(null);
  const wanted = entry?.website && entry.timetable ? entry : null;
  useEffect(() => {
    if (!wanted) return;
    let here = true;
    void readListed(wanted, settings.read()).then((result) => {
      if (!here) return;
      setRead({
        of: wanted.id,
        times: 'read' in result ? timesOf(wanted, result.read, settings.read()) : null,
      });
    });
    return () => {
      here = false;
    };
  }, [wanted]);
  const known = wanted && read?.of === wanted.id ? read : null;
  return { reading: wanted !== null && !known, times: known?.times ?? null };
}
