import type { Settings } from '@/core/document/document';
import type { MasjidMarks, MasjidState } from '@/core/document/masjid';
import { MASJID_MARK_PARTS, type MasjidPart } from '@/core/document/masjid-terms';
import {
  createFriday,
  type EidAnnouncement,
  type EidSession,
  eidSessions,
  type IqamahRule,
  iqamahRule,
  type JumuahSession,
  sanitizeJumuahSessions,
  sortByDate,
} from '@/core/document/masjid-times';
import { type CivilDate, civilDateAt } from '@/core/prayer/civil-date';
import type { FardPrayer } from '@/core/prayer/terms';
import { iqamahRuleAt } from './day';
import { eidOf, eidSessionsAgree, withEidPrayer, withEidSessions, writeEid } from './eid';

// What the user types wins over the masjid's site. Each part that they type gets a mark: the site no longer changes
// the part, and the mark keeps what the site says until the user returns to the masjid's times.

/** Marks a part as typed. A part typed before only gets its new date. */
export function markMasjidPart(settings: Settings, part: MasjidPart, since: CivilDate): Settings {
  const { marks } = settings.masjid;
  const mark = { ...(marks?.[part] ?? siteValueOf(settings, part)), since };
  return withMasjid(settings, { marks: { ...marks, [part]: mark } });
}

/**
 * Sets a prayer's iqamah and marks it as typed. A rule that holds already changes nothing, so that changes announced
 * by the masjid stay.
 */
export function setIqamahRule(settings: Settings, prayer: FardPrayer, rule: IqamahRule, at: Date): Settings {
  const { iqamah, changes, marks } = settings.masjid;
  if (!marks?.[prayer] && sameRule(rule, iqamahRuleAt(at, settings, prayer))) return settings;
  return withMasjid(markMasjidPart(settings, prayer, civilDateAt(at)), {
    iqamah: { ...iqamah, [prayer]: iqamahRule(rule) },
    changes: changes.filter((change) => change.prayer !== prayer),
  });
}

export function setJumuahSessions(
  settings: Settings,
  sessions: readonly JumuahSession[],
  at: Date,
): Settings {
  const current = settings.friday.sessions;
  if (isConfirmed(settings, 'jumuah', sanitizeJumuahSessions({ sessions }), current)) return settings;
  return withJumuah(markMasjidPart(settings, 'jumuah', civilDateAt(at)), sessions);
}

export function setTaraweeh(settings: Settings, minutes: number | null, at: Date): Settings {
  if (isConfirmed(settings, 'taraweeh', minutes, settings.ramadan.taraweeh)) return settings;
  return withTaraweeh(markMasjidPart(settings, 'taraweeh', civilDateAt(at)), minutes);
}

/** The minute of the eid prayer that the user goes to. */
export function setEidPrayer(settings: Settings, minutes: number | null, at: Date): Settings {
  if (isConfirmed(settings, 'eid', minutes, settings.masjid.eidPrayer)) return settings;
  const marked = markMasjidPart(settings, 'eid', civilDateAt(at));
  return { ...marked, masjid: withEidPrayer(marked.masjid, minutes) };
}

/** The announced day stays when none is given; null takes it away. */
export function setEidSessions(
  settings: Settings,
  sessions: readonly EidSession[],
  announced: EidAnnouncement | undefined,
  at: Date,
): Settings {
  const now = eidOf(settings.masjid);
  const { day = null } = (announced === undefined ? now.announced : announced) ?? {};
  const current = [eidSessions(now.sessions), now.announced?.day ?? null];
  if (isConfirmed(settings, 'eid', [eidSessions(sessions), day], current)) return settings;
  const marked = markMasjidPart(settings, 'eid', civilDateAt(at));
  return { ...marked, masjid: withEidSessions(marked.masjid, sessions, announced) };
}

/** Chooses the Eid prayer that the user goes to. It isn't marked as typed, as the masjid's times stay the same. */
export function chooseEidSession(settings: Settings, index: number): Settings {
  const eid = eidOf(settings.masjid);
  if (!eid.sessions[index] || eid.going === index) return settings;
  return { ...settings, masjid: writeEid(settings.masjid, { ...eid, going: index }) };
}

