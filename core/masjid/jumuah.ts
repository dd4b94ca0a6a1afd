import type { Settings } from '@/core/document/document';
import { todayAt } from '@/core/prayer/civil-date';
import type { PrayerContext } from '@/core/prayer/context';
import type { I18n } from '@/core/text/i18n';
import { masjidTimeOn } from './day';
import { masjidZone, withEffectiveMasjid } from './in-force';

/** `prayer` is the khutbah's time if the masjid gives no other. `prayerSet` says which of the two it is. */
export type JumuahSessionTimes = {
  khutbah: Date | null;
  prayer: Date;
  prayerSet: boolean;
  label: string;
  /** The time zone of the masjid's clock. */
  zone: string;
};

/** The Friday sessions of the masjid in force, on the context's day. Without any, jumuah is at dhuhr. */
export function jumuahSessions(
  { at, today }: Pick<PrayerContext, 'at' | 'today'>,
  settings: Settings,
): JumuahSessionTimes[] {
  const inForce = withEffectiveMasjid(settings, at);
  const { sessions } = inForce.friday;
  if (sessions.length === 0)
    return [{ khutbah: null, prayer: today.dhuhr, prayerSet: false, label: '', zone: '' }];

  const date = todayAt(at, inForce);
  const timeOf = (minute: number | null) => (minute === null ? null : masjidTimeOn(date, minute, inForce));
  return sessions.map((session) => {
    const khutbah = timeOf(session.khutbah);
    const prayer = timeOf(session.prayer);
    return {
      khutbah,
      prayer: prayer ?? khutbah ?? today.dhuhr,
      prayerSet: prayer !== null,
      label: session.label,
      zone: masjidZone(inForce),
    };
  });
}

const NAMES = ['jumuah.session.1', 'jumuah.session.2', 'jumuah.session.3'] as const;

/** A session's own name, or its number where there are several. */
export function jumuahSessionName(
  sessions: readonly Pick<JumuahSessionTimes, 'label'>[],
  index: number,
  i18n: I18n,
): string {
  const { label } = sessions[index];
  return label || (sessions.length > 1 ? i18n.t(NAMES[Math.min(index, NAMES.length - 1)]) : '');
}
