import { describe, expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { createFriday, noIqamah } from '@/core/document/masjid-times';
import { applyMasjidRecord, listedAdhanOf, withMasjidFailure, withReadUnderTyped } from './apply';
import { followMasjidAgain, setEidPrayer, setIqamahRule, setJumuahSessions, setTaraweeh } from './marks';
import { type MasjidRecord, parseMasjidRecord } from './record';
import { withAddedMasjid } from './saved';

const URL = 'https://noor.example';
const at = new Date('2026-03-03T09:00:00Z');
const after = (minutes: number) => ({ mode: 'after' as const, minutes });
const noon = { khutbah: 780, prayer: 810, label: '' };

const record = (fields: object = {}): MasjidRecord =>
  parseMasjidRecord({ vendor: 'feed', fetchedAt: at.toISOString(), name: 'Masjid An-Noor', ...fields }) ??
  expect.fail('not a record');

const followed = (fields: object = {}, settings = defaultSettings()) =>
  applyMasjidRecord(settings, URL, record(fields));

test('times read from a site replace those that it gives, and leave the rest', () => {
  const first = followed({
    iqamah: { fajr: after(20), dhuhr: after(15) },
    changes: [{ from: '2026-04-01', prayer: 'fajr', rule: after(30) }],
    jumuah: [noon],
    taraweeh: 1290,
    zone: 'Europe/London',
  });
  const second = followed({ iqamah: { dhuhr: after(10) }, confidence: 'feed', eidPrayer: 480 }, first);
  expect(second.masjid).toMatchObject({
    iqamah: { fajr: after(20), dhuhr: after(10), asr: noIqamah() },
    changes: first.masjid.changes,
    eidPrayer: 480,
    source: { url: URL, name: 'Masjid An-Noor', confidence: 'feed' },
    zone: 'Europe/London',
  });
  expect(second.friday).toEqual(createFriday('Masjid An-Noor', [noon]));
  expect(second.ramadan.taraweeh).toBe(1290);
});

describe('what the user typed', () => {
  const typed = () => {
    const changes: ((settings: Settings) => Settings)[] = [
      (now) => setIqamahRule(now, 'dhuhr', after(5), at),
      (now) => setJumuahSessions(now, [{ ...noon, khutbah: 750 }], at),
      (now) => setEidPrayer(now, 510, at),
      (now) => setTaraweeh(now, 1300, at),
    ];
    return changes.reduce(
      (now, change) => change(now),
      followed({ iqamah: { dhuhr: after(15) }, jumuah: [noon] }),
    );
  };
  const news = {
    iqamah: { dhuhr: after(25), isha: after(10) },
    changes: [{ from: '2026-04-01', prayer: 'dhuhr', rule: after(30) }],
    jumuah: [{ ...noon, khutbah: 770 }],
    eidPrayer: 480,
    taraweeh: 1290,
  };

  test('stays when the site is read again, until the user returns to the masjid’s latest times', () => {
    const read = followed(news, typed());
    expect(read.masjid.iqamah).toMatchObject({ dhuhr: after(5), isha: after(10) });
    expect(read.masjid.changes).toEqual([]);
    expect([read.friday.khutbah, read.masjid.eidPrayer, read.ramadan.taraweeh]).toEqual([750, 510, 1300]);

    const parts = ['dhuhr', 'jumuah', 'eid', 'taraweeh'] as const;
    const back = parts.reduce<Settings>((now, part) => followMasjidAgain(now, part), read);
    expect(back).toStrictEqual({ ...followed(news), masjid: back.masjid });
    expect(back.masjid).toMatchObject({ iqamah: { dhuhr: after(25) }, eidPrayer: 480 });
    expect(back.masjid.changes).toHaveLength(1);
    expect(back.masjid.marks).toBeUndefined();
  });

  test('gives way to a site that is read for the first time', () => {
    const moved = applyMasjidRecord(typed(), 'https://other.example', record(news));
    expect(moved.masjid).toMatchObject({ iqamah: { dhuhr: after(25) }, eidPrayer: 480 });
    expect(moved.masjid.marks).toBeUndefined();
  });
});

test.each([
  ['', 'Masjid An-Noor'],
  ['Our masjid', 'Our masjid'],
])('a masjid named %j is called %j after a reading', (name, expected) => {
  const settings = { ...defaultSettings(), friday: createFriday(name, []) };
  const read = followed({ jumuah: [noon] }, settings);
  expect(read.friday.masjid).toBe(expected);
  const renamed = applyMasjidRecord(read, URL, record({ name: 'Noor Centre', jumuah: [noon] }));
  expect(renamed.friday.masjid).toBe(name || 'Noor Centre');
});

test('the first times read for an added masjid don’t replace the typed ones', () => {
  const draft = {
    name: 'Corner musalla',
    place: null,
    address: '1 High Street',
    shared: true,
    link: URL,
    iqamah: { isha: after(10) },
    jumuah: [],
    facilities: '',
    phone: '',
    relation: null,
    email: '',
  };
  const added = withAddedMasjid(defaultSettings(), draft, at);
  const news = record({ iqamah: { isha: after(20), fajr: after(30) }, jumuah: [noon], taraweeh: 1290 });
  const read = withReadUnderTyped(added, { url: URL, record: news }, at);
  expect(read.masjid).toMatchObject({
    iqamah: { isha: after(10), fajr: after(30) },
    marks: { isha: { rule: after(20) } },
  });
  expect(read.friday).toEqual(createFriday('Corner musalla', [noon]));
  expect(read.ramadan).toBe(added.ramadan);
  const plain = followed();
  expect(withReadUnderTyped(plain, { url: URL, record: news }, at)).toBe(plain);
});

test('the adhan of the site is kept day by day for the prayers that count from it', () => {
  const adhan = [
    { date: '2026-03-01', fajr: 300, isha: 1200 },
    { date: '2026-03-03', fajr: 296, isha: 1203 },
    { date: '2026-09-01', fajr: 250 },
  ];
  const iqamah = { fajr: after(20), isha: { mode: 'at', minutes: 1230 } };
  expect(listedAdhanOf(record({ adhan, iqamah }))).toEqual({
    from: '2026-03-01',
    times: { fajr: [300, null, 296] },
  });
  expect(listedAdhanOf(record({ adhan, iqamah: { isha: iqamah.isha } }))).toBeNull();
});

test('a failure is stored beside the times until the site is read again', () => {
  const settings = followed({ iqamah: { fajr: after(20) } });
  const failed = withMasjidFailure(settings, '<script>', at);
  expect(failed.masjid).toMatchObject({ iqamah: settings.masjid.iqamah, source: { failure: 'network' } });
  expect(followed({ iqamah: { fajr: after(20) } }, failed)).toStrictEqual(settings);
});
