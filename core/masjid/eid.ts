import type { MasjidState } from '@/core/document/masjid';
import {
  type EidSession,
  eidGoingIndex,
  eidMirror,
  eidSessions,
  type MasjidEid,
} from '@/core/document/masjid-times';

// What is stored of a masjid's Eid prayers.

/** The Eid sessions in force. Most masjids have a single one, of which only the minute is stored. */
export function eidOf({ eid, eidPrayer }: MasjidState): MasjidEid {
  if (eid && eidMirror(eid) === eidPrayer) return eid;
  return { sessions: eidPrayer === null ? [] : [plainSession(eidPrayer)], going: null, announced: null };
}

export function writeEid(masjid: MasjidState, block: MasjidEid): MasjidState {
  const sessions = eidSessions(block.sessions);
  const going = sessions[block.going ?? -1] ? block.going : null;
  const eid = { sessions, going, announced: block.announced };
  const { eid: _, ...rest } = masjid;
  const plain = { ...rest, eidPrayer: eidMirror(eid) };
  return saysMoreThanItsMinute(eid) ? { ...plain, eid } : plain;
}

/** Moves the session that the user goes to; null takes all sessions away. */
export function withEidPrayer(masjid: MasjidState, minutes: number | null): MasjidState {
  const eid = eidOf(masjid);
  const index = eidGoingIndex(eid);
  if (minutes === null) return writeEid(masjid, { ...eid, sessions: [], going: null });
  if (index === null) return writeEid(masjid, { ...eid, sessions: [plainSession(minutes)], going: null });

  const moved = { ...eid.sessions[index], prayer: minutes };
  const sessions = [...eid.sessions.filter((_, i) => i !== index), moved].sort((a, b) => a.prayer - b.prayer);
  const going = sessions.indexOf(moved);
  return writeEid(masjid, { ...eid, sessions, going: eid.going === null && going === 0 ? null : going });
}

/** New sessions. The user still goes to the one they chose, if it is among them. */
export function withEidSessions(
  masjid: MasjidState,
  list: readonly EidSession[],
  announced = eidOf(masjid).announced,
): MasjidState {
  const sessions = eidSessions(list);
  const eid = eidOf(masjid);
  const chosen = eid.going === null ? undefined : eid.sessions[eid.going];
  const going = chosen ? sessions.findIndex((session) => sameSession(session, chosen)) : -1;
  return writeEid(masjid, { sessions, going: going < 0 ? null : going, announced });
}

export const eidSessionsAgree = ([first]: readonly EidSession[], minutes: number | null) =>
  minutes !== null && first?.prayer === minutes;

/** Takes over an eid minute that was read from the masjid's site, which knows nothing of sessions. */
export function reconcileEid(masjid: MasjidState, minutes: number | null): MasjidState {
  if (masjid.eid && masjid.eid === eidOf(masjid) && eidSessionsAgree(masjid.eid.sessions, minutes))
    return masjid;
  const { eid: _, ...rest } = masjid;
  return { ...rest, eidPrayer: minutes };
}

const plainSession = (prayer: number): EidSession => ({ prayer, takbirat: null, label: '', venue: null });

const sameSession = (a: EidSession, b: EidSession) =>
  a.prayer === b.prayer && (a.venue?.name ?? '') === (b.venue?.name ?? '');

function saysMoreThanItsMinute({ sessions, going, announced }: MasjidEid): boolean {
  const [first] = sessions;
  return (
    announced !== null ||
    going !== null ||
    sessions.length > 1 ||
    Boolean(first && (first.venue || first.label || first.takbirat !== null))
  );
}
