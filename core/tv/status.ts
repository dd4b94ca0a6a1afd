import { DAY_MS, HOUR_MS, MINUTE_MS } from '@/core/numbers';
import type { I18n } from '@/core/text/i18n';
import type { TvState } from './messages';
import type { TvPairing } from './pairing';
import { type SentChange, waitingFor } from './sent-changes';

/** What the phone knows of a paired TV while the app runs. */
export type TvStatus = {
  /** How the TV was last reached: "lan" while the link over the home network is open. */
  via: 'none' | 'lan' | 'mailbox';
  state: TvState | null;
  /** When the TV last checked its mailbox, by the phone's clock. */
  seenAt: string | null;
  /** The number of messages that wait for the TV in the mailbox. */
  waiting: number;
  /** How many of them are commands that aren't in `sent`. */
  otherCommands: number;
  lanAt: string | null;
  /** The TV no longer knows this phone. */
  forgotten: boolean;
  /** The phone had no network when it last asked the mailbox. */
  offline: boolean;
  /** Oldest first. */
  sent: readonly SentChange[];
};

export type TvView = { pairing: TvPairing } & TvStatus;

export const NO_CONTACT: TvStatus = {
  via: 'none',
  state: null,
  seenAt: null,
  waiting: 0,
  otherCommands: 0,
  lanAt: null,
  forgotten: false,
  offline: false,
  sent: [],
};

/** How many changes wait for the TV that were sent by another phone, or before the app was last started. */
export const earlierChanges = ({ waiting, otherCommands, sent }: TvStatus) =>
  Math.max(0, waiting - otherCommands - waitingFor(sent).length);

export type TvTone = 'forgotten' | 'home' | 'away' | 'offline' | 'never' | 'off';

/** A TV that checked its mailbox within this time is on. As clocks differ, the check may also seem to lie ahead. */
const TV_ON_MS = 3 * MINUTE_MS;

export function tvTone({ forgotten, via, seenAt, offline }: TvStatus, now: Date): TvTone {
  if (forgotten) return 'forgotten';
  if (via === 'lan') return 'home';
  const ago = now.getTime() - Date.parse(seenAt ?? '');
  if (Math.abs(ago) < TV_ON_MS) return 'away';
  if (offline) return 'offline';
  return Number.isNaN(ago) ? 'never' : 'off';
}

export const tvTakesNow = (tone: TvTone) => tone === 'home' || tone === 'away';

/** Whether to offer opening Velmo on the TV and turning the TV on: both need the home network. */
export const homeActionsOffered = (tone: TvTone) => tone === 'home' || tone === 'off' || tone === 'never';

export function tvLine(status: TvStatus, now: Date, i18n: I18n): { tone: TvTone; text: string } {
  const tone = tvTone(status, now);
  const seen = tone === 'home' ? (status.lanAt ?? now.toISOString()) : status.seenAt;
  const when = seen ? seenWhen(new Date(seen), now, i18n) : '';
  return { tone, text: i18n.t(`tvs.line.${tone}`, { when }) };
}

export function seenWhen(at: Date, now: Date, { t, time, number, dateWith }: I18n): string {
  const ago = now.getTime() - at.getTime();
  if (ago < 2 * MINUTE_MS) return t('tvs.when.now');
  if (ago < HOUR_MS) return t('tvs.when.minutes', { n: number(Math.floor(ago / MINUTE_MS)) });
  const clock = time(at);
  const days = Math.round((midnight(now) - midnight(at)) / DAY_MS);
  if (days === 0) return t('tvs.when.today', { time: clock });
  if (days === 1) return t('tvs.when.yesterday', { time: clock });
  const date = dateWith(at, { weekday: 'short', month: 'short', day: 'numeric' });
  return t('tvs.when.date', { date, time: clock });
}

const midnight = (at: Date) => new Date(at.getFullYear(), at.getMonth(), at.getDate()).getTime();

/** Converts a time from the mailbox's clock to the phone's. Null if it can't be read: nobody has signed it. */
export function seenOnPhoneClock(seenAt: string | null, mailboxNow: string, now: number): string | null {
  const ahead = now - Date.parse(mailboxNow) || 0;
  const seen = new Date(Date.parse(seenAt ?? '') + ahead);
  return Number.isNaN(seen.getTime()) ? null : seen.toISOString();
}
