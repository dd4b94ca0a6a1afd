import type { I18n } from '@/core/text/i18n';
import type { SendResult } from './lan-link';
import { sendErrorKey } from './messages';
import { type SentChange, sentMarkKey } from './sent-changes';

/** Whether the TV did what it was sent. `waits`: it may also be done later, when the TV is on. */
export function sendResultText(result: SendResult, { t }: I18n, waits = false): string {
  if (!result.ok) return t(sendErrorKey(result.error));
  if (result.via === 'lan') return t('tvs.sent.lan');
  return t(waits ? 'tvs.sent.waits' : 'tvs.sent.mailbox');
}

/** Whether a change of settings has reached the TV, and if not, why. */
export function sentChangeText(change: SentChange, { t }: I18n): string {
  const status = t(sentMarkKey(change));
  return change.status === 'failed' ? `${status} · ${t(sendErrorKey(change.error))}` : status;
}
