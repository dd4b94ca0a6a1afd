import { expect, test } from 'vitest';
import { afreshSettings } from '@/core/document/afresh';
import { defaultSettings, type Settings } from '@/core/document/document';
import { migrateSettings } from '@/core/document/migrate';
import { fullSettings } from '@/core/document/sample';
import { methodLine } from '@/core/home/calculation';
import { en } from '@/core/text/en';
import { createI18n } from '@/core/text/i18n';
import { rowChoices } from './choices';
import type { RowsContext } from './rows';
import { findRow, resolveScreen, SCREENS } from './screens';
import { buildSections } from './sections';
import { settingsGroups } from './tab';

const nothing = () => undefined;
const i18n = createI18n();
const now = new Date('2026-03-03T12:00:00Z'); // a Tuesday
const context: RowsContext = { i18n, device: 'phone', now: () => now, collections: [] };
const sections = buildSections(context, {
  openMasjid: nothing,
  openReadingPlan: nothing,
  openAdhanSound: nothing,
  testAdhan: nothing,
  testFajrAdhan: nothing,
});
const london: Settings = {
  ...defaultSettings(),
  setupComplete: true,
  location: { label: 'London', lat: 51.5, lng: -0.12, zone: 'Europe/London' },
};

const idsOn = (section: string, settings = london) =>
  resolveScreen(section, sections, settings)?.groups.map(({ items }) =>
    items.map((item) => ('row' in item ? item.row.id : item.door)),
  );

test('the tab leads to screens on which there is something to see', () => {
  const rows = settingsGroups(london, i18n, now).flatMap((group) => group.rows);
  const screens = rows.flatMap(({ open }) => ('screen' in open ? open.screen : []));
  expect(screens).toEqual(expect.arrayContaining(['adhan', 'calendar', 'display', 'backup', 'about']));
  for (const screen of screens) expect(idsOn(screen)?.flat(), screen).not.toEqual([]);
  expect(rows[0]).toMatchObject({ sub: 'London · Muslim World League · Hanafi', open: { sheet: 'calc' } });
  const [place] = settingsGroups({ ...fullSettings(0), setupComplete: false }, i18n, now)[0].rows;
  expect(place).toMatchObject({ sub: 'Not chosen yet', open: { route: '/location' } });
});

test('the tab names the method and the school as the day’s times do', () => {
  const maliki: Settings = { ...london, method: 'karachi', school: 'maliki' };
  const [place] = settingsGroups(maliki, i18n, now)[0].rows;
  expect(place.sub).toBe('London · Karachi · Standard');
  expect(methodLine(maliki, i18n).method).toBe('Karachi · Standard');
});

test('each name on a screen is that of a row, and each row stands on a screen', () => {
  const named = Object.values(SCREENS).flatMap(({ groups }) =>
    groups.flatMap(({ entries }) => entries.filter((entry) => typeof entry === 'string')),
  );
  const rows = sections.flatMap((section) => section.rows.map(({ id }) => ({ id, section: section.id })));
  const strangers = named.filter((id) => !rows.some((row) => row.id === id));
  expect(strangers, 'in screens.ts, but no row of sections/').toEqual([]);
  // A section without a layout shows all its rows.
  const laidOut = rows.filter(({ section }) => section in SCREENS || section === 'ramadan');
  const homeless = laidOut.filter(({ id }) => !named.includes(id));
  expect(homeless, 'rows that no screen of screens.ts names').toEqual([]);
});

test('a screen gathers rows of several sections, and leaves out what has no use now', () => {
  expect(idsOn('ramadan')).toEqual(idsOn('calendar'));
  expect(idsOn('calendar')?.[1]).toEqual(expect.arrayContaining(['companion', 'taraweeh', 'eidPrayer']));
  expect(idsOn('masjid')?.flat()).not.toContain('iqamahChime'); // only on a TV
  expect(idsOn('masjid')?.flat()).not.toContain('khutbah-2');
  expect(idsOn('masjid', fullSettings(0))?.flat()).toContain('khutbah-2');
  expect(idsOn('hifz')?.flat()).toContain('hifzNewAyahs');
  const byPage: Settings = { ...london, hifz: { ...london.hifz, lessonUnit: 'page' } };
  expect(idsOn('hifz', byPage)?.flat()).not.toContain('hifzNewAyahs');
  expect(idsOn('moon')).toBeUndefined();
  expect(idsOn('constructor')).toBeUndefined();
});

test('to start afresh keeps the hifz and the count of fasts, and nothing else', () => {
  const before = fullSettings();
  const { hifz, fasting, shawwal, ...others } = migrateSettings(
    JSON.parse(JSON.stringify(afreshSettings(before))),
  );
  expect({ hifz, fasting, shawwal }).toEqual({
    hifz: before.hifz,
    fasting: before.fasting,
    shawwal: before.shawwal,
  });
  expect(defaultSettings()).toMatchObject(others);
});

function choicesOf(id: string, settings: Settings) {
  const row = findRow(sections, id);
  const list = row && rowChoices(context, row, settings);
  if (!list) throw new Error(`nothing to choose for ${id}`);
  return list.choices;
}
const marked = (id: string, settings: Settings) =>
  choicesOf(id, settings).flatMap(({ key, selected }) => (selected ? key : []));

test('an adhan can wait as long as there is time to pray on every day of the year', () => {
  const keys = choicesOf('adhan-maghrib', london).map(({ key }) => key);
  expect(keys.slice(0, 4)).toEqual(['off', '0', '5', '10']);
  const late = choicesOf('adhan-maghrib', london)[3].set(london);
  expect(marked('adhan-maghrib', late)).toEqual(['10']);
  const off = choicesOf('adhan-maghrib', late)[0].set(late);
  expect(off.adhan.delayMinutes.maghrib).toBe(10);
  expect(marked('adhan-maghrib', off)).toEqual(['off']);

  const odd = { ...late, adhan: { ...late.adhan, delayMinutes: { ...late.adhan.delayMinutes, maghrib: 7 } } };
  expect(marked('adhan-maghrib', odd)).toEqual([]);
  const nowhere = { ...london, location: { label: 'Nowhere', lat: Number.NaN, lng: 0 } };
  expect(choicesOf('adhan-maghrib', nowhere).map(({ key }) => key)).toEqual(['off', '0']);
});

test('an iqamah is set after the adhan or at a time, and warns when that can not be prayed at', () => {
  const rule = (mode: 'off' | 'at' | 'after', minutes: number): Settings => ({
    ...london,
    masjid: { ...london.masjid, iqamah: { ...london.masjid.iqamah, fajr: { mode, minutes } } },
  });
  const fixed = rule('at', 7 * 60 + 30);
  expect(marked('iqamah-fajr', fixed)).toEqual(['at']);
  expect(choicesOf('iqamah-fajr', fixed).at(-1)).toMatchObject({
    label: 'At 7:30 AM',
    warning: expect.stringContaining('after sunrise today'),
  });
  expect(choicesOf('iqamah-fajr', rule('at', 5 * 60 + 30)).at(-1)?.warning).toBe('');
  expect(choicesOf('iqamah-fajr', fixed)[0].set(fixed).masjid.iqamah.fajr.mode).toBe('off');
  expect(marked('iqamah-fajr', rule('after', 12))).toEqual([]);
  expect(choicesOf('iqamah-fajr', fixed).filter(({ label }) => label in en)).toEqual([]);
});
