import type { Settings } from '@/core/document/document';
import { ifCalculable } from '@/core/prayer/day';
import type { FardPrayer } from '@/core/prayer/terms';
import { withEffectiveMasjid } from './in-force';
import { iqamahOf } from './iqamah';
import { masjidTimeOn } from './jumuah';

/** When the congregation stands. On a Friday that is the first session's prayer. */
export type IqamahStand = { at: Date; jumuah: boolean };

/** The congregation of the prayer that begins at `start`; none where its day can't be calculated. */
export function homeIqamahAt(prayer: FardPrayer, start: Date, settings: Settings): IqamahStand | null {
  const event = ifCalculable(() => iqamahOf(prayer, start, settings));
  if (!event?.jumuah) return event && { at: event.at, jumuah: false };

  const inForce = withEffectiveMasjid(settings, start);
  const minute = inForce.friday.sessions[0]?.prayer ?? null;
  const date = event.key.slice(0, 'yyyy-mm-dd'.length);
  return { at: minute === null ? event.at : masjidTimeOn(date, minute, inForce), jumuah: true };
}
