import type { TextKey } from '@/core/text/en';
import type { I18n } from '@/core/text/i18n';
import { formatSeconds } from '../report-view';
import type { ContributionMeta } from './meta';
import { type ContributionSendState, receiptOf } from './sender';

const REASONS: Record<string, TextKey> = {
  network: 'contribR2.send.why.network',
  invite: 'contribR2.send.why.invite',
  'invite-expired': 'contribR2.send.why.invite',
  'too-many-today': 'contribR2.send.why.tooMany',
  'too-large': 'contribR2.send.why.tooLarge',
  'consent-outdated': 'contribR2.send.why.consent',
  'manifest-missing': 'contribR2.send.why.unreadable',
  'manifest-invalid': 'contribR2.send.why.unreadable',
  'length-required': 'contribR2.send.why.unreadable',
  'length-mismatch': 'contribR2.send.why.unreadable',
  'body-missing': 'contribR2.send.why.unreadable',
};

export function sendFailedText(reason: string, { t }: I18n): string {
  const refused = reason.startsWith('invite-')
    ? 'contribR2.send.why.inviteRefused'
    : 'contribR2.send.why.other';
  return t('contribR2.send.failed', { why: t(REASONS[reason] ?? refused) });
}

type Facts = {
  meta: ContributionMeta;
  bytes: number;
  unanswered: boolean;
  state: ContributionSendState | null;
};

/** "Receipt 3F2A11 · 1.2 MB · On this phone". */
export function recordingDetail({ meta, bytes, unanswered, state }: Facts, i18n: I18n): string {
  const receipt = i18n.t('contrib.receipt', { receipt: receiptOf(meta.id) });
  return [receipt, i18n.bytes(bytes), stateText({ meta, unanswered, state }, i18n)].join(' · ');
}

function stateText({ meta, unanswered, state }: Omit<Facts, 'bytes'>, i18n: I18n): string {
  const { t, number, date } = i18n;
  if (state?.kind === 'sealing') return t('contrib.send.sealing');
  if (state?.kind === 'sending') {
    const percent = number(Math.round((state.sent / Math.max(state.total, 1)) * 100));
    return t('contrib.send.sending', { percent });
  }
  if (meta.sent) {
    const { receipt, at } = meta.sent;
    return `${t('contrib.send.sent', { receipt })} · ${t('contrib.state.sent', { date: date(new Date(at)) })}`;
  }
  if (state?.kind === 'failed') return sendFailedText(state.reason, i18n);
  return t(unanswered ? 'contribR2.unanswered' : 'contrib.state.onPhone');
}

export const recordingLength = ({ audio }: ContributionMeta, i18n: I18n) =>
  formatSeconds(audio.seconds, i18n);
