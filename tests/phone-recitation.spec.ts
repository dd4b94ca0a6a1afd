import { readFileSync } from 'node:fs';
import { ayahAtMs } from '@/core/content/packs';
import { SETTINGS_KEY } from '@/core/document/split-store';
import { readTimings } from '@/core/player/timings';
import { expect, LONDONER } from './kit';
import type { Phone } from './phone/phone';
import { test } from './phone/test';

const { cues } = readTimings(JSON.parse(readFileSync('data/built/timings/rovask.json', 'utf8')));
const NAMES: Record<string, string> = {
  18: 'Al-Kahf',
  33: 'Al-Ahzaab',
  112: 'Al-Ikhlaas',
  113: 'Al-Falaq',
  114: 'An-Naas',
};

/** What the user hears: an ayah, as the lock screen names it, another sound, or silence. */
function heard(phone: Phone) {
  const sounds = phone.sounds().flatMap(({ file, ms }) => {
    const [, surah] = /^rovask\/(\d+)/.exec(file) ?? [];
    if (!surah) return file.endsWith('_silence') ? [] : file;
    const ayahs = cues(Number(surah));
    return `${NAMES[surah]} · ayah ${ayahAtMs(ayahs, ms)} of ${ayahs.length}`;
  });
  if (phone.isOtherAppPlaying()) sounds.push('another app');
  return sounds.join(' and ') || 'silence';
}

/** Waits until an ayah is heard, and the lock screen names it. */
const hear = (phone: Phone, ayah: string) =>
  phone.wait(ayah, () => {
    const shown = phone.lockScreen();
    return heard(phone) === ayah && shown?.title === ayah && shown.isPlaying;
  });

/** Lets time pass in which nothing sounds, while the lock screen offers to play on. */
async function hearNothing(phone: Phone, seconds: number) {
  for (let second = 0; second < seconds; second += 1) {
    await phone.pass(1000);
    expect(heard(phone)).toBe('silence');
  }
  expect(phone.lockScreen()).toMatchObject({ isPlaying: false });
}

async function recite(phone: Phone, surah: number) {
  await phone.see('Maghrib');
  phone.go(`surah/${surah}`);
  await phone.press('dock.play');
}

test.describe('shortly before maghrib', () => {
  test.use({ at: '2026-05-05T19:20:00Z' });

  test('with the screen off, a recitation gives way to a call, to pulled-out headphones and to the adhan, and ends by its timer', async ({
    phone,
  }) => {
    await recite(phone, 18);
    for (const name of ['More controls', 'Sleep timer', 'In 15 minutes']) await phone.press(name);
    await hear(phone, 'Al-Kahf · ayah 1 of 110');
    phone.leave();
    await hear(phone, 'Al-Kahf · ayah 2 of 110');

    phone.pressOnLockScreen('forward');
    await hear(phone, 'Al-Kahf · ayah 3 of 110');
    phone.call();
    await hearNothing(phone, 40);
    phone.hangUp();
    await hear(phone, 'Al-Kahf · ayah 3 of 110');
    await hear(phone, 'Al-Kahf · ayah 4 of 110');

    phone.own.tell('VelmoSound', 'headphonesOut');
    await hearNothing(phone, 20);
    phone.pressOnLockScreen('play');
    await hear(phone, 'Al-Kahf · ayah 4 of 110');

    const { timestamp = 0 } = phone.notices.get('2026-05-05:maghrib')?.trigger ?? {};
    await phone.pass(timestamp - phone.now());
    const { title = '' } = phone.lockScreen() ?? {};
    await hearNothing(phone, 180);
    phone.pressOnLockScreen('play');
    await hear(phone, title);

    await phone.pass(Date.parse('2026-05-05T19:35:00Z') - phone.now());
    expect(heard(phone)).toContain('Al-Kahf');
    await phone.pass(30_000);
    await hearNothing(phone, 60);
  });
});

test('nothing sounds once the sleep timer has ended the recitation, also if another app did before it', async ({
  phone,
}) => {
  phone.playElsewhere();
  await recite(phone, 18);
  for (const name of ['More controls', 'Sleep timer', 'In 15 minutes']) await phone.press(name);
  phone.leave();
  await phone.pass(14 * 60_000);
  expect(heard(phone)).toContain('Al-Kahf');
  await phone.pass(2 * 60_000);
  await hearNothing(phone, 60);
});

