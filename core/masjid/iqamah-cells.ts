import type { Settings } from '@/core/document/document';
import { iqamahKnown, type MasjidState } from '@/core/document/masjid';
import type { FridaySettings } from '@/core/document/masjid-times';
import { tryCalculate } from '@/core/prayer/day';
import { FARD, type FardPrayer } from '@/core/prayer/terms';
import type { I18n } from '@/core/text/i18n';
import { formatTimeIn } from '@/core/text/zone-times';
import { congregationStart } from './congregation';
import { masjidDateAt } from './day';
import { asStored, masjidZone } from './in-force';
import { announcedIqamah } from './iqamah';

export type IqamahCell = {
  prayer: FardPrayer;
  label: string;
  /** "" if it isn't known. */
  iqamah: string;
  /** It lies outside of its prayer's time today, and so isn't in force. */
  outside: boolean;
};

/** The iqamahs of a masjid's own day, on its own clock. Null if none are known. */
export function iqamahCells(
  settings: Settings,
  { masjid, friday }: { masjid: MasjidState; friday: FridaySettings },
  now: Date,
  i18n: I18n,
): IqamahCell[] | null {
  if (!settings.setupComplete || !iqamahKnown(masjid)) return null;
  const own = asStored({ ...settings, masjid, friday, masjidToday: null });
  const date = masjidDateAt(now, own);
  return tryCalculate(() => {
    const cells = FARD.map((prayer): IqamahCell => {
      const stand = congregationStart(prayer, date, own);
      const at = stand ?? announcedIqamah(prayer, date, own);
      return {
        prayer,
        label: i18n.prayer(prayer),
        iqamah: at ? formatTimeIn(i18n, at, masjidZone(own)) : '',
        outside: !stand && at !== null,
      };
    });
    return cells.some(({ iqamah }) => iqamah) ? cells : null;
  });
}
