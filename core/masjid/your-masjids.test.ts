import { expect, test } from 'vitest';
import type { Settings } from '@/core/document/document';
import { masjidToday } from '@/core/document/masjid';
import { createI18n } from '@/core/text/i18n';
import { masjidSiteName } from './apply';
import {
  directoryChoice,
  timesOf,
  withDefaultRead,
  withDirectoryToday,
  withLinkedDefault,
  withSavedToday,
  withTodayRead,
} from './follow';
import { setIqamahRule } from './marks';
import { type PageTarget, pageTarget } from './page-target';
import { after, directoryOf, inLondon, listed, recordOf } from './sample';
import { withAddedMasjid, withDirectoryDefault, withNoMasjid } from './saved';
import { yourMasjids } from './your-masjids';

const i18n = createI18n();
const now = new Date('2026-03-03T09:00:00Z');
const [noor, huda, salam] = ['noor', 'huda', 'salam'].map((id) => listed(id, { jumuah: [810, 765] }));
const read = (id: string, minutes: number) => ({
  url: `https://${id}.example`,
  record: recordOf({ name: id, iqamah: { isha: after(minutes) } }),
});
const choose = (settings: Settings, ...entries: ReturnType<typeof listed>[]) =>
  entries.reduce(
    (last, entry, n) => withDirectoryDefault(last, directoryChoice(entry), new Date(now.getTime() + n)),
    settings,
  );

/** Each masjid by its name, with a star at the one whose times hold. */
const rows = (settings: Settings) =>
  yourMasjids(settings, now).map(({ kind, name, isToday }) => `${kind} ${name}${isToday ? '*' : ''}`);

test('the own masjid comes first, then the one of today, then those of before', () => {
  const three = choose(inLondon(), salam, huda, noor);
  expect(rows(three)).toEqual(['default Masjid noor*', 'saved Masjid huda', 'saved Masjid salam']);
  const visiting = withDirectoryToday(three, listed('qadr'), now);
  expect(rows(visiting)).toEqual([
    'default Masjid noor',
    'today Masjid qadr*',
    'saved Masjid huda',
    'saved Masjid salam',
  ]);
  const again = withSavedToday(three, 'id:salam', now);
  expect(rows(again)).toEqual(['default Masjid noor', 'saved Masjid huda', 'saved Masjid salam*']);
  expect(again.masjidToday).toMatchObject({
    until: '2026-03-03',
    friday: { sessions: [{ prayer: 765 }, { prayer: 810 }] },
  });
  const known = withTodayRead(again, salam, read('salam', 10));
  expect(yourMasjids(known, now)[2].masjid.iqamah.isha).toEqual(after(10));
  expect(rows(inLondon())).toEqual([]);
  expect(withDirectoryToday(three, listed('x', { lat: null }), now)).toBe(three);
});

test('a page still finds its masjid after its key has changed', () => {
  const pack = directoryOf(noor, huda);
  const shown = (settings: Settings, address: { key?: string; id?: string }) =>
    pageTarget(settings, pack, address, now, i18n);
  const settings = choose(inLondon(), huda, noor);
  expect(shown(settings, { id: 'noor' })).toMatchObject({ kind: 'default', key: 'id:noor', entry: noor });
  expect(shown(settings, { key: 'id:huda' })).toMatchObject({
    kind: 'saved',
    website: 'https://huda.example',
  });
  expect(shown(inLondon(), { key: 'id:huda' })).toMatchObject<Partial<PageTarget>>({
    kind: 'directory',
    own: null,
  });
  expect(shown(settings, { id: 'gone' })).toBeNull();
  expect(shown(settings, {})).toBeNull();

  const draft = {
    name: 'Corner',
    place: null,
    address: 'High Street',
    shared: true,
    link: 'https://corner.example',
    iqamah: {},
    jumuah: [],
    facilities: '',
    phone: '',
    relation: null,
    email: '',
  };
  const added = withAddedMasjid(settings, draft, now);
  const { key } = yourMasjids(added, now)[0];
  const after = withDefaultRead(added, key, read('corner', 10), now);
  expect(yourMasjids(after, now)[0].key).not.toBe(key);
  expect(shown(after, { key })).toMatchObject({ kind: 'default', name: 'Corner' });

  // Followed before by the same address, it isn't listed twice.
  const before = choose(withLinkedDefault(inLondon(), read('corner', 10), now), noor);
  expect(rows(before)).toEqual(['default Masjid noor*', 'saved corner']);
  const again = withDefaultRead(withAddedMasjid(before, draft, now), key, read('corner', 10), now);
  expect(rows(again)).toEqual(['default Corner*', 'saved Masjid noor']);
  expect(rows(withLinkedDefault(again, read('corner', 10), now, listed('corner')))).toEqual(rows(again));
});

