import { expect, test, vi } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { noMasjid } from '@/core/document/masjid';
import { createFriday } from '@/core/document/masjid-times';
import { applyMasjidRecord } from './apply';
import type { DirectoryMasjid } from './directory';
import { disconnectMasjidSource, setIqamahRule } from './marks';
import { type MasjidLookupResult, type MasjidRecord, parseMasjidRecord } from './record';
import { listed } from './sample';
import { withAddedMasjid, withDirectoryDefault, withNoMasjid, withSavedDefault } from './saved';
import { type LookupSite, lookupMasjid, masjidSync } from './sync';

const HOUR = 3_600_000;
const start = new Date('2026-03-03T09:00:00Z');
const later = (hours: number) => new Date(start.getTime() + hours * HOUR);
const site = (name: string) => `https://${name}.example`;
const after = (minutes: number) => ({ mode: 'after' as const, minutes });

const record = (minutes: number, at = start) =>
  parseMasjidRecord({
    vendor: 'feed',
    fetchedAt: at.toISOString(),
    iqamah: { fajr: after(minutes), isha: after(minutes) },
  }) as MasjidRecord;

const choose = (settings: Settings, name: string) => {
  const entry = { id: name, name, lat: 41, lng: -87, website: site(name), jumuah: [] };
  return applyMasjidRecord(withDirectoryDefault(settings, entry, start), site(name), record(10));
};
const isha = ({ masjid }: Pick<Settings, 'masjid'>) => masjid.iqamah.isha.minutes;

test('each masjid in turn, the own one at every start, and no address twice within two hours', async () => {
  const three = choose(choose(choose(defaultSettings(), 'a'), 'b'), 'c');
  const today = { ...three.masjidToday, id: 't', name: 't', lat: 41, lng: -87, website: site('t') };
  const read = { ...noMasjid(), source: { ...three.masjid.source, url: site('t') } } as Settings['masjid'];
  const settings: Settings = {
    ...three,
    masjidToday: { ...today, until: '2026-03-09', masjid: read, friday: null },
  };
  const asked: string[] = [];
  const failing: LookupSite = async (url) => {
    asked.push(url.slice('https://'.length, -'.example'.length));
    return { ok: false, error: 'unreachable' };
  };
  const sync = masjidSync(failing);
  const minutes = async (hour: number) => {
    asked.length = 0;
    for (let minute = 0; minute < 6; minute += 1) await sync.tick(settings, later(hour + minute / 60));
    return asked.join('');
  };
  expect(await minutes(1)).toBe('c');
  expect(await minutes(19)).toBe('');
  expect(await minutes(20)).toBe('ctab');
  expect(await minutes(21)).toBe('');
  expect(await minutes(22.5)).toBe('ctab');
});

test('a private place is never asked for', async () => {
  const chosen = choose(defaultSettings(), 'a');
  const added = { at: start.toISOString(), shared: false, submission: null };
  const own = { ...chosen, masjid: { ...chosen.masjid, place: null, added } };
  const both = { ...own, savedMasjids: withSavedDefault(own, start).savedMasjids };
  expect(masjidSync(vi.fn()).due(both, later(100))).toBeNull();
});

test('a masjid that was chosen without a network gets its times later, except those typed meanwhile', async () => {
  const entry = { id: 'a', name: 'a', lat: 41, lng: -87, website: site('a'), jumuah: [] };
  const chosen = setIqamahRule(
    withDirectoryDefault(defaultSettings(), entry, start),
    'fajr',
    after(5),
    start,
  );
  const answers: MasjidLookupResult[] = [
    { ok: false, error: 'network' },
    { ok: true, record: record(10) },
  ];
  const sync = masjidSync(async () => answers.shift() ?? expect.fail('asked too often'));
  expect((await sync.tick(chosen, later(1)))?.(chosen)).toBe(chosen);
  expect(await sync.tick(chosen, later(2))).toBeNull();
  const read = (await sync.tick(chosen, later(3)))?.(chosen) ?? chosen;
  expect(read.masjid.iqamah).toMatchObject({ fajr: after(5), isha: after(10) });
  expect(await sync.tick(read, later(6))).toBeNull();
});

