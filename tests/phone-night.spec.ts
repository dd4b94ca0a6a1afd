import { SETTINGS_KEY } from '@/core/document/split-store';
import { expect, LONDONER } from './kit';
import type { Phone } from './phone/phone';
import { test } from './phone/test';

// What the user hears of the phone and reads on it while the app is closed.

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;
const LONDON = { latitude: 51.5074, longitude: -0.1278 };
const ISTANBUL = { latitude: 41.01, longitude: 28.98 };

const passTo = (phone: Phone, time: string) => phone.pass(Date.parse(time) - phone.now());

/** Lets the open app plan the adhans and the countdowns. */
async function plan(phone: Phone) {
  await phone.wait('adhans', () => phone.notices.size > 30 && phone.countdowns.size > 60);
  await phone.pass(1000);
}

test.use({ at: '2026-05-05T19:00Z' });

test.describe('with a place that follows the phone', () => {
  const companion = { level: 'full', asked: true };
  const follows = { ...LONDONER, companion, followLocation: true, followClosed: true };
  test.use({ stored: { [SETTINGS_KEY]: follows } });
  test.beforeEach(({ phone }) => {
    phone.permissions.give('location');
    phone.travel(LONDON);
  });

  test('a night in London, and a morning in Istanbul', async ({ phone }) => {
    await phone.see('Maghrib');
    phone.go('adhan-sound');
    await phone.press('Silent for Isha');
    for (const widget of ['Prayers', 'Ayah', 'Tasbih'] as const) phone.addWidget(widget);
    await plan(phone);
    phone.endApp();
    phone.tapWidget('Ayah');
    await phone.see('Al-Hadid');
    phone.leave();
    await passTo(phone, '2026-05-05T19:40Z');
    phone.endApp();
    for (let count = 1; count <= 3; count += 1) phone.tapWidget('Tasbih');
    await phone.wait('count', () => phone.readWidget('Tasbih').startsWith('SubhanAllah 3'));
    phone.endApp();
    phone.sleep();
    await passTo(phone, '2026-05-05T22:00Z');
    expect(phone.heard).toEqual(['20:30 adhan_standard.mp3']);
    expect(phone.readNotices()).toEqual(['Maghrib · 20:30', 'Isha · 21:46']);

    phone.turnOff();
    await phone.pass(MINUTE);
    phone.unlock();
    phone.sleep();
    await passTo(phone, '2026-05-06T02:00Z');
    expect(phone.heard.slice(1)).toEqual(['02:45 adhan_fajr.mp3']);

    phone.travel(ISTANBUL, 'Europe/Istanbul');
    await phone.pass(MINUTE);
    expect(phone.readNotices()).toEqual(['Fajr · 02:45', 'Prayer times are now for Eminönü, Istanbul']);

    expect(phone.readWidget('Prayers')).toContain('Next Dhuhr 13:02');
    await passTo(phone, '2026-05-06T10:10Z');
    expect(phone.heard.slice(2)).toEqual(['13:02 adhan_standard.mp3']);
    expect(phone.readNotices().at(-1)).toBe('Dhuhr · 13:02');
    phone.wake();
    await phone.pass(MINUTE);
    expect(phone.readWidget('Prayers')).toContain('NOW Dhuhr');
    await passTo(phone, '2026-05-06T10:23Z');
    expect(phone.readWidget('Prayers')).toContain('Next Asr');

    phone.endApp();
    phone.tapWidget('Ayah'); // Android first opens the ayah of the evening again
    await phone.see('An-Nisaa');
    phone.back();
    await phone.see('DHUHRBEGAN13:02');
  });

  test('a flight with the app in the background', async ({ phone }) => {
    await plan(phone);
    phone.sleep();
    await passTo(phone, '2026-05-06T04:00Z');
    phone.turnLocation(false);
    await phone.pass(MINUTE);
    phone.turnLocation(true);
    phone.come();
    await phone.pass(100);
    expect(phone.read()).toContain('FAJRBEGAN02:45');
    phone.sleep();
    phone.travel(ISTANBUL, 'Europe/Istanbul');
    await phone.pass(MINUTE);
    expect(phone.readNotices()).toContain('Prayer times are now for Eminönü, Istanbul');
    await passTo(phone, '2026-05-06T10:10Z');
    phone.openApp();
    await phone.pass(2000);
    expect(phone.read()).toContain('DHUHRBEGAN13:02');
  });
});

test('an adhan sounds also if the app is only opened for its first second, and its notice leads to it once', async ({
  phone,
}) => {
  await plan(phone);
  phone.endApp();
  await passTo(phone, '2026-05-05T19:29:59Z');
  phone.endApp(); // the countdown has started it
  phone.openApp();
  await phone.pass(1100);
  phone.endApp();
  phone.tapNotice('2026-05-05:maghrib');
  await phone.see('Stop the adhan');
  phone.closeWindow();
  phone.openApp();
  await phone.see('MAGHRIBBEGAN20:30');
  await phone.pass(MINUTE);
  expect(phone.read()).not.toContain('Stop the adhan');
  expect(phone.heard).toEqual(['20:30 adhan_standard.mp3']);
});

test('the adhans go on for a month in which nobody opens the app', async ({ phone }) => {
  await plan(phone);
  phone.endApp();
  await phone.pass(30 * DAY);
  expect(phone.heard).toHaveLength(30 * 5);
});

test.describe('without countdowns, which let the closed app plan', () => {
  const adhan = { ...LONDONER.adhan, windowNotice: false };
  test.use({ stored: { [SETTINGS_KEY]: { ...LONDONER, adhan } } });

  test('a week without the app ends with a notice that asks to open it', async ({ phone }) => {
    await phone.wait('adhans', () => phone.notices.size > 30);
    await phone.pass(1000);
    phone.endApp();
    await phone.pass(9 * DAY);
    expect(phone.heard).toHaveLength(7 * 5);
    expect(phone.readNotices().at(-1)).toBe('Open Velmo to keep the adhan going');
    phone.openApp();
    await phone.wait('adhans', () => phone.notices.size > 30);
    await phone.pass(1000);
    expect(phone.readNotices()).toEqual([]);
  });
});

test.describe('without the app’s own modules', () => {
  test.use({ withOwn: false });

  test('each adhan sounds, though nobody ever removes a notice', async ({ phone }) => {
    for (let opened = 0; opened < 2; opened += 1) {
      await plan(phone);
      phone.endApp();
      await phone.pass(6 * DAY);
      phone.openApp();
    }
    expect(phone.heard).toHaveLength(2 * 6 * 5);
  });

  test('an adhan that is swiped away at once stays silent, also if its countdown starts the app', async ({
    phone,
  }) => {
    await plan(phone);
    await passTo(phone, '2026-05-05T19:29:30Z');
    phone.endApp();
    await phone.wait('adhan', () => phone.standing.delete('2026-05-05:maghrib'));
    await phone.pass(MINUTE);
    expect(phone.heard).toEqual(['20:30 adhan_standard.mp3']);
  });
});
