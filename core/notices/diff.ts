import { NOTICE_KINDS, type NoticeKind, noticeKindOf, type PlannedNotice } from './notices';

type NoticeDiff = {
  cancel: string[];
  /** In their order of time. One that was armed differently is replaced, so that it is missing at no moment. */
  schedule: PlannedNotice[];
  /** The ids of notices beyond the maximum of their kind. */
  dropped: string[];
};

type Plans = {
  /** The kinds that are being planned; all others are left alone. */
  owns: readonly NoticeKind[];
  wanted: readonly PlannedNotice[];
  /** The ids of all notices that the phone holds. */
  pending: ReadonlySet<string>;
  /** The fingerprint of each notice as it was scheduled, as far as that is certain. */
  armed: ReadonlyMap<string, string>;
  exact: boolean;
};

/** Compares the wanted notices with those that the phone holds: which to cancel, and which to schedule. */
export function diffNotices({ owns, wanted, pending, armed, exact }: Plans): NoticeDiff {
  const { kept, dropped } = splitByMaximum(wanted.filter(({ kind }) => owns.includes(kind)));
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

/** A notice whose fingerprint is unchanged needn't be scheduled again. */
export const noticeFingerprint = ({ at, title, body, sound }: PlannedNotice, exact: boolean): string =>
  JSON.stringify([Number(at), title, body, sound, exact]);

/** Keeps the earliest notices of each kind, up to its maximum. */
function splitByMaximum(notices: readonly PlannedNotice[]) {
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
