import { describe, expect, test } from 'vitest';
import type { Settings } from '@/core/document/document';
import { createI18n } from '@/core/text/i18n';
import { parseMasjidPack, readMasjid } from './directory';
import { originOf } from './distance';
import { directoryChoice, withDefaultRead, withDirectoryToday, withSavedToday } from './follow';
import { setIqamahRule } from './marks';
import { nearView } from './near-view';
import { pageTarget } from './page-target';
import { masjidPageView, reportMail } from './page-view';
import { after, at, inLondon, recordOf } from './sample';
import { withAddedMasjid, withDirectoryDefault, withNoMasjid } from './saved';
import { forTodayText, yoursView } from './your-masjids-view';

const i18n = createI18n('en-GB', undefined, { clock: '24' });
const now = new Date('2026-03-03T09:00:00Z');
const row = (id: string, lat: number | null, rest: unknown[] = []) => [
  id,
  `Masjid ${id}`,
  lat,
  -0.1278,
  'London',
  'England',
  'GB',
  `${id}.example`,
  's',
  [780],
  1,
  null,
  ...rest,
];
const pack = parseMasjidPack({
  version: 1,
  generatedAt: '2026-01-15',
  licences: ['Invented masjids'],
  masjids: [row('noor', 51.5174), row('huda', 51.6, ['bohra', 'musalla']), row('lost', null)],
});
const [noor, huda] = pack?.rows.map(readMasjid) ?? [];

const iqamah = { fajr: after(20), dhuhr: at(795), isha: at(1230) };
const choose = (settings: Settings, entry = noor) =>
  withDefaultRead(
    withDirectoryDefault(settings, directoryChoice(entry), now),
    `id:${entry.id}`,
    { url: entry.website ?? '', record: recordOf({ name: entry.name, iqamah }) },
    now,
  );
const yours = (settings: Settings) => yoursView(now, settings, i18n, pack, originOf(null, settings));

describe('the masjids that the user follows', () => {
  test('one alone', () => {
    expect(yours(choose(inLondon()))).toMatchObject({
      title: 'Your masjid',
      own: {
        name: 'Masjid noor',
        badge: 'Default · today',
        place: 'London, England · 1.1 km',
        lead: 'Dhuhr iqamah 13:15',
        away: '',
        unsent: false,
        label: 'Masjid noor. Dhuhr iqamah 13:15. 1.1 km',
      },
      others: [],
    });
  });

  test('another one for today, which can be ended', () => {
    const two = choose(choose(inLondon()), huda);
    expect(yours(two).others).toMatchObject([{ key: 'id:noor', today: { on: false, label: 'For today' } }]);
    const visiting = yours(withSavedToday(two, 'id:noor', now));
    expect(visiting).toMatchObject({
      title: 'Your masjids',
      own: { badge: 'Default' },
      others: [{ today: { on: true, label: 'Today’s masjid' } }],
    });
    const told = (settings: Settings) => forTodayText(settings, 'Masjid noor', i18n);
    expect(told(two)).toBe('Masjid noor for today; Masjid huda stays your default');
    expect(told(withNoMasjid(two, now))).toBe('Masjid noor for today');
    expect(yours(withNoMasjid(two, now))).toMatchObject({
      own: null,
      others: [{ today: null }, { today: null }],
    });
  });

  test('one out of reach says why its times are gone from the home', () => {
    const location = { label: 'Paris', lat: 48.85, lng: 2.35, zone: 'Europe/Paris' };
    const away = { ...choose(inLondon()), location, followLocation: true };
    expect(yours(away).own).toMatchObject({ badge: 'Default', away: expect.stringContaining('345 km away') });
  });
});

describe('the directory', () => {
  const near = (settings: Settings, query = '') =>
    nearView(now, settings, i18n, pack, originOf(null, settings), { query, on: [] });

  test('has what is around, without the masjids already followed', () => {
    const view = near(inLondon());
    expect(view.rows.map(({ line, distance }) => [line, distance])).toEqual([
      ['Times not read yet · London, England', '1.1 km'],
      ['Times not read yet · London, England · Musalla · Bohra', '10 km'],
    ]);
    expect(view.note).toContain('Distance from London.');
    expect(view.credit).toBe('Directory: 3 masjids. Invented masjids.');
    const followed = choose(inLondon());
    expect(near(followed).rows.map(({ id }) => id)).toEqual(['huda']);
    expect(near(followed, 'noor').rows).toMatchObject([{ id: 'noor', line: /^Dhuhr iqamah/ }]);
  });

  test.each([
    ['a search', inLondon(), 'lost', 'Found · 1', ''],
    ['a search in vain', inLondon(), 'xyz', 'Found · 0', 'Nothing found.'],
    [
      'nothing around',
      inLondon({ location: { label: '', lat: 0, lng: 0 } }),
      '',
      'Near you',
      /within 100 km/,
    ],
    ['no place yet', inLondon({ setupComplete: false }), '', 'Near you', ''],
  ])('says how it stands after %s', (_, settings, query, title, empty) => {
    const view = near(settings, query);
    expect(view.title).toBe(title);
    expect(view.empty).toEqual(typeof empty === 'string' ? empty : expect.stringMatching(empty));
  });

  test('counts nothing found before it has come', () => {
    const origin = originOf(null, inLondon());
    const view = nearView(now, inLondon(), i18n, null, origin, { query: 'noor', on: [] });
    expect(view).toMatchObject({ title: 'Near you', empty: '' });
  });
});

