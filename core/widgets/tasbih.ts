import { companionLevel } from '@/core/companion/level';
import { type TasbihView, tasbihView } from '@/core/companion/prayer-cards';
import { inRamadan } from '@/core/companion/ramadan';
import { tasbihAt, withTasbihTap } from '@/core/companion/tasbih';
import type { Settings } from '@/core/document/document';
import type { DeviceRecords } from '@/core/document/records';
import { prayersAt } from '@/core/document/updaters';
import { MINUTE_MS } from '@/core/numbers';
import { tryCalculate } from '@/core/prayer/day';
import type { I18n } from '@/core/text/i18n';

/** Between the prayers there is nothing to count. */
export type TasbihRest = { rest: string; next: string };

export function tasbihWidget(
  now: Date,
  settings: Settings,
  device: DeviceRecords,
  i18n: I18n,
): TasbihView | TasbihRest {
  const { t } = i18n;
  if (!settings.setupComplete) return { rest: t('widget.openApp'), next: '' };
  const context = tryCalculate(() => prayersAt(now, settings));
  const view = context && tasbihView(context, settings, device, i18n);
  if (view) return view;
  if (!context || companionLevel(now, settings) !== 'full') return { rest: t('widget.tasbih.off'), next: '' };

  const { previous, next } = context;
  // On a day of Ramadan the rings wait until iftar is over.
  const delay = settings.adhan.delayMinutes.maghrib * MINUTE_MS;
  const startOf = ({ prayer, start }: typeof next) =>
    new Date(Number(start) + (prayer === 'maghrib' && inRamadan(start, settings) ? delay : 0));
  const coming = startOf(previous) > now ? previous : next;
  const values = { prayer: i18n.prayer(coming.prayer), time: i18n.time(startOf(coming)) };
  return { rest: t('widget.tasbih.rest'), next: t('widget.tasbih.next', values) };
}

/**
 * Counts a tap on the widget, on the first ring that isn't full. The count is the app's own, so both show the same. A
 * widget that was drawn for an earlier prayer counts nothing.
 */
export function withWidgetTap(
  device: DeviceRecords,
  window: unknown,
  now: Date,
  settings: Settings,
): DeviceRecords {
  const tasbih = settings.setupComplete
    ? tryCalculate(() => tasbihAt(prayersAt(now, settings), settings, device))
    : null;
  if (!tasbih || tasbih.window !== window) return device;
  const ring = tasbih.counts.findIndex((count, at) => count < tasbih.of[at]);
  return ring < 0 ? device : withTasbihTap(device, tasbih.window, ring);
}
