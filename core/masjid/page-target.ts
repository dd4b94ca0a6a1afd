import type { Settings } from '@/core/document/document';
import type { I18n } from '@/core/text/i18n';
import { type DirectoryMasjid, type MasjidPack, masjidById, pointOf } from './directory';
import { masjidTodayActive } from './in-force';
import { isDirectoryMasjid } from './saved';
import { type MasjidTimes, type OwnMasjid, yourMasjids } from './your-masjids';

/** What the page of a masjid shows; `own` is null for one that only the directory knows. */
export type PageTarget = Omit<OwnMasjid, 'kind' | 'id' | 'masjid' | 'friday'> & {
  kind: OwnMasjid['kind'] | 'directory';
  entry: DirectoryMasjid | null;
  own: MasjidTimes | null;
};

export function pageTarget(
  settings: Settings,
  pack: MasjidPack | null,
  { key, id }: { key?: string; id?: string },
  now: Date,
  { t }: I18n,
): PageTarget | null {
  const all = yourMasjids(settings, now);
  const asked = id ?? (key?.startsWith('id:') ? key.slice('id:'.length) : null);
  const found = pack && asked ? masjidById(pack, asked) : null;
  const own =
    all.find((each) => each.key === key || (each.id !== null && each.id === id)) ??
    all.find((each) => found && isDirectoryMasjid(each.masjid, each.friday, found)) ??
    all.find((each) => key !== undefined && formerKeys(each).includes(key));
  const entry = own?.id && own.id !== asked ? pack && masjidById(pack, own.id) : found;
  if (own) {
    return {
      kind: own.kind,
      key: own.key,
      isToday: own.isToday,
      entry,
      name: own.name || entry?.name || t('masjid.yours'),
      own: { masjid: own.masjid, friday: own.friday },
      point: own.point ?? (entry && pointOf(entry)),
      website: own.website ?? entry?.website ?? null,
    };
  }
  if (!entry) return null;
  const { name, website } = entry;
  const isToday = masjidTodayActive(settings, now)?.id === entry.id;
  return {
    kind: 'directory',
    key: `id:${entry.id}`,
    name,
    entry,
    own: null,
    point: pointOf(entry),
    website,
    isToday,
  };
}

/** The keys that a masjid had before its site was read: its page may have been opened by one of them. */
const formerKeys = ({ masjid, name }: OwnMasjid) => [
  ...(masjid.added ? [`added:${masjid.added.at}`] : []),
  `name:${name}`,
];
