import type { Settings } from '@/core/document/document';
import { FARD } from '@/core/prayer/terms';
import type { I18n } from '@/core/text/i18n';
import { notifyOffWarning } from './sound-view';

// Android lets an app ring at the exact minute only with a permission of its own.

type AskState = { exactAllowed: boolean; asked: boolean; notificationsOn: boolean };

export function shouldAskForExactAlarms(
  { setupComplete, adhan }: Settings,
  { exactAllowed, asked, notificationsOn }: AskState,
): boolean {
  const wantsAdhan = setupComplete && FARD.some((prayer) => adhan.enabled[prayer]);
  return wantsAdhan && notificationsOn && !exactAllowed && !asked;
}

export type AdhanStatusCard = {
  kind: 'exact' | 'notifications';
  title: string;
  detail: string;
  /** What the button does: open the page for exact alarms, ask for the permission, or open the settings. */
  action: 'exact' | 'ask' | 'settings';
  label: string;
  a11y: string;
};

type AdhanStatus = {
  setupComplete: boolean;
  /** Null until the phone has answered, which counts as on. */
  notificationsOn: boolean | null;
  exactOn: boolean;
  canAskAgain: boolean;
};

/** Warns in the settings when the adhan can't ring, or may ring late. */
export function adhanStatusCard(status: AdhanStatus, i18n: I18n): AdhanStatusCard | null {
  const { setupComplete, notificationsOn, exactOn, canAskAgain } = status;
  const { t } = i18n;
  if (!setupComplete) return null;
  const late = exactOn ? '' : t('settingsR3.status.exact');
  if (notificationsOn !== false) {
    if (exactOn) return null;
    const title = t('settingsR3.status.late');
    const label = t('sound.notifyOff.allow');
    return { kind: 'exact', title, detail: late, action: 'exact', label, a11y: `${title}. ${late}` };
  }
  const { text, action, label } = notifyOffWarning(canAskAgain, i18n);
  const title = t('settingsR3.status.title');
  const detail = late ? `${text} ${late}` : text;
  return { kind: 'notifications', title, detail, action, label, a11y: `${title}. ${detail}` };
}
