import type { Settings } from '@/core/document/document';
import type { MasjidMarks, MasjidSource, MasjidState } from '@/core/document/masjid';
import { LISTED_ADHAN_DAYS, MASJID_NAME_MAX } from '@/core/document/masjid-terms';
import { createFriday, type IqamahRule, type ListedAdhan, sortByDate } from '@/core/document/masjid-times';
import { DAY_MS } from '@/core/numbers';
import { civilDateAt } from '@/core/prayer/civil-date';
import { FARD, type FardPrayer, type PerPrayer } from '@/core/prayer/terms';
import { truncateName } from '@/core/text/truncate';
import { eidSessionsAgree, reconcileEid } from './eid';
import { markMasjidPart } from './marks';
import type { MasjidRecord } from './record';
import { sameSite } from './web-address';

// Puts the times read from a masjid's site into the settings. They replace the parts that the user didn't type. For
// typed parts they go into the marks, so that the user can return to the masjid's times later. What the site doesn't
// say stays as it was.

/**
 * Applies the times that were read to the user's masjid. If they come from another site than before, the marks are
 * dropped.
 */
export function applyMasjidRecord(settings: Settings, url: string, record: MasjidRecord): Settings {
  const { source, marks = {}, zone: _, ...masjid } = settings.masjid;
  if (!source || sameSite(source.url, url)) return withRecord(settings, marks, url, record);
  return withRecord({ ...settings, masjid: { ...masjid, source } }, {}, url, record);
}

/** Applies the first times read for a masjid that the user added. Those that they typed when they added it stay. */
export function withReadUnderTyped(
  settings: Settings,
  { url, record }: { url: string; record: MasjidRecord },
  at = new Date(),
): Settings {
  const { masjid, friday, ramadan } = settings;
  if (!masjid.added) return settings;
  if (sameSite(masjid.source?.url, url)) return applyMasjidRecord(settings, url, record);

  // Once a site has been read, what the user typed is marked; the other times are that site's.
  const hasMarks = masjid.source || masjid.removedSite;
  const typed = hasMarks
    ? []
    : [
        ...FARD.filter((prayer) => masjid.iqamah[prayer].mode !== 'off'),
        ...(friday.sessions.length > 0 ? (['jumuah'] as const) : []),
      ].filter((part) => !masjid.marks?.[part]);
  const marked = typed.reduce((result, part) => markMasjidPart(result, part, civilDateAt(at)), settings);
  const read = withRecord(marked, marked.masjid.marks ?? {}, url, record);
  return { ...read, friday: { ...read.friday, masjid: friday.masjid }, ramadan };
}

function withRecord(settings: Settings, marks: MasjidMarks, url: string, record: MasjidRecord): Settings {
  const { masjid, friday, ramadan } = settings;
  const { listedAdhan: _, marks: __, removedSite: ___, ...known } = masjid;
  const given = new Set([
    ...FARD.filter((prayer) => record.iqamah[prayer]),
    ...record.changes.map(({ prayer }) => prayer),
  ]);
  const open = FARD.filter((prayer) => !marks[prayer]);
  const changes = [
    ...masjid.changes.filter(({ prayer }) => !given.has(prayer)),
    ...record.changes.filter(({ prayer }) => !marks[prayer]),
  ];
  const listed = listedAdhanOf(record);
  const newMarks = withSiteValues(marks, record);
  const read: MasjidState = {
    ...known,
    iqamah: { ...masjid.iqamah, ...rulesFor(open, record.iqamah) },
    changes: sortByDate(changes),
    source: sourceOf(url, record),
    ...(record.zone && { zone: record.zone }),
    ...(listed && { listedAdhan: listed }),
    ...(Object.keys(newMarks).length > 0 && { marks: newMarks }),
  };

  const ownName = friday.masjid !== '' && friday.masjid !== masjid.source?.name;
  const name = ownName || !record.name ? friday.masjid : record.name;
  return {
    ...settings,
    masjid: record.eidPrayer === null || marks.eid ? read : reconcileEid(read, record.eidPrayer),
    friday: createFriday(name, record.jumuah.length > 0 && !marks.jumuah ? record.jumuah : friday.sessions),
    ramadan: record.taraweeh === null || marks.taraweeh ? ramadan : { ...ramadan, taraweeh: record.taraweeh },
  };
}

