import type { Settings } from '@/core/document/document';
import type { IqamahRule } from '@/core/document/masjid-times';
import { type IqamahOutside, iqamahOutside } from '@/core/masjid/iqamah';
import { placeDateAt } from '@/core/prayer/civil-date';
import type { FardPrayer } from '@/core/prayer/terms';
import type { I18n } from '@/core/text/i18n';

/** Tells of an iqamah that lies outside of its prayer's time. */
export function iqamahOutsideLine(i18n: I18n, { prayer, at, side, edge }: IqamahOutside): string {
  const values = { time: i18n.time(at), prayer: i18n.prayer(prayer) };
  if (side === 'before') return i18n.t('iqamah.outside.before', values);
  if (edge === 'sunrise') return i18n.t('iqamah.outside.afterSunrise', values);
  if (edge === 'end') return i18n.t('iqamah.outside.afterEnd', values);
  return i18n.t('iqamah.outside.after', { ...values, next: i18n.prayer(edge) });
}

/** Warns of a fixed iqamah that can't be prayed at today; "" when there is nothing to say. */
export function iqamahWarner(settings: Settings, now: Date, i18n: I18n) {
  const today = placeDateAt(now, settings.location.zone ?? '');
  return (prayer: FardPrayer, rule: IqamahRule): string => {
    if (rule.mode !== 'at') return '';
    try {
      const outside = iqamahOutside(settings, today, { [prayer]: rule }).find(
        (each) => each.prayer === prayer,
      );
      return outside ? iqamahOutsideLine(i18n, outside) : '';
    } catch {
      return ''; // a day without prayer times has no windows either
    }
  };
}