/** Returns a typed part to the masjid's times. The same settings if it wasn't typed, or if there is no site. */
export function followMasjidAgain(settings: Settings, part: MasjidPart): Settings {
  const { marks, source } = settings.masjid;
  if (!marks?.[part] || !source) return settings;
  const said = withSiteValue(settings, part, marks);
  const { marks: _, ...masjid } = said.masjid;
  const { [part]: __, ...others } = marks;
  return { ...said, masjid: Object.keys(others).length > 0 ? { ...masjid, marks: others } : masjid };
}

/** Stops reading the masjid's site. All times stay, and what the user typed stays marked. */
export function disconnectMasjidSource(settings: Settings): Settings {
  const { listedAdhan: _, marks, source, ...masjid } = settings.masjid;
  if (!source) return settings;
  const alone: Settings = { ...settings, masjid: { ...masjid, source: null, removedSite: source.url } };
  return MASJID_MARK_PARTS.reduce((result, part) => {
    const since = marks?.[part]?.since;
    return since ? markMasjidPart(result, part, since) : result;
  }, alone);
}

/** Whether the user left a part as the masjid has it. Its site then still changes it. */
const isConfirmed = ({ masjid }: Settings, part: MasjidPart, typed: unknown, current: unknown) =>
  !masjid.marks?.[part] && JSON.stringify(typed) === JSON.stringify(current);

const sameRule = (a: IqamahRule, b: IqamahRule) =>
  a.mode === b.mode && (a.mode === 'off' || a.minutes === b.minutes);

const withMasjid = (settings: Settings, fields: Partial<MasjidState>): Settings => ({
  ...settings,
  masjid: { ...settings.masjid, ...fields },
});

const withJumuah = (settings: Settings, sessions: readonly JumuahSession[]): Settings => ({
  ...settings,
  friday: createFriday(settings.friday.masjid, sanitizeJumuahSessions({ sessions })),
});

const withTaraweeh = (settings: Settings, taraweeh: number | null): Settings => ({
  ...settings,
  ramadan: { ...settings.ramadan, taraweeh },
});

/** What the masjid's site says of a part that follows it: the value in force. Without a site, nothing. */
function siteValueOf({ masjid, friday, ramadan }: Settings, part: MasjidPart) {
  const connected = masjid.source !== null;
  if (part === 'jumuah') return { sessions: connected ? friday.sessions : [] };
  if (part === 'taraweeh') return { minutes: connected ? ramadan.taraweeh : null };
  if (part === 'eid') {
    const sessions = connected && masjid.eid ? eidOf(masjid).sessions : [];
    const minutes = sessions[0]?.prayer ?? (connected ? masjid.eidPrayer : null);
    return sessions.length > 0 ? { minutes, sessions } : { minutes };
  }
  const rule = masjid.iqamah[part];
  return {
    rule: connected && rule.mode !== 'off' ? rule : null,
    changes: connected ? masjid.changes.filter(({ prayer }) => prayer === part) : [],
  };
}

/** The settings with a part as the site has it. */
function withSiteValue(settings: Settings, part: MasjidPart, marks: MasjidMarks): Settings {
  const { masjid } = settings;
  if (part === 'jumuah') return withJumuah(settings, marks.jumuah?.sessions ?? []);
  if (part === 'taraweeh') return withTaraweeh(settings, marks.taraweeh?.minutes ?? null);
  if (part === 'eid') {
    const { minutes = null, sessions = [] } = marks.eid ?? {};
    if (eidSessionsAgree(sessions, minutes))
      return { ...settings, masjid: withEidSessions(masjid, sessions) };
    const { announced } = eidOf(masjid);
    const plain = eidOf({ ...masjid, eidPrayer: minutes, eid: undefined });
    return { ...settings, masjid: writeEid(masjid, { ...plain, announced }) };
  }
  const { rule, changes = [] } = marks[part] ?? {};
  const others = masjid.changes.filter(({ prayer }) => prayer !== part);
  return withMasjid(settings, {
    iqamah: { ...masjid.iqamah, [part]: rule ?? iqamahRule({ ...masjid.iqamah[part], mode: 'off' }) },
    changes: sortByDate([...others, ...changes]),
  });
}
