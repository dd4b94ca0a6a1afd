import { shouldAskForExactAlarms } from '@/core/adhan/exact-alarms';
import type { Settings } from '@/core/document/document';
import type { I18n } from '@/core/text/i18n';
import { showDialog } from '@/src/platform/dialog';
import { exactAlarmsAllowed, openExactAlarmSettings } from '@/src/platform/exact-alarms';
import { stored } from '@/src/state/stored';

const askedBefore = stored('velmo.exactAlarms.asked');

/** Remembers for this run that the user was asked, also if that can't be stored. */
let asked = false;

/** Explains why the adhan may come late and offers the phone's page for it; once in the life of an installation. */
export async function askForExactAlarmsOnce(settings: Settings, notificationsOn: boolean, { t }: I18n) {
  const exactAllowed = await exactAlarmsAllowed();
  const state = { exactAllowed, asked: asked || askedBefore.read() === 1, notificationsOn };
  if (!shouldAskForExactAlarms(settings, state)) return;
  rememberAsked();
  const answer = await showDialog({
    title: t('exactAlarms.ask.title'),
    message: t('exactAlarms.ask.body'),
    buttons: [
      { answer: 'later', label: t('exactAlarms.ask.later'), role: 'cancel' },
      { answer: 'allow', label: t('exactAlarms.ask.allow') },
    ],
  });
  if (answer === 'allow') await openExactAlarmSettings();
}

/** Opens the phone's page at once, for a user who has just switched the adhan on. False when it isn't needed. */
export async function askForExactAlarmsNow(): Promise<boolean> {
  if (await exactAlarmsAllowed()) return false;
  rememberAsked();
  await openExactAlarmSettings();
  return true;
}

function rememberAsked() {
  asked = true;
  askedBefore.update(() => 1); // where that fails, the next start may ask once more
}
