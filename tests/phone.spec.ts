import { SETTINGS_KEY } from '@/core/document/split-store';
import { expect, LONDONER, test as served } from './kit';
import { startPhone } from './phone/phone';

/** The app as it is built for Android, on a phone whose complaints are looked at in the end. */
const test = served.extend<{
  stored: Record<string, unknown>;
  phone: Awaited<ReturnType<typeof startPhone>>;
}>({
  stored: [{ [SETTINGS_KEY]: LONDONER }, { option: true }],
  phone: async ({ house, stored }, use) => {
    const phone = await startPhone({ stored, services: house.address });
    await use(phone);
    phone.stop();
    expect(phone.problems).toEqual([]);
  },
});

test('every screen opens', async ({ phone }) => {
  await expect.poll(phone.read).toContain('Maghrib');
  for (const [path, words] of Object.entries(SCREENS)) {
    phone.go(path);
    await expect.poll(phone.read, path).toContain(words);
  }
});

const SCREENS = {
  quran: 'Begin reading',
  'surah/112': 'Sincerity',
  'surah/18?mode=page': '٢٩٣', // the page, in its own font
  'verse?ref=2:255': 'Al-Baqara',
  masjid: 'Women’s space', // the directory has come
  'masjid-add': 'Its name',
  qibla: 'from north',
  settings: 'Your TVs',
  'settings/adhan': 'Voice',
  'adhan-sound': 'The adhan at each prayer',
  location: 'Or choose a city to keep',
  calendar: 'THIS MONTH',
  season: '1448 AH',
  downloads: 'Idris Rovask',
  'hifz/learn': 'Start reciting',
  'hifz/lesson?surah=112&from=1&to=4': 'New lesson',
  'hifz/tasmi': 'Eyes closed',
  'hifz/contribute': 'By invitation',
  listen: 'Download the model',
  'tvs/pair': 'camera',
  log: 'masjids-fetched',
};

test('a recitation sounds and stands on the lock screen', async ({ phone }) => {
  await expect.poll(phone.read).toContain('Maghrib');
  phone.go('surah/112');
  await expect.poll(() => phone.tap('dock.play')).toBe(true);
  await expect.poll(() => phone.played.slice(0, 3)).toEqual(['audhubillah.mp3', 'bismillah.mp3', '112.mp3']);
  expect(phone.lockScreen()?.title).toContain('Al-Ikhlaas');
});

test.describe('on its first day', () => {
  test.use({ stored: {} });

  test('the phone calls each prayer to come once it knows the place', async ({ phone }) => {
    const tap = (name: string) => expect.poll(() => phone.tap(name), name).toBe(true);
    await tap('firstRun.begin');
    await expect.poll(() => phone.type('Search for a city', 'london')).toBe(true);
    await tap('London, England · GB');
    await tap('Standard');
    await tap('firstRun.done');
    await expect.poll(phone.read).toContain('Maghrib');
    await expect.poll(() => phone.notices.size).toBeGreaterThan(30);
    for (const { content, trigger } of phone.notices.values())
      expect(phone.channels.get(trigger.channelId)).toMatchObject({ sound: content.sound || null });
  });
});
