import type { Settings } from '@/core/document/document';
import { reckoningOf } from '@/core/masjid/reckoning';
import { todayAt } from '@/core/prayer/civil-date';
import type { PrayerContext } from '@/core/prayer/context';
import type { I18n } from '@/core/text/i18n';
import { lastTenNightAt, ramadanNightAt } from './nights';
import { ramadanDayOf } from './ramadan';

/** The day or the night of Ramadan, for a chip; null in other months, and once the sun has set on its last day. */
export function ramadanChipView(context: PrayerContext, settings: Settings, { t }: I18n): string | null {
  const reckoning = reckoningOf(settings);
  const night = ramadanNightAt(context, reckoning, settings.location.zone ?? '');
  const lastTen = lastTenNightAt(context, settings);
  if (lastTen) return t(lastTen.odd ? 'night.chip.odd' : 'night.chip.even', { night: lastTen.night });
  if (night) return t('night.chip', { night });
  if (context.at >= context.today.maghrib) return null;
  const day = ramadanDayOf(todayAt(context.at, settings), reckoning);
  return day ? t('ramadan.day', { day }) : null;
}
