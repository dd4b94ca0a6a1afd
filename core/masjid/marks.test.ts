import { expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { masjidOf } from '@/core/document/masjid';
import { MASJID_MARK_PARTS } from '@/core/document/masjid-terms';
import { createFriday, type EidSession } from '@/core/document/masjid-times';
import { iqamahPlanKey, stillRightInputs, stillRightPlanKey } from '@/core/other-devices/notice-keys';
import { iqamahRuleAt } from './day';
import { eidOf, reconcileEid } from './eid';
import {
  chooseEidSession,
  disconnectMasjidSource,
  followMasjidAgain,
  setEidPrayer,
  setEidSessions,
  setIqamahRule,
  setJumuahSessions,
  setTaraweeh,
} from './marks';

const monday = new Date(2026, 1, 16, 9);
const tuesday = new Date(2026, 1, 17, 9);
const typed = { mode: 'at', minutes: 345 } as const;
const session = (prayer: number, hall = ''): EidSession => ({
  prayer,
  takbirat: null,
  label: '',
  venue: hall ? { name: hall, address: '', lat: null, lng: null, outdoor: null, notes: '' } : null,
});

const read: Settings = {
  ...defaultSettings(),
  friday: createFriday('Noor', [{ khutbah: 780, prayer: 800, label: 'First' }]),
  ramadan: { taraweeh: 1260, quranGoal: false },
  masjid: masjidOf({
    iqamah: { fajr: { mode: 'after', minutes: 20 }, isha: { mode: 'after', minutes: 15 } },
    changes: [
      { from: '2026-03-01', prayer: 'fajr', rule: { mode: 'after', minutes: 25 } },
      { from: '2026-03-08', prayer: 'isha', rule: { mode: 'after', minutes: 10 } },
      { from: '2026-04-01', prayer: 'fajr', rule: { mode: 'after', minutes: 30 } },
    ],
    source: { url: 'https://noor.example', vendor: 'page', fetchedAt: '2026-02-01T00:00:00.000Z' },
    listedAdhan: { from: '2026-02-01', times: { fajr: [330] } },
    zone: 'Europe/London',
    eidPrayer: 420,
    eid: { sessions: [session(420), session(510, 'Park')], announced: { occasion: 'fitr', year: 1447 } },
  }),
};
const typedAll = (settings: Settings, at: Date) =>
  [
    (now: Settings) => setIqamahRule(now, 'fajr', typed, at),
    (now: Settings) => setJumuahSessions(now, [{ khutbah: 840, prayer: null, label: '' }], at),
    (now: Settings) => setTaraweeh(now, 1290, at),
    (now: Settings) => setEidSessions(now, [session(450)], undefined, at),
  ].reduce((now, type) => type(now), settings);

test('what the user types stands until they follow the masjid again, which brings back what its site says', () => {
  const mine = typedAll(typedAll(read, monday), tuesday);
  expect(mine.masjid.iqamah.fajr).toEqual(typed);
  expect(mine.masjid.changes.map(({ prayer }) => prayer)).toEqual(['isha']);
  expect(mine.masjid.marks?.fajr).toEqual({
    since: '2026-02-17',
    rule: { mode: 'after', minutes: 20 },
    changes: [read.masjid.changes[0], read.masjid.changes[2]],
  });
  expect([mine.friday.khutbah, mine.ramadan.taraweeh, mine.masjid.eidPrayer]).toEqual([840, 1290, 450]);

  const again = MASJID_MARK_PARTS.reduce(followMasjidAgain, mine);
  expect(again).toStrictEqual(read);
  expect(MASJID_MARK_PARTS.reduce(followMasjidAgain, again)).toBe(again);
});

test('the rule of a dated change, once it holds, is the one to edit, and confirming it changes nothing', () => {
  const later = new Date(2026, 2, 10, 9);
  const rule = iqamahRuleAt(later, read, 'fajr');
  expect(rule).toEqual({ mode: 'after', minutes: 25 });
  expect(setIqamahRule(read, 'fajr', rule, later)).toBe(read);
  expect(setIqamahRule(read, 'fajr', { mode: 'after', minutes: 20 }, later).masjid.marks).toHaveProperty(
    'fajr',
  );
  expect(setIqamahRule(read, 'asr', { mode: 'off', minutes: 5 }, later)).toBe(read);
});

test('times that the user only confirms still follow the masjid', () => {
  const { sessions, announced } = eidOf(read.masjid);
  expect(setJumuahSessions(read, read.friday.sessions, monday)).toBe(read);
  expect(setTaraweeh(read, 1260, monday)).toBe(read);
  expect(setEidPrayer(read, 420, monday)).toBe(read);
  expect(setEidSessions(read, sessions, announced, monday)).toBe(read);
  const day = { occasion: 'fitr', year: 1447, day: '2026-03-21' } as const;
  expect(setEidSessions(read, sessions, day, monday).masjid.marks).toHaveProperty('eid');
});

test('without a site there is nothing to follow again', () => {
  const alone = typedAll(defaultSettings(), monday);
  expect(alone.masjid.marks).toEqual({
    fajr: { since: '2026-02-16', rule: null, changes: [] },
    jumuah: { since: '2026-02-16', sessions: [] },
    eid: { since: '2026-02-16', minutes: null },
    taraweeh: { since: '2026-02-16', minutes: null },
  });
  expect(followMasjidAgain(alone, 'fajr')).toBe(alone);
});

test('an iqamah without its fixed time is stored as it is read again', () => {
  const fixed = setIqamahRule(read, 'asr', { mode: 'at', minutes: 1000 }, monday);
  const off = setIqamahRule(fixed, 'asr', { mode: 'off', minutes: 1000 }, tuesday);
  for (const { masjid } of [off, followMasjidAgain(fixed, 'asr')]) expect(masjidOf(masjid)).toEqual(masjid);
});

test('disconnecting keeps every time and the dates of the marks, and leaves the site', () => {
  const mine = typedAll(read, monday);
  const { source, listedAdhan: _, marks, ...times } = mine.masjid;
  expect(source).not.toBeNull();
  expect(disconnectMasjidSource(mine)).toStrictEqual({
    ...mine,
    masjid: {
      ...times,
      source: null,
      removedSite: mine.masjid.source?.url,
      marks: typedAll(defaultSettings(), monday).masjid.marks,
    },
  });
});

test('the notices of the masjid are planned anew after what they depend on, and nothing else', () => {
  const mine = typedAll(read, monday);
  expect(stillRightInputs(mine)).toMatchObject({ imported: true, typed: [], since: { fajr: '2026-02-16' } });
  expect(stillRightInputs(disconnectMasjidSource(mine))).toMatchObject({
    imported: false,
    typed: ['fajr', 'isha'],
  });
  const otherwise = { ...read, ramadan: { ...read.ramadan, quranGoal: true } };
  for (const key of [iqamahPlanKey, stillRightPlanKey]) {
    expect(key(mine)).not.toBe(key(read));
    expect(key(otherwise)).toBe(key(read));
  }
});

test('jumuah sessions are kept in their order, whatever the order of typing', () => {
  const late = { khutbah: 900, prayer: null, label: '' };
  const early = { khutbah: null, prayer: 790, label: '' };
  expect(setJumuahSessions(read, [late, early], monday).friday).toEqual(createFriday('Noor', [early, late]));
});

test('the eid prayer that the user moves stays the one they go to', () => {
  const moved = setEidPrayer(read, 540, monday).masjid;
  expect(moved.eidPrayer).toBe(540);
  expect(moved.eid).toMatchObject({ sessions: [session(510, 'Park'), session(540)], going: 1 });
  expect(setEidPrayer(read, 400, monday).masjid).toMatchObject({ eidPrayer: 400, eid: { going: null } });
  const none = setEidPrayer(read, null, monday).masjid;
  expect(none).toMatchObject({ eidPrayer: null, eid: { sessions: [], announced: { year: 1447 } } });
  expect(masjidOf(none)).toStrictEqual(none);
});

test('a chosen eid session stays chosen while it is held at the same time and place', () => {
  const going = chooseEidSession(read, 1);
  expect(going.masjid.eidPrayer).toBe(510);
  expect(chooseEidSession(read, 4)).toBe(read);
  const kept = setEidSessions(going, [session(400), session(480), session(510, 'Park')], null, monday);
  expect(kept.masjid).toMatchObject({ eidPrayer: 510, eid: { going: 2, announced: null } });
  const elsewhere = setEidSessions(going, [session(400), session(510, 'School')], null, monday);
  expect(elsewhere.masjid).toMatchObject({ eidPrayer: 400, eid: { going: null } });
});

test('a single plain eid session is kept as its minute alone', () => {
  const { masjid } = setEidSessions(read, [session(480)], null, monday);
  expect(masjid).not.toHaveProperty('eid');
  expect(eidOf(masjid).sessions).toEqual([session(480)]);
  expect(setEidSessions(read, [{ ...session(480), label: 'Hall' }], null, monday).masjid).toHaveProperty(
    'eid',
  );
});

test('an eid minute read from the site replaces sessions that don’t begin with it', () => {
  expect(reconcileEid(read.masjid, 420)).toBe(read.masjid);
  expect(reconcileEid(read.masjid, 430)).not.toHaveProperty('eid');
  expect(reconcileEid(read.masjid, null).eidPrayer).toBeNull();
});
