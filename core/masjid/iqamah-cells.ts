import type { Settings } from '@/core/document/document';
import type { MasjidState } from '@/core/document/masjid';
import type { FridaySettings } from '@/core/document/masjid-times';
import { prayersAt } from '@/core/document/updaters';
import { placeDateAt } from '@/core/prayer/civil-date';
import { ifCalculable } from '@/core/prayer/day';
import { FARD, type FardPrayer } from '@/core/prayer/terms';
import type { I18n } from '@/core/text/i18n';
import { asStored, iqamahKnown } from './in-force';
import { iqamahOutside } from './iqamah';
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
  return ifCalculable(() => {
    const { today } = prayersAt(now, settings);
    const outside = iqamahOutside(own, placeDateAt(now, settings.location.zone ?? ''));
    const cells = FARD.map((prayer): IqamahCell => {
      const stand = homeIqamahAt(prayer, today[prayer], own);
      const useless = stand ? undefined : outside.find((each) => each.prayer === prayer);
      const at = stand?.at ?? useless?.at;
      return {
        prayer,
        label: i18n.prayer(prayer),
        iqamah: at ? i18n.time(at) : '',
        outside: useless !== undefined,
      };
    });
    return cells.some(({ iqamah }) => iqamah) ? cells : null;
  });
}
