import { expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { masjidOf, noMasjid } from '@/core/document/masjid';
import { savedMasjidKey } from './in-force';
import { setIqamahRule } from './marks';
import {
  type DirectoryChoice,
  type MasjidAddDraft,
  masjidUndo,
  withAddedMasjid,
  withDefaultFromSaved,
  withDirectoryDefault,
  withMasjidSubmission,
  withNoMasjid,
  withSavedDefault,
} from './saved';

const at = new Date('2026-02-16T09:00:00.000Z');
const noon = { khutbah: null, prayer: 780, label: '' };
const entry = (id: string, fields: Partial<DirectoryChoice> = {}): DirectoryChoice => ({
  id,
  name: `Masjid ${id}`,
  lat: 41,
  lng: -87,
  website: null,
  jumuah: [noon],
  ...fields,
});
const withChime = (settings: Settings, chimeMinutes: 0 | 20): Settings => ({
  ...settings,
  masjid: { ...settings.masjid, chimeMinutes },
});
const keys = ({ savedMasjids }: Settings) => savedMasjids.map(savedMasjidKey);

test('a masjid given up comes back with everything typed for it', () => {
  const first = setIqamahRule(
    withDirectoryDefault(defaultSettings(), entry('a', { zone: 'America/Chicago' }), at),
    ...(['isha', { mode: 'after', minutes: 15 }, at] as const),
  );
  const second = withChime(withDirectoryDefault(first, entry('b'), at), 20);
  expect(second.masjid.iqamah).toEqual(noMasjid().iqamah);
  expect(second.friday).toEqual({ masjid: 'Masjid b', sessions: [noon], khutbah: null, prayer: 780 });
  expect(keys(second)).toEqual(['id:a']);

  const back = withDirectoryDefault(second, entry('a'), at);
  expect(back.masjid).toStrictEqual({ ...first.masjid, chimeMinutes: 20 });
  expect(back.friday).toEqual(first.friday);
  expect(keys(back)).toEqual(['id:b']);
  expect(withDefaultFromSaved(second, 'id:a', at)).toStrictEqual(back);
  expect(withDefaultFromSaved(second, 'id:c', at)).toBe(second);
});

test('taraweeh is the time of one masjid, or of the first that the user follows', () => {
  const typed: Settings = { ...defaultSettings(), ramadan: { taraweeh: 1185, quranGoal: false } };
  const first = withDirectoryDefault(typed, entry('a'), at);
  const second = withDirectoryDefault(first, entry('b'), at);
  const back = withDirectoryDefault(second, entry('a'), at);
  expect([first, second, back].map(({ ramadan }) => ramadan.taraweeh)).toEqual([1185, null, 1185]);
});

test('the saved list has one entry for each masjid, the latest last, twenty at most', () => {
  const empty = withChime(defaultSettings(), 0);
  expect(withSavedDefault(empty, at)).toBe(empty);
  let settings = defaultSettings();
  for (let i = 0; i < 22; i += 1) settings = withDirectoryDefault(settings, entry(`m${i}`), at);
  expect(keys(settings)).toEqual(Array.from({ length: 20 }, (_, i) => `id:m${i + 1}`));
  expect(keys(withSavedDefault(withSavedDefault(settings, at), at)).slice(-2)).toEqual(['id:m20', 'id:m21']);
});

test('a masjid followed by its web address is recognised in the directory', () => {
  const website = 'https://noor.example';
  // As people type and paste it.
  const source = { url: 'http://www.Noor.example/', vendor: 'page', fetchedAt: at.toISOString() };
  const linked = {
    ...defaultSettings(),
    masjid: masjidOf({ source, iqamah: { asr: { mode: 'after', minutes: 5 } } }),
  };
  const found = withDirectoryDefault(linked, entry('a', { website, zone: 'America/Chicago' }), at);
  expect(found.masjid).toStrictEqual({
    ...linked.masjid,
    place: { id: 'a', name: 'Masjid a', lat: 41, lng: -87, website },
    zone: 'America/Chicago',
  });
  expect(found.savedMasjids).toEqual([]);
  const away = withDirectoryDefault(linked, entry('b'), at);
  const back = withDirectoryDefault(away, entry('a', { website }), at);
  expect(back.masjid).toMatchObject({ iqamah: { asr: { minutes: 5 } }, place: { id: 'a' } });
  expect(keys(back)).toEqual(['id:b']);

  const unplaced = withDirectoryDefault(found, entry('a', { website, lat: null, lng: null }), at).masjid;
  expect(unplaced).toMatchObject({
    place: null,
    unplaced: { id: 'a', website },
    source: linked.masjid.source,
  });
});

const form: MasjidAddDraft = {
  name: ` ${'Noor '.repeat(10)}`,
  place: { lat: 41, lng: -87 },
  address: ' 1 Park Row ',
  shared: true,
  link: 'noor.example',
  iqamah: { isha: { mode: 'after', minutes: 120 }, asr: { mode: 'after', minutes: 10 } },
  jumuah: [noon, { khutbah: 700, prayer: null, label: 'First' }],
  facilities: 'wp',
  phone: ' ',
  relation: 'pray',
  email: '',
};

test('an added masjid keeps what the form tells of it, and the id that the directory gives it', () => {
  const settings = withAddedMasjid(defaultSettings(), form, at);
  expect(settings.friday.khutbah).toBe(700);
  expect(settings.masjid).toStrictEqual({
    ...noMasjid(),
    iqamah: { ...noMasjid().iqamah, asr: { mode: 'after', minutes: 10 } },
    place: { id: null, name: settings.friday.masjid, lat: 41, lng: -87, website: null },
    added: {
      at: at.toISOString(),
      shared: true,
      submission: null,
      address: '1 Park Row',
      link: 'noor.example',
      facilities: 'wp',
      relation: 'pray',
    },
  });
  expect(masjidOf(settings.masjid)).toStrictEqual(settings.masjid);

  const sent = withMasjidSubmission(settings, 's1');
  expect(sent.masjid.added?.submission).toBe('s1');
  expect(withMasjidSubmission(sent, 's1')).toBe(sent);
  const secret = withAddedMasjid(defaultSettings(), { ...form, shared: false, place: null }, at);
  expect(secret.masjid.place).toBeNull();
  expect(withMasjidSubmission(secret, 's1')).toBe(secret);
});

test('having no masjid can be undone, whatever else has changed since', () => {
  const before = withDirectoryDefault(
    withDirectoryDefault(defaultSettings(), entry('a'), at),
    ...([entry('b'), at] as const),
  );
  const none = withNoMasjid(before, at);
  expect([none.friday.masjid, keys(none)]).toEqual(['', ['id:a', 'id:b']]);
  const later = { ...withChime(none, 20), school: 'shafii' as const };
  expect(masjidUndo(before)(later)).toStrictEqual({ ...withChime(before, 20), school: 'shafii' });
});