test('a site without iqamahs whose address the user removed is left alone until they choose it again', () => {
  const own = choose(defaultSettings(), 'a');
  const removed = disconnectMasjidSource({ ...own, masjid: { ...own.masjid, iqamah: noMasjid().iqamah } });
  const due = (settings: Settings) => masjidSync(vi.fn()).due(settings, later(100));
  expect(due(removed)).toBeNull();
  // As phones stored it before the app kept the removed address.
  const { removedSite: _, ...masjid } = disconnectMasjidSource(own).masjid;
  expect(due({ ...own, masjid })).toBeNull();
  const entry = { id: 'a', name: 'a', lat: 41, lng: -87, website: site('a'), jumuah: [] };
  expect(due(withDirectoryDefault(removed, entry, start))?.url).toBe(site('a'));
});

/** The sync has asked for the user's masjid, and the answer is on its way. */
async function answered(settings: Settings, answer: MasjidLookupResult, now = later(1)) {
  const change = await masjidSync(async () => answer).tick(settings, now);
  return (meanwhile: Settings) => change?.(meanwhile) ?? meanwhile;
}

test('a late answer keeps what was typed meanwhile, and never lands on another masjid', async () => {
  const settings = choose(defaultSettings(), 'a');
  const arrive = await answered(settings, { ok: true, record: record(25, later(1)) });
  expect(isha(arrive(settings))).toBe(25);
  expect(isha(arrive(setIqamahRule(settings, 'isha', after(5), start)))).toBe(5);
  const other = choose(settings, 'b');
  expect(arrive(other)).toBe(other);
  const removed = disconnectMasjidSource(settings);
  expect(arrive(removed)).toBe(removed);

  const fail = await answered(settings, { ok: false, error: 'nothing-found' });
  expect(fail(settings).masjid.source).toMatchObject({ failure: 'nothing-found' });
  expect(fail(other)).toBe(other);
});

test('older times don’t replace newer ones, unless those are from the future', async () => {
  const settings = choose(defaultSettings(), 'a');
  const old = { ok: true, record: record(25, later(-48)) } as const;
  const arrive = await answered(settings, old);
  expect(arrive(settings)).toBe(settings);
  const source = { ...settings.masjid.source, fetchedAt: later(9999).toISOString() };
  const future = { ...settings, masjid: { ...settings.masjid, source } } as Settings;
  expect(isha((await answered(future, old))(future))).toBe(25);
});

test('saved masjids and the one of today get their times, too', async () => {
  const two = choose(choose(defaultSettings(), 'a'), 'b');
  const masjid = { ...two.masjid, source: { ...two.masjid.source, url: site('t') } } as Settings['masjid'];
  const place = { id: 't', name: 'Today', lat: 41, lng: -87, website: site('t') };
  const friday = { masjid: 'Today', sessions: [{ khutbah: 780, prayer: null, label: '' }] };
  let settings: Settings = { ...two, masjidToday: { ...place, until: '2026-03-09', masjid, friday } };
  const sync = masjidSync(async () => ({ ok: true, record: record(25, later(21)) }));
  for (let minute = 0; minute < 3; minute += 1) {
    settings = (await sync.tick(settings, later(21 + minute / 60)))?.(settings) ?? settings;
  }
  const { masjidToday: today, savedMasjids } = settings;
  expect([settings, today, savedMasjids[0]].map((each) => each && isha(each as Settings))).toEqual([
    25, 25, 25,
  ]);
  expect(today?.friday).toBe(friday);
  expect(savedMasjids[0].friday).toEqual(createFriday('a', []));
});

const unlisted = async () => null;

