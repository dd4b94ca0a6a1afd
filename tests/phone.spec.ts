import { PERSON_KEY, SETTINGS_KEY } from '@/core/document/split-store';
import { ayahIndex } from '@/core/quran/units';
import { expect, LONDONER } from './kit';
import { test } from './phone/test';

for (const withOwn of [true, false])
  test.describe(`${withOwn ? 'with' : 'without'} the app’s own modules`, () => {
    test.use({ withOwn });

    test('every screen opens and closes', async ({ phone }) => {
      await expect.poll(phone.read).toContain('Maghrib');
      const car = withOwn ? 'Nothing is playing in the car player.' : 'The car player is not in this build.';
      for (const [path, words] of Object.entries({ ...SCREENS, car })) {
        phone.go(path);
        await expect.poll(phone.read, path).toContain(words);
      }
      phone.go('log');
      await expect.poll(phone.read).toContain('page-font-fetched');
      const goBack = () => {
        phone.back();
        return phone.read();
      };
      await expect.poll(goBack, { intervals: [100] }).toContain(SCREENS.settings);
    });

    test('a recitation sounds and stands on the lock screen', async ({ phone }) => {
      await phone.see('Maghrib');
      phone.go('surah/112');
      await phone.press('dock.play');
      for (const file of ['audhubillah', 'bismillah', '112'])
        await phone.wait(file, () => phone.sounds()[0]?.file === `rovask/${file}.mp3`);
      expect(phone.lockScreen()).toEqual({ title: 'Al-Ikhlaas · ayah 1 of 4', isPlaying: true });
    });
  });

const SCREENS = {
  quran: 'Begin reading',
  'surah/112': 'Sincerity',
  'surah/18?mode=page': '٢٩٣',
  'verse?ref=2:255': 'Al-Baqara',
  masjid: 'Women’s space', // the directory has loaded
  'masjid-add': 'Its name',
  qibla: 'from north',
  settings: 'Your TVs',
  'settings/adhan': 'Voice',
  'adhan-sound': 'The adhan at each prayer',
  location: 'Or choose a city to keep',
  calendar: 'THIS MONTH',
  season: '1447 AH',
  downloads: 'Idris Rovask',
  'hifz/learn': 'Start reciting',
  'hifz/lesson?surah=112&from=1&to=4': 'New lesson',
  'hifz/tasmi': 'Eyes closed',
  'hifz/contribute': 'By invitation',
  listen: 'Download the model',
  'tvs/pair': 'camera',
  log: 'masjids-fetched',
};

test('a double tap opens a screen once, also while the phone is busy', async ({ phone }) => {
  await expect.poll(phone.read).toContain('Maghrib');
  phone.go('quran');
  await phone.doubleTap('quran.continue.go');
  await expect.poll(phone.read).toContain('The Opening · Surah 1');
  phone.back();
  await expect.poll(phone.read).toContain('Begin reading');
  phone.go('settings');
  await phone.doubleTap('Your TVs');
  await expect.poll(phone.read).toContain('No TV yet');
  phone.back();
  await expect.poll(phone.read).toContain('Prayer');
  expect(phone.takenTouches()).toBe(2); // the second ones are left to the scroll views
});

test('an ayah of a printed page opens its sheet when it is held', async ({ phone }) => {
  await expect.poll(phone.read).toContain('Maghrib');
  phone.go('surah/112?mode=page');
  await phone.hold('page.ayah.112:1');
  await expect.poll(phone.read).toContain('Play from here');
});

test('the handle of a long surah is taken where it stands', async ({ phone }) => {
  await expect.poll(phone.read).toContain('Maghrib');
  phone.go('surah/2?ayah=144');
  await phone.hold('reader.fast', 20); // on the handle, which is at its edge
  await expect.poll(() => phone.props('reader.fast')?.accessibilityValue).toMatchObject({ text: 'Ayah 144' });
});

