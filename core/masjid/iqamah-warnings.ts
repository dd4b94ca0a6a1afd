import type { Settings } from '@/core/document/document';
import type { IqamahRule } from '@/core/document/masjid-times';
import { addDays, type CivilDate, toLocalDate } from '@/core/prayer/civil-date';
import { tryCalculate } from '@/core/prayer/day';
import type { FardPrayer } from '@/core/prayer/terms';
import { MONTH_DAY } from '@/core/text/date-forms';
import type { I18n } from '@/core/text/i18n';
import { formatTimeWithCity } from '@/core/text/zone-times';
import { masjidDateAt } from './day';
import { type IqamahOutside, iqamahOutside } from './iqamah';

/** Says that an iqamah lies outside of its prayer's time. */
export function iqamahOutsideLine(i18n: I18n, { prayer, at, zone, side, edge }: IqamahOutside): string {
  const values = { time: formatTimeWithCity(i18n, at, zone), prayer: i18n.prayer(prayer) };
  if (side === 'before') return i18n.t('iqamah.outside.before', values);
  if (edge === 'sunrise') return i18n.t('iqamah.outside.afterSunrise', values);
  if (edge === 'end') return i18n.t('iqamah.outside.afterEnd', values);
  return i18n.t('iqamah.outside.after', { ...values, next: i18n.prayer(edge) });
}

/** Warns of a fixed iqamah that can't be prayed at today; "" if there is nothing to say. */
export function iqamahWarner(settings: Settings, now: Date, i18n: I18n) {
  const today = masjidDateAt(now, settings);
  return (prayer: FardPrayer, rule: IqamahRule): string => {
    const outside = rule.mode === 'at' && outsideOn(settings, today, prayer, rule.minutes);
    return outside ? iqamahOutsideLine(i18n, outside) : '';
  };
}

/** Whether an iqamah at that minute can be prayed today, as far as the prayer's time is known. */
export const iqamahFits = (settings: Settings, now: Date, prayer: FardPrayer, minutes: number) =>
  outsideOn(settings, masjidDateAt(now, settings), prayer, minutes) === null;

/** Not a week, or it would only ever look at Fridays. */
const STRIDE_DAYS = 5;

/** Says from when in the coming year a fixed iqamah will lie outside of its prayer's time, or "". */
export function iqamahEndsLine(
  settings: Settings,
  now: Date,
  i18n: I18n,
  prayer: FardPrayer,
  minutes: number,
): string {
  const today = masjidDateAt(now, settings);
  const isOutside = (ahead: number) => outsideOn(settings, addDays(today, ahead), prayer, minutes) !== null;
  let ahead = 0;
  while (ahead < 365 && !isOutside(ahead)) ahead += STRIDE_DAYS;
  if (ahead === 0 || ahead >= 365) return '';
  while (isOutside(ahead - 1)) ahead -= 1;
  const date = i18n.dateWith(toLocalDate(addDays(today, ahead)), MONTH_DAY);
  return i18n.t('iqamah.outside.from', { date, prayer: i18n.prayer(prayer) });
}

function outsideOn(settings: Settings, date: CivilDate, prayer: FardPrayer, minutes: number) {
  const typed = { [prayer]: { mode: 'at' as const, minutes } };
  // A day without prayer times has no windows either.
  const outside = tryCalculate(() => iqamahOutside(settings, date, typed));
  return outside?.find((each) => each.prayer === prayer) ?? null;
}
