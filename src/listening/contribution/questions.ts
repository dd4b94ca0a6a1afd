import type { I18n } from '@/core/text/i18n';
import { showDialog } from '@/src/platform/dialog';
import { network } from '@/src/platform/network';

const CONFIRM = {
  delete: 'contrib.delete',
  withdraw: 'contribR2.withdraw',
  forget: 'contribR2.forget',
} as const;

export async function askFirst(kind: keyof typeof CONFIRM, { t }: I18n): Promise<boolean> {
  const answer = await showDialog({
    title: t(`contribR2.${kind}.title`),
    message: t(`contribR2.${kind}.body`),
    buttons: [
      { answer: 'no', label: t('contribR2.cancel'), role: 'cancel' },
      { answer: 'yes', label: t(CONFIRM[kind]), role: 'destructive' },
    ],
  });
  return answer === 'yes';
}

/** Asks before each check that would be recorded. */
export async function askRecordThisSession({ t }: Pick<I18n, 't'>): Promise<'take-back' | 'skip' | 'record'> {
  const answer = await showDialog({
    title: t('contribR2.ask.title'),
    message: t('contribR2.ask.body'),
    buttons: [
      { answer: 'take-back', label: t('contribR2.ask.takeBack'), role: 'destructive' },
      { answer: 'skip', label: t('contribR2.ask.skip'), role: 'cancel' },
      { answer: 'record', label: t('contribR2.ask.record') },
    ],
  });
  return answer ?? 'skip';
}

/** Whether to send now. Asks the user if there is no Wi-Fi. */
export async function maySend({ t }: I18n): Promise<boolean> {
  const { wifi } = await network.now().catch(() => ({ wifi: false }));
  if (wifi) return true;
  const answer = await showDialog({
    title: t('contrib.send.noWifi'),
    buttons: [
      { answer: 'wait', label: t('contrib.send.wait'), role: 'cancel' },
      { answer: 'go', label: t('contrib.send.anyway') },
    ],
  });
  return answer === 'go';
}
