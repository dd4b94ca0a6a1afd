import type { Settings } from '@/core/document/document';
import { MASJID_MARK_PARTS, type MasjidPart } from '@/core/document/masjid-terms';
import { type CivilDate, civilDateAt, toLocalDate } from '@/core/prayer/civil-date';
import { FARD } from '@/core/prayer/terms';
import { en, type TextKey } from '@/core/text/en';
import type { I18n } from '@/core/text/i18n';
import { withEffectiveMasjid } from './in-force';
import { masjidFailureKind, masjidSourceState } from './source-state';

// Says where a masjid's times come from.

/** Amber when the times may no longer hold. */
export type MasjidSourceView = { text: string; tone: 'plain' | 'amber' };

/** Tells where the times of the masjid in force come from. Null if it has none. */
export function masjidSourceView(settings: Settings, now: Date, i18n: I18n): MasjidSourceView | null {
  const { t } = i18n;
  const state = masjidSourceState(settings, now);
  const { kind, vendor, fetchedAt, yours, yoursSince, failure, stale, lastKnown, held } = state;
  if (kind === 'none') return null;
  const dayText = (date: CivilDate) => i18n.dateWith(toLocalDate(date), { month: 'short', day: 'numeric' });
  if (kind === 'typed' || !fetchedAt) {
    const date = yoursSince ?? settings.masjid.added?.at.slice(0, 'yyyy-mm-dd'.length);
    const text = date ? t('masjid.line.typedOn', { date: dayText(date) }) : t('masjid.line.typed');
    return { text, tone: 'plain' };
  }

  const when = dayText(civilDateAt(new Date(fetchedAt)));
  const nameOf = (part: MasjidPart) =>
    part === 'jumuah' || part === 'eid' || part === 'taraweeh'
      ? t(`masjid.line.part.${part}`)
      : i18n.prayer(part);
  const names = (parts: readonly MasjidPart[]) => parts.map(nameOf).join(', ');
  const { masjid } = withEffectiveMasjid(settings, now);
  const read = FARD.filter((prayer) => masjid.iqamah[prayer].mode !== 'off' && !yours.includes(prayer));
  const parts = MASJID_MARK_PARTS.filter((part) => yours.includes(part));
  const pieces = [
    t(kind === 'feed' ? 'masjid.line.feed' : 'masjid.line.page', { vendor: vendorName(vendor, i18n), when }),
    yoursSince && t('masjid.line.yours', { parts: names(parts), date: dayText(yoursSince) }),
    held && t('masjid.line.held'),
    !held && failure && stale && t(`masjid.line.failed.${failure.kind}`, { date: when }),
    lastKnown.length > 0 &&
      (lastKnown.length === read.length
        ? t('masjid.line.lastKnown.all')
        : t('masjid.line.lastKnown', { prayers: names(lastKnown) })),
  ];
  return {
    text: pieces.filter(Boolean).join(' · '),
    tone: stale || lastKnown.length > 0 ? 'amber' : 'plain',
  };
}

/** Why a reading that the user asked for came to nothing. */
export const readFailedText = (code: string, { t }: I18n) =>
  t(`masjid.read.failed.${masjidFailureKind(code)}`);

/** What publishes a timetable, in words where the app has some. */
export function vendorName(vendor: string, { t }: I18n): string {
  const key = `settings.masjid.vendor.${vendor}`;
  return key in en ? t(key as TextKey) : vendor;
}