test('the times of a typed address go into the settings as they are when the answer comes', async () => {
  const settings = { ...defaultSettings(), masjid: { ...noMasjid(), zone: 'Asia/Karachi' } };
  const lookup = vi.fn<LookupSite>(async () => ({ ok: true, record: record(25) }));
  const read = await lookupMasjid('noor.example', settings, start, lookup, unlisted);
  if (!read.ok) return expect.fail(read.error);
  const changed = read.apply({ ...settings, friday: createFriday('Ours', []) });
  expect(changed).toMatchObject({ friday: { masjid: 'Ours' }, masjid: { source: { url: site('noor') } } });
  expect(changed.masjid.zone).toBeUndefined();
  expect(await lookupMasjid('our masjid', settings, start, lookup, unlisted)).toEqual({
    ok: false,
    error: 'bad-url',
  });
  expect(lookup).toHaveBeenCalledTimes(1);
});

/** The settings after the user has typed the address of a site, whose masjid may be listed. */
async function typedSite(settings: Settings, name: string, entry: DirectoryMasjid | null = null) {
  const lookup: LookupSite = async () => ({ ok: true, record: record(25) });
  const read = await lookupMasjid(`${name}.example`, settings, start, lookup, async () => entry);
  return read.ok ? read.apply(settings) : expect.fail(read.error);
}
const names = ({ friday, savedMasjids }: Settings) =>
  [friday.masjid, ...savedMasjids.map((saved) => saved.friday.masjid)].join(' ');

test('the address of a masjid that was followed before brings it back with the typed times', async () => {
  const chosen = setIqamahRule(choose(defaultSettings(), 'a'), 'isha', after(5), start);
  const linked = setIqamahRule(await typedSite(defaultSettings(), 'a'), 'isha', after(5), start);
  for (const own of [chosen, linked, disconnectMasjidSource(chosen), disconnectMasjidSource(linked)]) {
    const back = await typedSite(withNoMasjid(own, start), 'a');
    expect(isha(back)).toBe(5);
    expect(back.masjid.source?.url).toBe(site('a'));
    expect(back.savedMasjids).toEqual([]);
  }
});

test('the address of another listed masjid leaves the own one whole, and another page of it changes its times', async () => {
  const own = setIqamahRule(choose(defaultSettings(), 'a'), 'isha', after(5), start);
  const other = await typedSite(own, 'b', listed('b', { name: 'b' }));
  expect(names(other)).toBe('b a');
  expect([isha(other), isha(other.savedMasjids[0]), other.masjid.place?.id]).toEqual([25, 5, 'b']);
  const page = await typedSite(own, 'page');
  expect(names(page)).toBe('a');
  expect([isha(page), page.masjid.place?.id]).toEqual([25, 'a']);
});

test('a masjid that is known only by its address is still that masjid once the address was removed', async () => {
  const linked = setIqamahRule(await typedSite(defaultSettings(), 'a'), 'isha', after(5), start);
  const own = disconnectMasjidSource(linked);
  const other = await typedSite(own, 'b', listed('b'));
  expect([isha(other), isha(other.savedMasjids[0])]).toEqual([25, 5]);
  const entry = { id: 'a', name: 'a', lat: 41, lng: -87, website: site('a'), jumuah: [] };
  const chosen = withDirectoryDefault(own, entry, start);
  expect([isha(chosen), chosen.savedMasjids]).toEqual([5, []]);
});

test('what was typed for an added masjid holds against the site whose address is typed later', async () => {
  const place = { lat: 41, lng: -87 };
  const form = { name: 'Corner', place, address: '', shared: true, link: null, iqamah: { isha: after(5) } };
  const rest = { jumuah: [], facilities: '', phone: '', relation: null, email: '' };
  const added = withAddedMasjid(defaultSettings(), { ...form, ...rest }, start);
  const read = await typedSite(added, 'b', listed('b'));
  expect([names(read), isha(read), read.masjid.marks?.isha?.rule]).toEqual(['Corner', 5, after(25)]);
  const again = await typedSite(disconnectMasjidSource(read), 'b');
  expect(Object.keys(again.masjid.marks ?? {})).toEqual(['isha']); // the others follow the site as before
  const corrected = await typedSite(disconnectMasjidSource(read), 'a', listed('a'));
  expect([names(corrected), isha(corrected)]).toEqual(['Corner', 5]);
});