describe('the page of a masjid', () => {
  const page = (settings: Settings, key: string) => {
    const target = pageTarget(settings, pack, { key }, now, i18n) ?? expect.fail('no masjid');
    return masjidPageView(now, settings, i18n, target, target.own, pack, originOf(null, settings));
  };

  test('of the own one: what was typed, and what could be', () => {
    const typed = setIqamahRule(choose(inLondon()), 'isha', at(300), now);
    const { rows, source, canRead, links } = page(typed, 'id:noor');
    expect(rows?.map(({ spoken, missing }) => [spoken, missing])).toEqual([
      [expect.stringMatching(/^Fajr 05:\d\d$/), '– Not read · Add it'],
      ['Dhuhr 13:15', '– Not read · Add it'],
      ['Asr Not read', '– Not read · Add it'],
      ['Maghrib Not read', '– Not read · Add it'],
      ['Isha 05:00, not used today, yours', '– Not read · Add it'],
    ]);
    expect(source?.text).toContain('Isha set by you');
    expect(canRead).toBe(false);
    expect(links).toMatchObject({ call: null, website: 'https://noor.example' });
  });

  test('of one that only the directory knows, and of one for today that was not read', () => {
    const settings = inLondon();
    expect(page(settings, 'id:huda')).toMatchObject({
      rows: null,
      source: null,
      canRead: false,
      doc: null,
      jumuah: 'Jumu’ah 13:00',
      place: 'London, England · 10 km',
    });
    const today = withDirectoryToday(settings, huda, now);
    expect(page(today, 'id:huda')).toMatchObject({ canRead: true, jumuah: 'Prayer 13:00' });
  });

  test('of an added one, which can be called', () => {
    const told = {
      address: '1 High Street',
      shared: true,
      link: 'corner.example',
      facilities: '',
      email: '',
    };
    const draft = { name: 'Corner', place: null, ...told, phone: '+44 (0)20 123', relation: null };
    const added = withAddedMasjid(inLondon(), { ...draft, iqamah: {}, jumuah: [] }, now);
    expect(page(added, `added:${now.toISOString()}`)).toMatchObject({
      place: '1 High Street · not on the map yet · added by you, not sent yet',
      links: { directions: null, call: 'tel:+44020123', website: 'https://corner.example' },
      canRead: true,
    });
  });

  test('a report reaches the mailbox whole', () => {
    const mail = new URL(reportMail('A & B', 'Masjid: Noor?\n50%'));
    expect([mail.searchParams.get('subject'), mail.searchParams.get('body')]).toEqual([
      'A & B',
      'Masjid: Noor?\n50%',
    ]);
  });
});

test('a directory with any part missing or of another kind breaks no screen', () => {
  const told = { version: 1, generatedAt: '2026-01-15', licences: ['x'], masjids: [row('noor', 51.5)] };
  const [whole] = told.masjids;
  const others = [undefined, null, true, -7, 1e300, '', 'x '.repeat(5000), [], [null], {}, { a: 1 }];
  const directories = others.flatMap((other) => [
    ...Object.keys(told).map((field) => ({ ...told, [field]: other })),
    ...whole.map((_, at) => ({ ...told, masjids: [whole.with(at, other as never)] })),
  ]);
  const settings = inLondon();
  const origin = originOf(null, settings);
  const seen = directories.flatMap((directory) => {
    const found = parseMasjidPack(directory);
    if (!found) return [];
    const { rows } = nearView(now, settings, i18n, found, origin, { query: '', on: [] });
    const pages = found.rows.map(([id]) => {
      const target = pageTarget(settings, found, { id }, now, i18n);
      return [target?.name, target && masjidPageView(now, settings, i18n, target, null, found, origin)];
    });
    return [JSON.stringify([rows.map(({ id: _, ...shown }) => shown), pages])];
  });
  expect(seen.length).toBeGreaterThan(100);
  expect(seen.filter((text) => text.length > 2000 || /NaN|Infinity|Invalid/.test(text))).toEqual([]);
});
