import { expect } from './kit';
import { test } from './phone/test';

test.use({ stored: {}, allowed: [] });

test('a blind user chooses a city, hears the next prayer, and reads the Quran', async ({ phone }) => {
  const hear = (words: string) => phone.wait(words, () => phone.readAloud().includes(words));
  const choose = async (words: string) => {
    await hear(words);
    await phone.press(words);
  };
  phone.turnOnScreenReader();
  await choose('Begin');
  await choose('Use my location');
  await phone.refuse('location');
  await phone.pass(1000);
  expect(phone.said).toEqual(['Where are you?', expect.stringContaining('Search for your city instead')]);
  phone.type('Search for a city', 'london');
  await choose('London, England · GB');
  await choose('Not now');
  await phone.press('Standard');
  await choose('Done');
  await hear('Next. Dhuhr. Begins 12:58. Dhuhr’s adhan: Silent. Begins in 58 min');
  await choose('What’s due today');
  await hear('Coming up');
  expect(phone.said.at(-1)).toBe('What’s due today');
  phone.back();

  await choose('Qur’an');
  await choose('Begin');
  await hear('2. [All] praise is [due] to Allah, Lord of the worlds -');
  await choose('Page by page');
  await phone.wait('the page', () => phone.props('page.ayah.1:7'));
  const page = phone.readAloud().slice(0, -1); // without the control that turns the page
  const ayahs = page.slice(page.lastIndexOf('سُورَةُ ٱلْفَاتِحَةِ') + 1);
  expect(ayahs.map((ayah) => ayah.at(-1)).join()).toBe('١,٢,٣,٤,٥,٦,٧'); // two of them on one line
});
