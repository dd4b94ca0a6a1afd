import { expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { fullSettings } from '@/core/document/sample';
import { createI18n } from '@/core/text/i18n';
import type { RowsContext } from './rows';
import { createSiteImport } from './site-import';

const context: RowsContext = {
  i18n: createI18n(),
  device: 'phone',
  now: () => new Date('2026-03-03T12:00:00Z'),
  collections: [],
};

/** Settings, and a masjid service that answers when `answer` is called. */
function setUp(settings: Settings = defaultSettings()) {
  const state = { settings, said: '', refuses: false };
  const waiting = new Map<string, (error?: string) => Promise<void>>();
  const read = createSiteImport({
    say: (text) => {
      state.said = text;
    },
    save: (change) => {
      if (!state.refuses) state.settings = change(state.settings);
      return !state.refuses;
    },
    readSite: (address) =>
      new Promise((resolve) => {
        waiting.set(address, async (error) => {
          resolve(
            error
              ? { ok: false, error }
              : { ok: true, warnings: [], apply: (now) => withMasjid(now, address) },
          );
          await new Promise((next) => setTimeout(next));
        });
      }),
  });
  const type = (address: string) => void read(address, state.settings, context);
  const answer = (address: string, error?: string) => waiting.get(address)?.(error);
  return { state, type, answer };
}

const withMasjid = (settings: Settings, url: string): Settings => ({
  ...settings,
  masjid: {
    ...settings.masjid,
    iqamah: { ...settings.masjid.iqamah, fajr: { mode: 'at', minutes: 330 } },
    source: { url, vendor: 'ics', name: 'Noor', fetchedAt: '2026-03-03T12:00:00Z', confidence: 'feed' },
  },
});

test('the times of the site come into the settings of that moment', async () => {
  const { state, type, answer } = setUp();
  type('https://noor.example/times');
  expect(state.said).toBe('Asking noor.example…');
  state.settings = {
    ...state.settings,
    hijriAtMaghrib: true,
    friday: { ...state.settings.friday, masjid: 'An-Noor' },
  };
  await answer('https://noor.example/times');
  expect(state.said).toBe('Imported from Noor: 1 iqamah times, 0 Jumu’ah.');
  expect(state.settings).toMatchObject({ hijriAtMaghrib: true, masjid: { source: { name: 'Noor' } } });
});

test('a late answer never takes the place of a newer choice', async () => {
  const { state, type, answer } = setUp();
  type('a.example');
  type('b.example');
  await answer('b.example');
  await answer('a.example');
  expect(state.settings.masjid.source?.url).toBe('b.example');

  type('c.example');
  type('');
  await answer('c.example');
  expect(state.settings.masjid.source).toBeNull();

  type('d.example');
  const { masjid, friday } = fullSettings(0);
  state.settings = { ...state.settings, masjid, friday }; // the user chose another masjid from the directory
  await answer('d.example');
  expect(state.settings.masjid).toBe(masjid);
});

test('what went wrong is told, and nothing changes', async () => {
  const { state, type, answer } = setUp();
  const before = state.settings;
  for (const [error, text] of [
    ['bad-url', 'That doesn’t look like a web address. Try the masjid’s website, like yourmasjid.org.'],
    ['network', 'Velmo could not reach its masjid service. Check this phone is online, then try again.'],
    ['teapot', 'Velmo could not reach its masjid service. Check this phone is online, then try again.'],
  ]) {
    type('noor');
    await answer('noor', error);
    expect(state.said).toBe(text);
  }
  state.refuses = true;
  type('noor');
  await answer('noor');
  expect(state.said).toBe('Not saved: this phone refused the change. Nothing was changed.');
  expect(state.settings).toBe(before);
});
