import type { Settings } from '@/core/document/document';
import { hasMasjid } from '@/core/document/masjid';
import type { I18n } from '@/core/text/i18n';
import { cityLine, type MasjidPack, masjidById } from './directory';
import { distancesFrom, type MeasureOrigin } from './distance';
import { addedMasjidStatus, asStored, masjidOutOfReach, masjidTodayActive } from './in-force';
import { ownLead } from './row-lead';
import { type MasjidSourceView, masjidSourceView } from './source-line';
import { joinWithDots } from './times-text';
import { type OwnMasjid, yourMasjids } from './your-masjids';

// Texts of the followed masjids on the masjid tab.

type OwnRow = {
  key: string;
  name: string;
  line: string;
  distance: string;
  /** Makes it the masjid of today, or ends that. Null if it can't be. */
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