test.describe('with silences to recite back in', () => {
  const player = { ...LONDONER.quran.player, pauseAfterMs: -1 };
  test.use({ stored: { [SETTINGS_KEY]: { ...LONDONER, quran: { ...LONDONER.quran, player } } } });

  test('each ayah waits for the user or the lock screen’s button, and a call is waited for in a silence and after it', async ({
    phone,
  }) => {
    const silence = () => phone.wait('silence', () => heard(phone) === 'silence');
    await recite(phone, 112);
    await hear(phone, 'Al-Ikhlaas · ayah 1 of 4');
    phone.leave();
    await silence();
    await hearNothing(phone, 3);
    await hear(phone, 'Al-Ikhlaas · ayah 2 of 4');
    await silence();
    phone.pressOnLockScreen('play');
    await phone.pass(500);
    expect(heard(phone)).toBe('Al-Ikhlaas · ayah 3 of 4');
    phone.come();
    await silence();
    phone.call();
    await hearNothing(phone, 30);
    phone.hangUp();
    await hear(phone, 'Al-Ikhlaas · ayah 4 of 4');
    phone.call();
    await hearNothing(phone, 30);
    phone.hangUp();
    await hear(phone, 'Al-Ikhlaas · ayah 4 of 4');
    phone.call();
    for (const name of ['More controls', 'Stop']) await phone.press(name);
    phone.hangUp();
    await phone.pass(5000);
    expect([heard(phone), phone.lockScreen()]).toEqual(['silence', null]);
  });
});

test('after two minutes without a network, a recitation from it goes on by itself, but not into a call', async ({
  phone,
}) => {
  phone.connect(true, 30_000);
  await recite(phone, 18);
  phone.leave();
  await hear(phone, 'Al-Kahf · ayah 2 of 110');
  phone.connect(false);
  await phone.pass(60_000); // it had loaded that much
  const { title = '' } = phone.lockScreen() ?? {};
  await hearNothing(phone, 60);
  phone.call();
  phone.connect(true);
  await hearNothing(phone, 10);
  phone.hangUp();
  phone.connect(true);
  await hear(phone, title);
});

test('while the next surah waits for the network, play on the lock screen doesn’t start the last one again', async ({
  phone,
}) => {
  phone.connect(true, 6000);
  await recite(phone, 112);
  await hear(phone, 'Al-Ikhlaas · ayah 1 of 4');
  phone.connect(false);
  phone.leave();
  await phone.wait('the end', () => heard(phone) === 'silence');
  await phone.pass(5000);
  phone.pressOnLockScreen('play');
  await phone.pass(1000);
  await hearNothing(phone, 5);
  phone.connect(true);
  await hear(phone, 'Al-Falaq · ayah 1 of 5');
});

test('after its end the lock screen plays a surah again, from 10 seconds back or anew, and it still gives way to pulled-out headphones', async ({
  phone,
}) => {
  await recite(phone, 114);
  phone.leave();
  await hear(phone, 'An-Naas · ayah 6 of 6');
  await phone.pass(20_000);
  phone.pressOnLockScreen('back');
  await hear(phone, 'An-Naas · ayah 5 of 6');
  await phone.pass(20_000);
  phone.pressOnLockScreen('play');
  await hear(phone, 'An-Naas · ayah 1 of 6');
  await phone.pass(1000);
  phone.own.tell('VelmoSound', 'headphonesOut');
  await hearNothing(phone, 5);
});

test.describe('with the ayah of the day in front', () => {
  const ambient = { ...LONDONER.ambient, stageMode: 'ayah' };
  test.use({ stored: { [SETTINGS_KEY]: { ...LONDONER, ambient } } });

  test('it begins with its own first sound, and not with that of its surah', async ({ phone }) => {
    await phone.press('home.ayah.recite');
    while (heard(phone) === 'silence') await phone.pass(5);
    expect(heard(phone)).toBe('Al-Ahzaab · ayah 41 of 73');
  });

  test('a sound that is ended leaves nothing behind: other apps play on, and no other voice waits on the lock screen', async ({
    phone,
  }) => {
    phone.playElsewhere();
    for (const end of [
      () => phone.press('home.ayah.recite'),
      () => phone.own.tell('VelmoSound', 'headphonesOut'),
    ]) {
      await phone.press('home.ayah.recite');
      await phone.wait('ayah', () => heard(phone) === 'Al-Ahzaab · ayah 41 of 73');
      await phone.pass(1000);
      await end();
      await phone.pass(1000);
      expect(heard(phone)).toBe('another app');
    }

    phone.go('surah/112');
    await phone.press('dock.play');
    await hear(phone, 'Al-Ikhlaas · ayah 1 of 4');
    for (const name of ['More controls', 'Reciter: Idris Rovask', 'SMSahl Marouni']) await phone.press(name);
    await phone.wait('the other reciter', () => heard(phone) === 'sahl-marouni/112.mp3');
    await phone.press('dock.play');
    await phone.press('IRIdris Rovask');
    await phone.pass(1000);
    expect(phone.lockScreen()).toBeNull();
    expect(heard(phone)).toBe('another app');

    phone.go('hifz/lesson?surah=114&from=1&to=1');
    const opening = () => phone.wait('the opening', () => heard(phone) === 'rovask/audhubillah.mp3');
    await opening();
    phone.own.tell('VelmoSound', 'headphonesOut');
    await phone.pass(1000);
    expect(heard(phone)).toBe('another app');
    await phone.press('Hear it');
    await opening();
    await phone.press('hifz.begin');
    await phone.pass(1000);
    expect(heard(phone)).toBe('another app');
  });
});