test('a masjid has a page even if only times were typed for it', () => {
  const unnamed = setIqamahRule(inLondon(), 'isha', after(15), now);
  const { key } = yourMasjids(unnamed, now)[0];
  expect(pageTarget(unnamed, null, { key }, now, i18n)).toMatchObject({
    kind: 'default',
    name: 'Your masjid',
  });
  expect(yourMasjids(withNoMasjid(unnamed, now), now)).toMatchObject([{ kind: 'saved', key }]);
});

test('a masjid followed by its address is the one of the directory', () => {
  const pack = directoryOf(noor, huda);
  const linked = withLinkedDefault(inLondon(), read('noor', 10), now);
  const page = (settings: Settings) => pageTarget(settings, pack, { id: 'noor' }, now, i18n);
  expect(page(linked)).toMatchObject({ kind: 'default', entry: noor });
  // Where it was followed with the directory at hand, it has its place at once.
  expect(withLinkedDefault(inLondon(), read('noor', 10), now, noor).masjid.place).toMatchObject({
    id: 'noor',
  });
  expect(rows(withLinkedDefault(choose(inLondon(), noor), read('noor', 10), now))).toEqual([
    'default Masjid noor*',
  ]);

  const left = choose(linked, huda);
  const target = page(left);
  expect(target).toMatchObject({ kind: 'saved', point: { lat: noor.lat } });
  expect(withSavedToday(left, target?.key ?? '', now)).toBe(left);
  const visiting = withSavedToday(left, target?.key ?? '', now, noor);
  expect(rows(visiting)).toEqual(['default Masjid huda', 'saved noor*']);
});

test('times that come late are dropped if the user has another masjid by then', () => {
  const settings = withDirectoryToday(choose(inLondon(), noor), huda, now);
  expect(withDefaultRead(settings, 'id:huda', read('huda', 10), now)).toBe(settings);
  expect(withTodayRead(settings, noor, read('noor', 10))).toBe(settings);

  const today = withTodayRead(settings, huda, read('huda', 10)).masjidToday;
  expect(today?.masjid).toMatchObject({
    iqamah: { isha: after(10) },
    source: { url: 'https://huda.example' },
  });
  expect(today?.friday).toBe(settings.masjidToday?.friday);
});

test('a name longer than the settings hold is the same for the directory, the site and the day', () => {
  const name = 'Islamic Society of North London and the Lea Valley';
  const long = listed('long', { name, jumuah: [810] });
  const site = { url: 'https://long.example', record: recordOf({ name, jumuah: [{ khutbah: 780 }] }) };
  const { masjidToday: visited } = withTodayRead(withDirectoryToday(inLondon(), long, now), long, site);
  expect(masjidToday(visited)).toEqual(visited);
  expect(masjidSiteName(timesOf(long, site, inLondon()).masjid, name)).toBe('');
});

test('a masjid followed again by its address has the times that were typed for it', () => {
  const linked = withLinkedDefault(inLondon(), read('noor', 10), now);
  expect(linked.friday.masjid).toBe('noor');
  const typed = setIqamahRule(linked, 'isha', after(5), now);
  const other = withLinkedDefault(typed, read('huda', 20), now);
  expect(other).toMatchObject({ friday: { masjid: 'huda' }, savedMasjids: [{ friday: { masjid: 'noor' } }] });

  const back = withLinkedDefault(other, read('noor', 30), now);
  expect(back.masjid).toMatchObject({ iqamah: { isha: after(5) }, marks: { isha: { rule: after(30) } } });
  expect(back.savedMasjids.map(({ friday }) => friday.masjid)).toEqual(['huda']);
  expect(withLinkedDefault(back, read('noor', 30), now)).toStrictEqual(back);
});
