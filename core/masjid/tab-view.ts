import type { Settings } from '@/core/document/document';
import { noMasjid } from '@/core/document/masjid';
import { isShiaMethod } from '@/core/prayer/day';
import { distanceKm, type GeoPoint } from '@/core/prayer/geo';
import type { I18n } from '@/core/text/i18n';
import { type DirectoryHit, type DirectoryMasjid, type MasjidPack, masjidById } from './directory';
import { distanceText, usesMiles } from './distance';
import { addedMasjidStatus, asStored, hasMasjid, masjidOutOfReach, masjidTodayActive } from './in-force';
import { type MasjidFilter, masjidFiltersOffered, NEAR_LIST_KM, nearMasjidList } from './near-list';
import { type OwnMasjid, yourMasjids } from './own';
import { directoryLead, jumuahLeads, ownLead } from './row-lead';
import { isDirectoryMasjid } from './saved';
import { type MasjidSourceView, masjidSourceView } from './source-line';
import { joinWithDots } from './times-text';

/** Where distances are measured from: the phone itself, or the user's place. */
export type MeasureOrigin = { point: GeoPoint | null; from: 'phone' | 'home' | null; label: string };

export const originOf = (fix: GeoPoint | null, { setupComplete, location }: Settings): MeasureOrigin => {
  if (fix) return { point: fix, from: 'phone', label: '' };
  if (!setupComplete) return { point: null, from: null, label: '' };
  return { point: { lat: location.lat, lng: location.lng }, from: 'home', label: location.label };
};

/** The texts of distances from there, "" where one isn't known. */
export function distancesFrom(
  { point }: Pick<MeasureOrigin, 'point'>,
  { location }: Settings,
  pack: MasjidPack | null,
  i18n: I18n,
) {
  const miles = usesMiles(pack, location);
  const text = (km: number) => distanceText(i18n, km, miles);
  return { text, to: (place: GeoPoint | null) => (point && place ? text(distanceKm(point, place)) : '') };
}

type OwnRow = {
  key: string;
  name: string;
  line: string;
  distance: string;
  /** Makes it the masjid of today, or ends that; null where it can't be. */
  today: { on: boolean; label: string } | null;
};

type YoursView = {
  title: string;
  /** The masjid that the user follows every day. */
  own: {
    key: string;
    name: string;
    badge: string;
    place: string;
    lead: string;
    source: MasjidSourceView | null;
    away: string;
    label: string;
    /** The user added it and shares it, and the service doesn't have it yet. */
    unsent: boolean;
  } | null;
  others: OwnRow[];
};

export function yoursView(
  now: Date,
  settings: Settings,
  i18n: I18n,
  pack: MasjidPack | null,
  origin: MeasureOrigin,
): YoursView {
  const { t } = i18n;
  const distances = distancesFrom(origin, settings, pack, i18n);
  const all = yourMasjids(settings, now);
  const leadOf = (masjid: OwnMasjid) => ownLead(settings, masjid, now, i18n);
  const own = all.find(({ kind }) => kind === 'default');
  return {
    title: t(all.length > 1 ? 'mtab.yours.many' : 'mtab.yours.one'),
    own: own ? ownCard(own, leadOf(own)) : null,
    others: all
      .filter((masjid) => masjid !== own)
      .map((masjid) => ({
        key: masjid.key,
        name: masjid.name || t('masjid.yours'),
        line: leadOf(masjid),
        distance: distances.to(masjid.point),
        today: own && (masjid.isToday || masjid.point) ? todayPill(masjid) : null,
      })),
  };

  function ownCard(masjid: OwnMasjid, lead: string): YoursView['own'] {
    const status = addedMasjidStatus(settings);
    const entry = pack && masjid.id ? masjidById(pack, masjid.id) : null;
    const km = masjidTodayActive(settings, now) ? null : masjidOutOfReach(settings);
    const away = km === null ? '' : t('mtab.away', { distance: distances.text(km) });
    const name = masjid.name || t('masjid.yours');
    const distance = distances.to(masjid.point);
    const where = entry ? cityLine(entry) : settings.masjid.added?.address;
    return {
      key: masjid.key,
      name,
      lead,
      away,
      badge: t(masjid.isToday ? 'mtab.badge.defaultToday' : 'mtab.badge.default'),
      place: joinWithDots([where, distance, status && t(`masjid.added.${status}`)]),
      source: masjidSourceView(asStored(settings), now, i18n),
      label: [name, lead, distance, away].filter(Boolean).join('. '),
      unsent: status === 'unsent',
    };
  }

  function todayPill({ isToday }: OwnMasjid): OwnRow['today'] {
    return { on: isToday, label: t(isToday ? 'mtab.forToday.on' : 'mtab.forToday') };
  }
}

/** What is said once a masjid is followed for today. Not everyone has one to come back to. */
export const forTodayText = (settings: Settings, name: string, { t }: I18n): string =>
  hasMasjid(settings)
    ? t('mtab.forToday.done', { name, def: settings.friday.masjid || t('masjid.yours') })
    : t('mtab.forToday.alone', { name });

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
        // They stand above already, but whoever searches for one is to find it.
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
    title: searching ? t('masjid.found', { count: i18n.number(hits.length) }) : t('mtab.near'),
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
      isNamed(tradition) && t(`mtab.tradition.${tradition}`),
      lat === null && t('mtab.row.noPoint'),
    ]);
    return { id, name, line, distance: Number.isFinite(km) ? text(km) : '' };
  }
}

function creditOf({ masjids, licences }: MasjidPack, { t, number }: I18n): string {
  const count = number(masjids.length);
  return licences.length > 0
    ? t('masjid.pack.creditOf', { count, sources: licences.join('. ') })
    : t('masjid.pack.credit', { count });
}

/** The smaller communities, which a visitor would want to know of. */
const isNamed = (tradition: DirectoryMasjid['tradition']) =>
  tradition === 'ahmadiyya' || tradition === 'ismaili' || tradition === 'bohra';

export const cityLine = ({ city, region }: DirectoryMasjid) => [city, region].filter(Boolean).join(', ');
