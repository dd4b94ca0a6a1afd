import type { Settings } from '@/core/document/document';
import { noMasjid } from '@/core/document/masjid';
import { isShiaMethod } from '@/core/prayer/day';
import type { I18n } from '@/core/text/i18n';
import { cityLine, type DirectoryHit, type DirectoryMasjid, type MasjidPack } from './directory';
import { distancesFrom, type MeasureOrigin } from './distance';
import { type MasjidFilter, masjidFiltersOffered, NEAR_LIST_KM, nearMasjidList } from './near-list';
import { directoryLead, jumuahLeads, ownLead } from './row-lead';
import { isDirectoryMasjid } from './saved';
import { joinWithDots } from './times-text';
import { yourMasjids } from './your-masjids';

// Texts of the directory on the masjid tab.

type NearRow = { id: string; name: string; line: string; distance: string };

type NearView = {
  title: string;
  filters: { value: MasjidFilter; label: string }[];
  /** What comes first in the rows, and from where they are measured. */
  note: string;
  rows: NearRow[];
  /** Why there are none. */
  empty: string;
  credit: string;
};

export function nearView(
  now: Date,
  settings: Settings,
  i18n: I18n,
  pack: MasjidPack | null,
  origin: MeasureOrigin,
  { query, on }: { query: string; on: readonly MasjidFilter[] },
): NearView {
  const { t } = i18n;
  const searching = query.trim() !== '';
  const offered = pack ? masjidFiltersOffered(pack) : [];
  const own = yourMasjids(settings, now);
  const followed = (entry: DirectoryMasjid) =>
    own.find(({ id, masjid, friday }) => id === entry.id || isDirectoryMasjid(masjid, friday, entry));
  const hits = pack
    ? nearMasjidList(pack, {
        query,
        origin: origin.point,
        on: on.filter((filter) => offered.includes(filter)),
        // Followed masjids are listed above already, but a search finds them too.
        skip: (entry) => !searching && followed(entry) !== undefined,
        shiaMethod: isShiaMethod(settings.method),
      })
    : [];
  const { text } = distancesFrom(origin, settings, pack, i18n);
  const place = origin.label || t('settings.location.custom');
  const first = jumuahLeads({ ...settings, masjid: noMasjid() }, now)
    ? 'mtab.near.jumuahFirst'
    : 'mtab.near.iqamahFirst';
  const from = { phone: 'mtab.near.fromPhone', home: 'mtab.near.fromHome' } as const;
  const emptyText = () => {
    if (!pack || hits.length > 0 || !(searching || origin.point)) return '';
    if (on.length > 0) return t('mtab.near.noMatch');
    return searching ? t('masjid.search.none') : t('masjid.near.none', { km: i18n.number(NEAR_LIST_KM) });
  };
  return {
    title: searching && pack ? t('masjid.found', { count: i18n.number(hits.length) }) : t('mtab.near'),
    filters: offered.map((value) => ({ value, label: t(`mtab.filter.${value}`) })),
    note: `${t(first)} ${t(origin.from ? from[origin.from] : 'mtab.near.fromNothing', { place })}`,
    rows: hits.map(rowOf),
    empty: emptyText(),
    credit: pack ? creditOf(pack, i18n) : '',
  };

  function rowOf({ masjid, km }: DirectoryHit): NearRow {
    const { id, name, tradition, lat } = masjid;
    const mine = followed(masjid);
    const line = joinWithDots([
      mine ? ownLead(settings, mine, now, i18n) : directoryLead(settings, masjid, now, i18n),
      cityLine(masjid),
      masjid.place && t('mtab.place.musalla'),
      isSmallCommunity(tradition) && t(`mtab.tradition.${tradition}`),
      lat === null && t('mtab.row.noPoint'),
    ]);
    return { id, name, line, distance: Number.isFinite(km) ? text(km) : '' };
  }
}

function creditOf({ rows, licences }: MasjidPack, { t, number }: I18n): string {
  const count = number(rows.length);
  return licences.length > 0
    ? t('masjid.pack.creditOf', { count, sources: licences.join('. ') })
    : t('masjid.pack.credit', { count });
}

/** The smaller communities, which a visitor would want to know of. */
const isSmallCommunity = (tradition: DirectoryMasjid['tradition']) =>
  tradition === 'ahmadiyya' || tradition === 'ismaili' || tradition === 'bohra';
