import type { Settings } from '@/core/document/document';
import type { MasjidState } from '@/core/document/masjid';
import type { FridaySettings } from '@/core/document/masjid-times';
import { prayersAt } from '@/core/document/updaters';
import { type CivilDate, placeDateAt, zoneInstant } from '@/core/prayer/civil-date';
import { ifCalculable } from '@/core/prayer/day';
import { FARD, type FardPrayer } from '@/core/prayer/terms';
import type { I18n } from '@/core/text/i18n';
import { asStored, iqamahKnown, iqamahRuleOn, listedAdhanOn, masjidZone } from './in-force';
import { homeIqamahAt } from './stand';

export type IqamahCell = {
  prayer: FardPrayer;
  label: string;
  /** "" when it isn't known. */
  iqamah: string;
  /** It lies outside of its prayer's time today, and so isn't in force. */
  outside: boolean;
};

/** Today's iqamahs of any masjid, as if it were the user's; null when none can be told. */
export function iqamahCells(
  settings: Settings,
  { masjid, friday }: { masjid: MasjidState; friday: FridaySettings },
  now: Date,
  i18n: I18n,
): IqamahCell[] | null {
  if (!settings.setupComplete || !iqamahKnown(masjid)) return null;
  const own = asStored({ ...settings, masjid, friday, masjidToday: null });
  const date = placeDateAt(now, settings.location.zone ?? '');
  return ifCalculable(() => {
    const { today } = prayersAt(now, settings);
    const cells = FARD.map((prayer): IqamahCell => {
      const stand = homeIqamahAt(prayer, today[prayer], own)?.at;
      const at = stand ?? announcedAt(own, prayer, date);
      return {
        prayer,
        label: i18n.prayer(prayer),
        iqamah: at ? i18n.time(at) : '',
        outside: !stand && at !== null,
      };
    });
    return cells.some(({ iqamah }) => iqamah) ? cells : null;
  });
}

/** When the masjid itself says that it stands, whether or not the user's prayer has begun by then. */
function announcedAt(settings: Settings, prayer: FardPrayer, date: CivilDate): Date | null {
  const { mode, minutes } = iqamahRuleOn(settings, prayer, date);
  const from = { off: null, at: 0, after: listedAdhanOn(settings.masjid, prayer, date) }[mode];
  return from === null ? null : zoneInstant(date, from + minutes, masjidZone(settings));
}
