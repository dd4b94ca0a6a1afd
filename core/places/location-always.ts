import type { I18n } from '@/core/text/i18n';

/** Whether the phone still lets the app follow it while closed. */
export type LocationAlways = { held: boolean; precise: boolean; os: 'ios' | 'android'; unavailable: boolean };

/** What following while closed does, or what keeps it from working although it is on. `now` is null until known. */
export function followClosedHelp({ t }: I18n, now: LocationAlways | null, on: boolean): string {
  if (!on || !now) return t('settings.location.followClosed.help');
  if (!now.held) return t(`settings.location.followClosed.revoked.${now.os}`);
  if (!now.precise) return t(`settings.location.followClosed.imprecise.${now.os}`);
  return t(
    now.unavailable ? 'settings.location.followClosed.unavailable' : 'settings.location.followClosed.help',
  );
}
