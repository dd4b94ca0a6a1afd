import { expect, test } from 'vitest';
import { masjidOf, masjidToday, noMasjid, savedMasjids } from './masjid';
import { eidSessions, fridayOf, iqamahChanges, iqamahRule } from './masjid-times';

const off = { mode: 'off', minutes: 10 };

test.each([
  [
    { mode: 'at', minutes: 1439.4 },
    { mode: 'at', minutes: 1439 },
  ],
  [{ mode: 'at', minutes: 1439.6 }, off], // would round to a minute that no day has
  [{ mode: 'at', minutes: null }, off],
  [
    { mode: 'after', minutes: 12.6 },
    { mode: 'after', minutes: 13 },
  ],
  [{ mode: 'after', minutes: 91 }, off],
  [
    { mode: 'off', minutes: 25 },
    { mode: 'off', minutes: 25 },
  ],
  [{ mode: 'off', minutes: 120 }, off],
  [
    { mode: 'later', minutes: 15 },
    { mode: 'off', minutes: 15 },
  ],
  ['after 10', off],
])('the stored rule %o', (stored, kept) => {
  expect(iqamahRule(stored)).toEqual(kept);
});

test('a Friday keeps its three earliest sessions, and reads the single session of earlier builds', () => {
  const at = (khutbah: number | null, prayer: number | null) => ({ khutbah, prayer, label: '' });
  const sessions = [at(900, null), at(810, 840), at(null, null), at(null, 800), at(780, 795), 'noon'];
  expect(fridayOf({ masjid: 'x'.repeat(50), sessions })).toEqual({
    masjid: 'x'.repeat(40),
    sessions: [at(780, 795), at(null, 800), at(810, 840)],
    khutbah: 780,
    prayer: 795,
  });
  expect(fridayOf({ masjid: 'Noor', khutbah: 780, prayer: 810 }).sessions).toEqual([at(780, 810)]);
  expect(fridayOf(null)).toEqual({ masjid: '', sessions: [], khutbah: null, prayer: null });
});

const damaged = {
  iqamah: { fajr: { mode: 'after', minutes: 20 }, dhuhr: 5, sunrise: off },
  changes: [
    { from: '2026-03-10', prayer: 'asr', rule: { mode: 'at', minutes: 1000 } },
    { from: '2026-3-1', prayer: 'asr', rule: off },
    { from: '2026-02-01', prayer: 'isha' },
  ],
  source: {
    url: 'HTTPS://masjid.example/times',
    vendor: 'sheet',
    fetchedAt: '2026-02-01T05:00:00.000Z',
    failedAt: '2026-02-02T05:00:00.000Z',
    failure: 'Not a code',
    validUntil: { fajr: '2026-03-01', asr: 'soon' },
  },
  chimeMinutes: 7,
  eidPrayer: 480,
  eid: {
    sessions: [
      { prayer: 510, venue: { name: '', address: ' 1 Park Row ', lat: 41, outdoor: 'yes' } },
      { prayer: 480, label: ' Hall ', venue: { lat: 41, lng: -87 } },
    ],
    going: 2,
    announced: { occasion: 'fitr', year: 1447, day: 'Friday' },
  },
  place: { id: 7, name: 'Noor', lat: 41.9, lng: -87.6, website: '' },
  zone: ' America/Chicago ',
  marks: {
    asr: { since: '2026-02-01', rule: off, changes: [{ from: '2026-04-01', prayer: 'isha', rule: off }] },
    jumuah: { sessions: [] },
  },
  listedAdhan: { from: '2026-02-01', times: { fajr: [330, 'x', 1440], asr: [null] } },
  added: { at: '2026-01-01T00:00:00.000Z', facilities: 'w, Pb', phone: ' ', relation: 'imam' },
  unplaced: { website: 'https://masjid.example' },
};

