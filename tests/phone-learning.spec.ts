import { readFileSync } from 'node:fs';
import { HIFZ_KEY, SETTINGS_KEY } from '@/core/document/split-store';
import { expect, LONDONER } from './kit';
import { test } from './phone/test';

const RATE = 16_000;
const HEADER = 44;
const MINUTE = 60_000;

const recording = (name: 'ikhlas' | 'qadr-without-a-word') => {
  const file = readFileSync(`recognition/testing/recordings/${name}.wav`);
  const samples = new Int16Array(file.buffer, file.byteOffset + HEADER, (file.length - HEADER) / 2);
  return Float32Array.from(samples, (sample) => sample / 32_768);
};

test('an ayah is learned by heart, with help where the reciter is stuck and a call in between', async ({
  phone,
}) => {
  const ayah = recording('ikhlas').subarray(6.55 * RATE); // the last one
  const stuckAt = 1.7 * RATE;
  await phone.see('Maghrib');
  phone.go('hifz/learn?surah=112&from=4');
  await phone.press('hifz.learn.start');
  await phone.press('listening.model.get');
  await phone.allow('microphone');
  await phone.see('Listening');
  phone.say(ayah);
  await phone.see('1 of 3 clean');

  phone.say(ayah.subarray(0, stuckAt));
  await phone.see('كُفُوًا');
  phone.call();
  phone.leave();
  expect(phone.microphonesOn()).toBe(0);
  await phone.pass(3 * MINUTE);
  phone.hangUp();
  phone.come();
  await phone.see('Listening');
  phone.say(ayah.subarray(stuckAt));
  await phone.see('That one needed the words');

  await phone.see('Listening');
  phone.say(ayah);
  await phone.see('2 of 3 clean');
  phone.say(ayah);
  await phone.see('learned');
  expect(phone.permissions.asked).toEqual(['microphone']); // each question would take the app away from the reciter
});

test('a check that the user leaves is saved, and only once if they return to it', async ({ phone }) => {
  const surah = recording('ikhlas');
  const lastAyah = 6.55 * RATE;
  const reciteAndLeave = async () => {
    await phone.see('Finding your place');
    phone.say(surah.subarray(0, lastAyah));
    await phone.see('2 recited');
    await phone.pass(2000);
    phone.leave();
  };
  await phone.see('Maghrib');
  phone.go('hifz/tasmi?surah=112&from=1&to=4');
  await phone.press('listening.model.get');
  await phone.wait('the model', () => !phone.props('listening.model'));
  await phone.press('check.start');
  await phone.allow('microphone');
  await reciteAndLeave();
  phone.come();
  phone.say(surah.subarray(lastAyah));
  await phone.see('Every ayah clean');

  await phone.press('Again');
  await phone.press('check.start');
  await reciteAndLeave();
  phone.endApp();
  phone.openApp();
  await phone.see('Maghrib');
  phone.go('hifz/portion');
  await phone.see('Recent sessions');
  const sessions = phone.readAloud().flatMap((line) => /\d clean/.exec(line) ?? []);
  expect(sessions).toEqual(['3 clean', '4 clean']);
});

test.describe('with two lessons to revise', () => {
  const day = Date.UTC(2026, 4, 4) / 86_400_000;
  const lessons = [
    { surah: 97, from: 4, to: 4, day, mark: 'clean' },
    { surah: 112, from: 1, to: 4, day, mark: 'clean' },
  ];
  const hifz = { ...LONDONER.hifz, setup: true };
  test.use({ stored: { [SETTINGS_KEY]: { ...LONDONER, hifz }, [HIFZ_KEY]: { lessons, migrated: true } } });

  test('a revision that was left goes on with the next lesson', async ({ phone }) => {
    await phone.see('Maghrib');
    phone.go('hifz/lesson?kind=recent');
    await phone.press('Begin');
    await phone.press('listening.model.get');
    await phone.wait('the model', () => !phone.props('listening.model'));
    await phone.press('check.start');
    await phone.allow('microphone');
    await phone.see('Finding your place');
    phone.say(recording('qadr-without-a-word'));
    await phone.see('Ayah 4 wants another look');
    phone.endApp();
    await phone.pass(10 * MINUTE);
    phone.openApp();

    await phone.see('Review due · Al-Ikhlaas');
    phone.go('hifz/lesson?kind=recent');
    await phone.press('Begin');
    await phone.see('Part 2 of 2 · Al-Ikhlaas');
    await phone.press('check.start');
    await phone.see('Finding your place');
    phone.say(recording('ikhlas'));
    await phone.see('Every ayah clean');
    await phone.press('Finish');
    await phone.see('Needs another day');
  });
});

test.describe('shortly before the adhan', () => {
  test.use({ at: '2026-05-05T19:29:00Z', allowed: ['notices', 'microphone'] });

  test('a check waits until the reciter goes on, and says no words over the adhan', async ({ phone }) => {
    const surah = recording('ikhlas');
    const lastAyah = 6.55 * RATE;
    await phone.wait('adhans', () => phone.notices.size > 30);
    phone.go('hifz/tasmi?surah=112&from=1&to=4');
    await phone.press('listening.model.get');
    await phone.wait('the model', () => !phone.props('listening.model'));
    await phone.pass(Date.parse('2026-05-05T19:29:50Z') - phone.now());
    await phone.press('check.start');
    await phone.see('Finding your place');
    phone.say(surah.subarray(0, lastAyah));
    await phone.see('Paused');
    expect(phone.heard).toEqual(['20:30 adhan_standard.mp3']);
    await phone.pass(3 * MINUTE);
    await phone.press('Go on');
    phone.say(surah.subarray(lastAyah));
    await phone.see('Every ayah clean');
  });

  test('a lesson waits, and plays no ayah over the adhan', async ({ phone }) => {
    await phone.wait('adhans', () => phone.notices.size > 30);
    phone.go('hifz/learn?surah=112&from=1');
    await phone.press('hifz.learn.start');
    await phone.press('listening.model.get');
    await phone.see('Listening');
    await phone.pass(Date.parse('2026-05-05T19:29:58Z') - phone.now());
    await phone.press('Hear it again');
    await phone.wait('the adhan', () => phone.heard.length > 0);
    await phone.pass(10_000);
    expect([phone.sounds(), phone.microphonesOn()]).toEqual([[], 0]);
    await phone.press('hifz.nowMe');
    await phone.see('Listening');
  });
});