test('a screen reader hears what has changed and which buttons are on, and opens an ayah’s sheet', async ({
  phone,
}) => {
  await expect.poll(phone.read).toContain('Maghrib');
  phone.go('adhan-sound');
  await expect.poll(() => phone.tap('Vibrate for Fajr')).toBe(true);
  await expect.poll(() => phone.said).toContain('Fajr: Vibrate');
  phone.go('nowhere');
  await expect.poll(phone.readAloud).toContain('There is nothing here.');
  phone.go('surah/18');
  await expect
    .poll(() => phone.props('reader.translation')?.accessibilityState)
    .toMatchObject({ checked: true });
  phone.go('surah/18?mode=page');
  await expect
    .poll(() => phone.props('reader.page.turner')?.accessibilityValue)
    .toEqual({ text: 'Page 293 · Al-Israa · Juz 15' }); // without a range, which would be read as a percentage
  await expect.poll(() => phone.command('page.ayah.18:1', 'longpress')).toBe(true);
  await expect.poll(phone.read).toContain('Play from here');
});

test('a screen reader hears the next prayer, an ayah’s Arabic, and each heading once', async ({ phone }) => {
  await expect.poll(phone.read).toContain('Maghrib');
  expect(phone.readAloud()).toContain('Next. Dhuhr. Begins 12:58. Dhuhr’s adhan: Adhan. Begins in 58 min');
  phone.go('surah/112');
  await expect.poll(() => phone.props('ٱللَّهُ ٱلصَّمَدُ')?.accessible).toBe(true);
  phone.go('masjid-add');
  await expect.poll(() => phone.props('Its name, needed')?.accessible).toBe(true);
});

test('a typed number counts as soon as the keyboard is closed', async ({ phone }) => {
  await expect.poll(phone.read).toContain('Maghrib');
  phone.go('hifz/portion');
  await expect.poll(() => phone.tap('Juz')).toBe(true);
  await expect.poll(() => phone.type('Juz not chosen', '12')).toBe(true);
  phone.back(); // closes only the keyboard
  await expect.poll(phone.read).toContain('Start reciting · Juz 12');
});

test('a tapped notice goes on with its adhan only where the phone lets notices sound', async ({ phone }) => {
  await expect.poll(() => phone.notices.size).toBeGreaterThan(30);
  phone.go('surah/112');
  await expect.poll(phone.read).toContain('Sincerity');
  phone.own.silenced = true;
  phone.tapNotice('2026-05-05:dhuhr');
  await expect.poll(phone.read).toContain('Maghrib');
  phone.own.silenced = false;
  phone.tapNotice('2026-05-05:asr');
  await expect.poll(phone.read).toContain('Stop the adhan');
});

test.describe('with the ayah of the day in front', () => {
  const ambient = { ...LONDONER.ambient, stageMode: 'ayah' };
  test.use({ stored: { [SETTINGS_KEY]: { ...LONDONER, ambient } } });

  test('it is recited also while the phone is silenced', async ({ phone }) => {
    await expect.poll(() => phone.tap('home.ayah.recite')).toBe(true);
    await expect.poll(phone.audioMode).toMatchObject({ playsInSilentMode: true });
  });
});

test('an ayah is shared as a picture', async ({ phone }) => {
  await expect.poll(phone.read).toContain('Maghrib');
  phone.go('surah/112');
  for (const name of ['More', 'Share', 'reader.share.picture'])
    await expect.poll(() => phone.tap(name), name).toBe(true);
  await expect.poll(() => phone.shared).toEqual(['file:///picture.jpg']);
});

test.describe('if the phone can’t run the model', () => {
  test.use({ canListen: false });

  test('only listening is missing', async ({ phone }) => {
    await expect.poll(phone.read).toContain('Maghrib');
    phone.go('listen');
    await expect.poll(() => phone.tap('listening.model.get')).toBe(true);
    await expect.poll(() => phone.props('listening.model'), { timeout: 30_000 }).toBeUndefined();
    await expect.poll(() => phone.tap('listen.toggle')).toBe(true);
    await phone.allow('microphone');
    await expect.poll(phone.read).toContain('The listening model could not be opened.');
    phone.go('surah/112');
    await expect.poll(phone.read).toContain('Sincerity');
  });
});

test('the car tells why it doesn’t play', async ({ phone }) => {
  await expect.poll(phone.read).toContain('Maghrib');
  phone.go('car');
  await expect.poll(() => phone.tap('Al-Baqara')).toBe(true);
  await expect.poll(phone.read).toContain('Al-Baqara needs Wi-Fi');
});

