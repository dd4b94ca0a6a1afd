import type { Settings } from '@/core/document/document';
import type { MasjidState } from '@/core/document/masjid';
import type { FridaySettings } from '@/core/document/masjid-times';
import type { FardPrayer } from '@/core/prayer/terms';
import { SUPPORT_EMAIL } from '@/core/text/addresses';
import type { I18n } from '@/core/text/i18n';
import { cityIfOtherTime } from '@/core/text/zone-times';
import { masjidSiteName } from './apply';
import { directionsUrl } from './directions';
import type { MasjidPack } from './directory';
import { cityLine } from './directory';
import { distancesFrom, type MeasureOrigin } from './distance';
import {
  addedMasjidStatus,
  asStored,
  masjidMarked,
  masjidMaySend,
  masjidTodayActive,
  masjidZone,
} from './in-force';
import { type IqamahCell, iqamahCells } from './iqamah-cells';
import type { PageTarget } from './page-target';
import { type MasjidSourceView, masjidSourceView } from './source-line';
import { clockParts, joinWithDots, jumuahText, sessionsText } from './times-text';
import { masjidSite } from './your-masjids';

// Texts of a masjid's page.

export type PageTimesRow = {
  prayer: FardPrayer;
  label: string;
  clock: string;
  period: string;
  /** Shown instead of a time that isn't known. */
  missing: string;
  /** A time that isn't used today, as it lies outside of its prayer's. */
  unused: boolean;
  /** The user typed it. */
  typed: boolean;
  spoken: string;
};

export type MasjidPageView = {
  place: string;
  /** Names the time zone of the page's times, if it isn't the phone's. */
  clock: string;
  siteName: string;
  links: { directions: string | null; call: string | null; website: string | null };
  rows: PageTimesRow[] | null;
  source: MasjidSourceView | null;
  /** The masjid has a site that wasn't read yet. */
  canRead: boolean;
  jumuah: string;
  /** When the directory read what the masjid offers, or "". */
  listedOn: string;
  /** The settings as if this were the user's masjid, for the other parts of the page. */
  doc: Settings | null;
};

type MasjidTimes = { masjid: MasjidState; friday: FridaySettings };

/** The page of a masjid; `own` are its times, as far as the phone has them. */
export function masjidPageView(
  now: Date,
  settings: Settings,
  i18n: I18n,
  target: PageTarget,
  own: MasjidTimes | null,
  pack: MasjidPack | null,
  origin: MeasureOrigin,
): MasjidPageView {
  const { t } = i18n;
  const { entry, point, website } = target;
  const mine = target.kind === 'default';
  const added = mine ? settings.masjid.added : undefined;
  const status = mine ? addedMasjidStatus(settings) : null;
  const distance = point ? distancesFrom(origin, settings, pack, i18n).to(point) : t('mtab.row.noPoint');
  const doc = own && asOwnMasjid(settings, own);
  const cells = own && iqamahCells(settings, own, now, i18n);
  const listed = !target.own && !own?.friday.sessions.length ? entry?.jumuah : undefined;
  return {
    place: joinWithDots([
      entry ? cityLine(entry) : added?.address,
      distance,
      status && t(`masjid.added.${status}`),
    ]),
    clock: cityIfOtherTime(i18n, masjidZone(settings, own?.masjid ?? { zone: entry?.zone }), now, 'now'),
    siteName: own ? masjidSiteName(own.masjid, target.name) : '',
    links: {
      directions: point && directionsUrl(point, 'android'),
      call: added?.phone ? `tel:${added.phone.replace(/[^\d+]/g, '')}` : null,
      website,
    },
    rows: cells?.map((cell) => timesRow(cell, target, settings, i18n)) ?? null,
    source: doc && masjidSourceView(doc, now, i18n),
    canRead: canRead(target, settings, now),
    jumuah: listed ? jumuahText(i18n, listed) : sessionsText(i18n, own?.friday.sessions ?? []),
    listedOn: pack?.generatedAt
      ? i18n.dateWith(new Date(pack.generatedAt), { month: 'short', year: 'numeric' })
      : '',
    doc,
  };
}

/** Only the marks of the user's own masjid are theirs to see; the others keep what they had when they were saved. */
const asOwnMasjid = (settings: Settings, { masjid, friday }: MasjidTimes): Settings => ({
  ...asStored(settings),
  friday,
  masjid: { ...masjid, chimeMinutes: settings.masjid.chimeMinutes },
});

function timesRow(
  { prayer, label, iqamah, outside }: IqamahCell,
  { kind, isToday, own }: PageTarget,
  settings: Settings,
  { t }: I18n,
): PageTimesRow {
  const mine = kind === 'default';
  const unused = own !== null && isToday && outside;
  const typed = mine && masjidMarked(settings, prayer);
  const missing = `– ${joinWithDots([t('mtab.page.notRead'), mine && t('mtab.page.addIt')])}`;
  const notes = [unused && t('mtab.page.notUsedToday'), typed && t('mtab.page.yours')];
  return {
    prayer,
    label,
    ...clockParts(iqamah),
    missing,
    unused,
    typed,
    spoken: [`${label} ${iqamah || t('mtab.page.notRead')}`, ...notes].filter(Boolean).join(', '),
  };
}

function canRead({ kind, entry }: PageTarget, settings: Settings, now: Date): boolean {
  if (kind === 'default') {
    return !settings.masjid.source && masjidMaySend(settings) && masjidSite(settings.masjid) !== null;
  }
  return kind === 'today' && !masjidTodayActive(settings, now)?.masjid && Boolean(entry?.website);
}

/** A mail to the people behind the directory, with what it is about filled in. */
export const reportMail = (subject: string, body: string) =>
  `mailto:${SUPPORT_EMAIL}?subject=${encodeURIComponent(subject)}&body=${encodeURIComponent(body)}`;