test('a damaged masjid loses only what can’t be used', () => {
  const masjid = masjidOf(damaged);
  expect(masjid).toStrictEqual({
    iqamah: { ...noMasjid().iqamah, fajr: { mode: 'after', minutes: 20 } },
    changes: [
      { from: '2026-02-01', prayer: 'isha', rule: off },
      { from: '2026-03-10', prayer: 'asr', rule: { mode: 'at', minutes: 1000 } },
    ],
    source: {
      url: 'HTTPS://masjid.example/times',
      vendor: 'sheet',
      name: '',
      fetchedAt: '2026-02-01T05:00:00.000Z',
      confidence: 'page',
      validUntil: { fajr: '2026-03-01' },
    },
    chimeMinutes: 10,
    eidPrayer: 480,
    eid: {
      sessions: [
        { prayer: 480, takbirat: null, label: 'Hall', venue: null },
        {
          prayer: 510,
          takbirat: null,
          label: '',
          venue: { name: '', address: '1 Park Row', lat: null, lng: null, outdoor: null, notes: '' },
        },
      ],
      going: null,
      announced: { occasion: 'fitr', year: 1447, day: null },
    },
    place: { id: null, name: 'Noor', lat: 41.9, lng: -87.6, website: null },
    zone: 'America/Chicago',
    marks: { asr: { since: '2026-02-01', rule: null, changes: [] } },
    listedAdhan: { from: '2026-02-01', times: { fajr: [330, null, null] } },
    added: { at: '2026-01-01T00:00:00.000Z', shared: false, submission: null, facilities: 'wb' },
  });
  expect(masjidOf(JSON.parse(JSON.stringify(masjid)))).toStrictEqual(masjid);
  expect(masjidOf({ ...damaged, eidPrayer: 510 })).not.toHaveProperty('eid');
});

test.each([null, 'masjid', {}, []])('from %o comes no masjid', (stored) => {
  expect(masjidOf(stored)).toStrictEqual({
    iqamah: { fajr: off, dhuhr: off, asr: off, maghrib: off, isha: off },
    changes: [],
    source: null,
    chimeMinutes: 10,
    eidPrayer: null,
    place: null,
  });
});

test('lists keep their caps: the earliest changes and eid sessions, the latest saved masjids', () => {
  const changes = Array.from({ length: 61 }, (_, day) => ({
    from: `20${String(90 - day)}-01-01`,
    prayer: 'fajr',
    rule: off,
  }));
  expect(iqamahChanges(changes).map(({ from }) => from)).toEqual(
    changes
      .map(({ from }) => from)
      .reverse()
      .slice(0, 60),
  );
  expect(eidSessions([5, 4, 3, 2, 1].map((prayer) => ({ prayer }))).map(({ prayer }) => prayer)).toEqual([
    1, 2, 3, 4,
  ]);
  const saved = Array.from({ length: 25 }, (_, at) => ({
    masjid: {},
    friday: { masjid: `${at}` },
    savedAt: '2026-01-01T00:00:00.000Z',
  }));
  expect(savedMasjids(saved).map(({ friday }) => friday.masjid)).toEqual(
    saved.slice(5).map(({ friday }) => friday.masjid),
  );
});

test('a saved masjid is known by a name, a place, the address of its times or times that were typed', () => {
  const savedAt = '2026-01-01T00:00:00.000Z';
  const saved = [
    { masjid: {}, savedAt },
    { masjid: { source: damaged.source }, savedAt },
    { masjid: { place: damaged.place }, savedAt },
    { masjid: { iqamah: { isha: { mode: 'after', minutes: 15 } } }, savedAt },
    { masjid: {}, friday: { prayer: 780 }, savedAt },
    { masjid: null, friday: { masjid: 'Noor' }, savedAt },
    { masjid: {}, friday: { masjid: 'Noor' }, savedAt: 'then' },
  ];
  expect(savedMasjids(saved)).toHaveLength(4);
});

test('the masjid of today needs its directory entry and its last day', () => {
  const today = { ...damaged.place, id: 'm1', until: '2026-02-20', friday: { masjid: 'Noor', khutbah: 780 } };
  expect(masjidToday(today)).toStrictEqual({
    id: 'm1',
    name: 'Noor',
    lat: 41.9,
    lng: -87.6,
    website: null,
    until: '2026-02-20',
    masjid: null,
    friday: { masjid: 'Noor', sessions: [{ khutbah: 780, prayer: null, label: '' }] },
  });
  expect(masjidToday({ ...today, id: '' })).toBeNull();
  expect(masjidToday({ ...today, until: '2026-2-5' })).toBeNull();
  expect(masjidToday({ ...today, lat: 91 })).toBeNull();
});
