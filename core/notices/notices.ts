import type { AdhanSound } from '@/core/document/terms';
import { DAY_MS } from '@/core/numbers';
import { FARD, type FardPrayer } from '@/core/prayer/terms';

/** What the phone keeps pending for an app at most. */
const PENDING_LIMIT = 64;

/** At most `max` of a kind are pending. What they take together must leave the adhans room for a week. */
const OTHER_KINDS = {
  runsOut: { prefix: 'runs-out', max: 1 },
  iqamah: { prefix: 'iqamah', max: 4 },
  afterIftar: { prefix: 'fast', max: 7 },
  lastTen: { prefix: 'night', max: 7 },
  eid: { prefix: 'eid', max: 2 },
  /** Shown by the widgets, never pending. */
  iftarCountdown: { prefix: 'iftar', max: 0 },
  stillRight: { prefix: 'masjid', max: 1 },
  plan: { prefix: 'plan', max: 4 },
} as const;

/** How far ahead notices are planned. */
export const ADHAN_DAYS_AHEAD = 7;
export const HORIZON_MS = ADHAN_DAYS_AHEAD * DAY_MS;

const taken = Object.values(OTHER_KINDS).reduce((sum, { max }) => sum + max, 0);

/** The kinds of notices, with what their ids begin with and how many may be pending; adhans have the rest. */
export const NOTICE_KINDS = { adhan: { prefix: null, max: PENDING_LIMIT - taken }, ...OTHER_KINDS } as const;
export type NoticeKind = keyof typeof NOTICE_KINDS;

/** A notice as it is to be shown. */
export type PlannedNotice = {
  kind: NoticeKind;
  id: string;
  at: Date;
  title: string;
  body: string;
  sound: AdhanSound;
  silent: boolean;
  prayer?: FardPrayer;
  /** Decides which buttons it has. */
  category?: string;
};

/** An adhan's id is the key of its prayer event. */
export function noticeId(kind: NoticeKind, rest: string): string {
  const { prefix } = NOTICE_KINDS[kind];
  return prefix === null ? rest : `${prefix}:${rest}`;
}

const ADHAN_ID = new RegExp(`^\\d{4}-\\d{2}-\\d{2}:(${FARD.join('|')})$`);

/** Null for a notice that is of no kind, such as the one that tells of a moved place. */
export function noticeKindOf(id: string): NoticeKind | null {
  if (ADHAN_ID.test(id)) return 'adhan';
  const prefix = id.slice(0, Math.max(0, id.indexOf(':')));
  const kinds = Object.keys(OTHER_KINDS) as (keyof typeof OTHER_KINDS)[];
  return kinds.find((kind) => OTHER_KINDS[kind].prefix === prefix) ?? null;
}

/** What a notice carries for the moment it is shown or tapped. */
export type NoticeData = {
  key: string;
  kind: NoticeKind | 'placeMoved';
  silent: boolean;
  sound?: AdhanSound;
  prayer?: FardPrayer;
};