test('the download of all pages goes on when the user comes back to another screen', async ({ phone }) => {
  const isGoingOn = () => phone.read().includes('of 604 pages · tap to stop');
  await phone.see('Maghrib');
  phone.go('downloads');
  await phone.press('downloads.wifi'); // else it would wait for the Wi-Fi by itself
  phone.connect(true, 30_000);
  await phone.press('downloads.pages');
  await phone.wait('download', isGoingOn);
  phone.back();
  phone.connect(true, 1);
  phone.leave();
  await phone.pass(5000);
  phone.come();
  await phone.pass(20_000); // only now have the requests that hung failed
  phone.connect(true, 30_000);
  phone.go('downloads');
  await phone.wait('download', isGoingOn);
});

test.describe('as dhuhr is called', () => {
  const key = '2026-05-05:dhuhr';
  test.use({ at: '2026-05-05T11:57:30Z' });
  test.beforeEach(({ phone }) => phone.wait('adhans', () => phone.notices.size > 30));

  for (const withOwn of [true, false])
    test.describe(`${withOwn ? 'with' : 'without'} the app’s own modules`, () => {
      test.use({ withOwn });

      test('its adhan is heard also while the app is busy', async ({ phone }) => {
        phone.keepBusy(35_000);
        await phone.pass(withOwn ? 31_000 : 40_000);
        expect(phone.heard).toEqual(['12:58 adhan_standard.mp3']);
      });
    });

  test('a tap on its countdown leads to the adhan, which is heard only there', async ({ phone }) => {
    phone.leave();
    await phone.pass(40_000);
    phone.tapCountdown('Dhuhr · NOW');
    await phone.see('Stop the adhan');
    expect(phone.dismissed).toEqual([key]);
    await phone.pass(5000);
    expect([...phone.notices.keys()]).not.toContain(key);
    expect(phone.heard).toEqual(['12:58 adhan_standard.mp3']);
  });
});

const plan = { kind: 'own', reading: 'r1', when: 'asr', startDay: 20_500, startIdx: 0, pos: 0, log: [] };
const quran = { ...LONDONER.quran, plans: [plan] };

test.describe('with a reading plan', () => {
  test.use({ stored: { [SETTINGS_KEY]: { ...LONDONER, quran } } });

  test('one Back leads out of all that widgets, links and notices have opened', async ({ phone }) => {
    await expect.poll(() => phone.tap('home.hero.sign')).toBe(true);
    await expect.poll(() => phone.props('sheet.panel')).toBeDefined();
    phone.tapNotice('plan:r1:2026-05-04:asr');
    await expect.poll(() => phone.props('sheet.panel')).toBeUndefined();
    await expect.poll(phone.read).toContain('The Opening');
    for (const [path, words] of [
      ['adhan?prayer=dhuhr', 'Stop the adhan'],
      ['adhan?prayer=asr', 'Asr'],
      ['surah/112?ayah=2&from=ayah-of-day', 'Sincerity'],
      ['surah/97?ayah=1&from=ayah-of-day', 'Power'],
    ]) {
      phone.go(path);
      await expect.poll(phone.read, path).toContain(words);
    }
    phone.tapNotice('plan:r1:2026-05-05:asr');
    await expect.poll(phone.read).toContain('The Opening');
    // What the user was doing in between stays: a check then shows its report.
    phone.go('hifz/tasmi');
    await expect.poll(phone.read).toContain('Eyes closed');
    phone.go('surah/112');
    await expect.poll(phone.read).toContain('Sincerity');
    for (const words of ['Eyes closed', 'The Opening', 'Maghrib']) {
      phone.back();
      await expect.poll(phone.read).toContain(words);
    }
  });
});

