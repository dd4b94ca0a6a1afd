import { MINUTE_MS } from '@/core/numbers';
import type { TvIdentity } from '@/core/tv/pairing';

const PAIRING_WINDOW_MS = 15 * MINUTE_MS;

export const identityPaired = (identity: TvIdentity | null) =>
  identity !== null && identity.awaiting !== true;

/** Whether a TV may check its mailbox. A TV that no phone has paired may do so for 15 minutes. */
export const mayCheckin = (identity: TvIdentity | null, now: number) =>
  identityPaired(identity) || now - (identity?.awaitingSince ?? Number.NaN) <= PAIRING_WINDOW_MS;
