import { NOTICE_KINDS, type NoticeKind, noticeKindOf, type PlannedNotice } from '@/core/notices/notices';

type NoticeDiff = {
  cancel: string[];
  /** In their order of time. One that was armed differently is replaced, so that it is missing at no moment. */
  schedule: PlannedNotice[];
  /** What went beyond its kind's share of the phone's places. */
  dropped: string[];
};

type Plans = {
  /** The kinds that are being planned; all others are left alone. */
  owns: readonly NoticeKind[];
  wanted: readonly PlannedNotice[];
  /** The ids of all notices that the phone holds. */
  pending: ReadonlySet<string>;
  /** How each notice is armed, as far as that is certain. */
  armed: ReadonlyMap<string, string>;
  exact: boolean;
};

/** What there is to do until the phone holds exactly the wanted notices. */
export function diffNotices({ owns, wanted, pending, armed, exact }: Plans): NoticeDiff {
  const { kept, dropped } = splitBudget(wanted.filter(({ kind }) => owns.includes(kind)));
  const ids = new Set(kept.map(({ id }) => id));
  const isOurs = (id: string) => owns.some((kind) => kind === noticeKindOf(id));
  return {
    cancel: [...pending].filter((id) => isOurs(id) && !ids.has(id)),
    schedule: kept.filter(
      (notice) => !pending.has(notice.id) || armed.get(notice.id) !== noticeFingerprint(notice, exact),
    ),
    dropped: dropped.map(({ id }) => id),
  };
}

/** Two notices with the same text need not be armed anew. */
export const noticeFingerprint = ({ at, title, body, sound }: PlannedNotice, exact: boolean): string =>
  JSON.stringify([Number(at), title, body, sound, exact]);

/** Of each kind the earliest ones have a place. */
function splitBudget(notices: readonly PlannedNotice[]) {
  const count = new Map<NoticeKind, number>();
  const kept: PlannedNotice[] = [];
  const dropped: PlannedNotice[] = [];
  for (const notice of [...notices].sort((a, b) => Number(a.at) - Number(b.at))) {
    const place = (count.get(notice.kind) ?? 0) + 1;
    count.set(notice.kind, place);
    (place <= NOTICE_KINDS[notice.kind].max ? kept : dropped).push(notice);
  }
  return { kept, dropped };
}
