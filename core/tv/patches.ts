import type { Settings } from '@/core/document/document';
import { fridayMirror } from '@/core/document/masjid-times';
import { migrateSettings } from '@/core/document/migrate';
import { isRecord, type UnknownRecord } from '@/core/json';
import { masjidMaySend } from '@/core/masjid/in-force';
import type { TextKey } from '@/core/text/en';

// To change a TV's settings, the phone sends the whole document, made from the one that the TV last sent.

/** The settings as the TV stores them. */
export function settingsAfterPatch(now: Settings, sent: object): Settings {
  const { setupComplete } = migrateSettings({ ...sent, setupComplete: true });
  return { ...migrateSettings(sent), setupComplete: now.setupComplete && setupComplete };
}

const SEND_FIELDS = {
  prayer: ['location', 'method', 'school', 'fajrDisplayEnd', 'adjustments', 'hijriAdjustDays'],
  masjid: [
    ...['iqamah', 'changes', 'eidPrayer', 'eid', 'source', 'place', 'marks', 'listedAdhan', 'zone'].map(
      (field) => `masjid.${field}`,
    ),
    ...['masjid', 'sessions', 'khutbah', 'prayer'].map((field) => `friday.${field}`),
    'ramadan.taraweeh',
  ],
  adhan: ['style', 'enabled', 'delayMinutes', 'words', 'transliteration', 'dua'].map(
    (field) => `adhan.${field}`,
  ),
  quran: [
    'showArabic',
    'showTranslation',
    'collection',
    'transliteration',
    'translation',
    'script',
    'tajweed',
    'followWords',
    'reciter',
    'player.voice',
  ].map((field) => `quran.${field}`),
  calendar: ['fastingReminders', 'hijriAtMaghrib'],
} satisfies Record<string, string[]>;

export type SendSection = keyof typeof SEND_FIELDS;
export const SEND_SECTIONS = Object.keys(SEND_FIELDS) as SendSection[];

/** Removed from the TV if the phone doesn't have them. */
const REMOVABLE = ['masjid.marks', 'masjid.listedAdhan', 'masjid.eid', 'masjid.zone'];

/** Why a section stays on the phone, or null. */
export const sendSectionHeld = (phone: Settings, section: SendSection): TextKey | null =>
  section === 'masjid' && !masjidMaySend(phone) ? 'tvs.send.masjid.private' : null;

/** The TV's settings with these sections copied from the phone's. */
export function withSections(tv: Settings, phone: Settings, sections: readonly SendSection[]): Settings {
  const copy = deepCopy(tv);
  for (const section of sections) {
    if (sendSectionHeld(phone, section)) continue;
    for (const path of SEND_FIELDS[section]) copyPath(copy as unknown as UnknownRecord, phone, path);
    if (section === 'masjid') Object.assign(copy.friday, fridayMirror(phone.friday.sessions));
    if (section === 'prayer') copy.followLocation = false;
  }
  return copy;
}

function copyPath(target: UnknownRecord, source: unknown, path: string) {
  const steps = path.split('.');
  const last = steps.pop() as string;
  const value = [...steps, last].reduce<unknown>((at, step) => (isRecord(at) ? at[step] : undefined), source);
  let parent = target;
  for (const step of steps) {
    if (!isRecord(parent[step])) parent[step] = {};
    parent = parent[step] as UnknownRecord;
  }
  if (value !== undefined) parent[last] = deepCopy(value);
  else if (REMOVABLE.includes(path)) delete parent[last];
}

/** The documents are plain JSON, and the phone's script engine has no `structuredClone`. */
export const deepCopy = <Value>(value: Value): Value => JSON.parse(JSON.stringify(value));