test.describe('with the plans of two readings at the same ayah', () => {
  const place = { surah: 2, ayah: 200 };
  const readings = [
    { id: 'r1', name: 'Mine', ...place },
    { id: 'r2', name: 'Ours', ...place },
  ];
  const plans = readings.map(({ id }) => ({ ...plan, reading: id, pos: ayahIndex(2, 200) }));
  const both = { ...LONDONER.quran, readMode: 'page', readings, reading: 'r1', plans };
  test.use({ stored: { [SETTINGS_KEY]: { ...LONDONER, quran: both } } });

  test('a notice leads from other pages to its ayah, where its reading goes on', async ({ phone }) => {
    const turn = (way: string) => expect.poll(() => phone.command('reader.page.turner', way)).toBe(true);
    await expect.poll(phone.read).toContain('Maghrib');
    phone.tapNotice('plan:r1:2026-05-04:asr');
    await expect.poll(phone.read).toContain('P. 31');
    await turn('decrement');
    await expect.poll(phone.read).toContain('P. 30');
    phone.tapNotice('plan:r2:2026-05-04:asr');
    await expect.poll(phone.read).toContain('P. 31');
    await turn('increment');
    await expect.poll(phone.read).toContain('P. 32');
    phone.go('quran');
    await expect.poll(phone.read).toContain('Page 32');
  });
});

test.describe('with a question on the home', () => {
  const companion = { level: 'gentle', asked: false };
  const seen = { companion: { firstSeen: '2026-04-01' } };
  test.use({ stored: { [SETTINGS_KEY]: { ...LONDONER, companion }, [PERSON_KEY]: seen } });

  test('a link that leads away from it leaves it unanswered', async ({ phone }) => {
    const question = () => phone.props('companion.ask.level');
    await expect.poll(question).toBeDefined();
    await new Promise((settled) => setTimeout(settled, 1000));
    phone.go('qibla');
    await expect.poll(question).toBeUndefined();
    phone.back();
    await expect.poll(question).toBeDefined();
  });
});

test.describe('while the app is closed', () => {
  const chosen = { ...LONDONER, followLocation: true, followClosed: true };
  const adhan = { ...LONDONER.adhan, windowNotice: true };
  test.use({ closed: true, stored: { [SETTINGS_KEY]: { ...chosen, adhan, quran } } });

  test('all notices follow the phone to another city, and one tells of it', async ({ phone }) => {
    phone.permissions.give('location');
    phone.openApp();
    await phone.wait('fence', () => phone.fences.size > 0);
    phone.endApp();
    phone.travel({ latitude: 53.4808, longitude: -2.2426 });
    await phone.wait('end of the task', () => phone.finishedTasks.length > 0);
    expect(phone.fences.get('velmo-follow-closed')).toMatchObject({ latitude: 53.4808 });
    expect(phone.notices.size).toBeGreaterThan(30);
    expect([...phone.notices.keys()]).toContainEqual(expect.stringMatching(/^plan:r1:.*:asr$/));
    expect(phone.readNotices()).toEqual([expect.stringContaining('Manchester')]);
  });

  test('a notice whose button is pressed goes, as long as the app’s code still runs', async ({ phone }) => {
    phone.tapNotice('fast:2026-03-01', 'fast.ok');
    await expect.poll(() => phone.dismissed).toEqual(['fast:2026-03-01']);
  });

  test('when a countdown shows, the app plans those of the next days', async ({ phone }) => {
    phone.runTask('app.notifee.notification-event', { type: 3, detail: {} });
    await expect.poll(() => phone.countdowns.size).toBeGreaterThan(70);
  });
});

test.describe('on its first day', () => {
  test.use({ stored: {}, allowed: [] });

  test('once the place is known, the phone calls to each coming prayer', async ({ phone }) => {
    const tap = (name: string) => expect.poll(() => phone.tap(name), name).toBe(true);
    await tap('firstRun.begin');
    await expect.poll(() => phone.type('Search for a city', 'london')).toBe(true);
    await tap('London, England · GB');
    await tap('firstRun.turnOn');
    await phone.allow('notices');
    await tap('Standard');
    await tap('firstRun.done');
    await expect.poll(phone.read).toContain('Maghrib');
    await expect.poll(() => phone.notices.size).toBeGreaterThan(30);
    for (const { content, trigger } of phone.notices.values())
      expect(phone.channels.get(trigger.channelId)).toMatchObject({ sound: content.sound || null });
  });
});