/** Stores in the marks what the site says now of the parts that the user typed. */
function withSiteValues(marks: MasjidMarks, { iqamah, changes, jumuah, eidPrayer, taraweeh }: MasjidRecord) {
  const updated: MasjidMarks = { ...marks };
  for (const prayer of FARD) {
    const mark = marks[prayer];
    const rule = iqamah[prayer];
    const own = changes.filter((change) => change.prayer === prayer);
    if (!mark || (!rule && own.length === 0)) continue;
    updated[prayer] = {
      ...mark,
      ...(rule && { rule: rule.mode === 'off' ? null : rule }),
      changes: own,
    };
  }
  if (marks.jumuah && jumuah.length > 0) updated.jumuah = { ...marks.jumuah, sessions: jumuah };
  if (marks.eid && eidPrayer !== null) {
    const { sessions = [], ...mark } = marks.eid;
    const kept = eidSessionsAgree(sessions, eidPrayer) ? { sessions } : {};
    updated.eid = { ...mark, minutes: eidPrayer, ...kept };
  }
  if (marks.taraweeh && taraweeh !== null) updated.taraweeh = { ...marks.taraweeh, minutes: taraweeh };
  return updated;
}

const sourceOf = (
  url: string,
  { vendor, name, fetchedAt, confidence, validUntil }: MasjidRecord,
): MasjidSource => ({ url, vendor, name, fetchedAt, confidence, ...(validUntil && { validUntil }) });

/** The site's own adhan times. Only iqamahs that count from the adhan need them. */
export function listedAdhanOf({ adhan, iqamah, changes }: MasjidRecord): ListedAdhan | null {
  const [first] = adhan ?? [];
  if (!adhan || !first) return null;
  const dayOf = (date: string) => Math.round((Date.parse(date) - Date.parse(first.date)) / DAY_MS);
  const times: ListedAdhan['times'] = {};
  for (const prayer of FARD) {
    const counts =
      iqamah[prayer]?.mode === 'after' ||
      changes.some((change) => change.prayer === prayer && change.rule.mode === 'after');
    const minutes = counts ? minutesByDay(adhan.map((row) => [dayOf(row.date), row[prayer] ?? null])) : [];
    if (minutes.some((minute) => minute !== null)) times[prayer] = minutes;
  }
  return Object.keys(times).length > 0 ? { from: first.date, times } : null;
}

/** One entry for each day from the first on, null if the site doesn't list it. */
function minutesByDay(rows: readonly (readonly [day: number, minute: number | null])[]) {
  const within = rows.filter(([day]) => day < LISTED_ADHAN_DAYS);
  const minutes: (number | null)[] = Array(within[within.length - 1][0] + 1).fill(null);
  for (const [day, minute] of within) minutes[day] = minute;
  return minutes;
}

/** What the masjid's site calls it, when that isn't its name here, else "". */
export function masjidSiteName({ source }: MasjidState, name: string): string {
  // Cuts the directory's long names as the settings do.
  const plain = (text: string) => truncateName(text.replace(/\s+/g, ' '), MASJID_NAME_MAX).toLowerCase();
  return source?.name && plain(source.name) !== plain(name) ? source.name : '';
}

/** Records that the masjid's site could not be read. Its times stay. */
export function withMasjidFailure(settings: Settings, code: string, at: Date): Settings {
  const { source } = settings.masjid;
  if (!source) return settings;
  const failure = /^[a-z-]{1,30}$/.test(code) ? code : 'network';
  return {
    ...settings,
    masjid: { ...settings.masjid, source: { ...source, failedAt: at.toISOString(), failure } },
  };
}

const rulesFor = (prayers: readonly FardPrayer[], rules: Partial<PerPrayer<IqamahRule>>) =>
  Object.fromEntries(prayers.flatMap((prayer) => (rules[prayer] ? [[prayer, rules[prayer]]] : [])));
