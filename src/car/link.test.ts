import { expect, test } from 'vitest';
import { defaultSettings, type Settings } from '@/core/document/document';
import { openStoredDocument } from '@/core/document/stored-document';
import { memoryStorage } from '@/core/stored/in-memory';
import { CarLink } from './link';

/** A phone whose app is started with `start`, and a car that remembers what was heard in it. */
function phoneAndCar() {
  const stored = memoryStorage();
  const settings = openStoredDocument<Settings>({
    load: defaultSettings,
    blank: defaultSettings,
    save: () => true,
  });
  const phone = { time: 1000, writes: 0, files: 0 };
  const car = { place: null as unknown, voice: null as string | null, files: false };
  const start = () => {
    const link = new CarLink({
      car: {
        resume: () => car.place,
        voice: () => car.voice,
        downloaded: () => car.files,
        downloadedClear: () => {
          car.files = false;
        },
      },
      lastPlaceAt: stored('velmo.car.applied'),
      lastVoiceAt: stored('velmo.car.voiceApplied'),
      heardAt: stored('velmo.car.heardAt'),
      settings,
      now: () => phone.time,
      onNewFiles: () => {
        phone.files += 1;
      },
      onChange: () => {
        phone.writes += 1;
      },
    });
    const stop = settings.subscribe(link.settingsMoved);
    link.takeFromCar();
    return { link, stop };
  };
  const hear = (surah: number, ayah: number) =>
    settings.update((now) => ({
      ...now,
      quran: { ...now.quran, heard: { surah, ayah, playlist: null } },
    }));
  const choose = (voice: 'recitation' | 'both') =>
    settings.update((now) => ({
      ...now,
      quran: { ...now.quran, player: { ...now.quran.player, voice } },
    }));
  const place = () => settings.read().quran.heard;
  return { settings, phone, car, start, hear, choose, place };
}

test('what was heard last, in the car or on the phone, is the place of both', () => {
  const { phone, car, start, hear, place } = phoneAndCar();
  const first = start();
  hear(18, 10);
  car.place = JSON.stringify({ surah: 36, ayah: 5, at: 900 });
  first.link.takeFromCar();
  expect(place()).toMatchObject({ surah: 18, ayah: 10 });

  const { writes } = phone;
  first.link.takePlace({ surah: 36, ayah: 6, at: 2000, playlist: 'sleep' });
  expect(place()).toEqual({ surah: 36, ayah: 6, playlist: 'sleep' });
  expect(phone.writes).toBe(writes); // the car knows its own place
  first.stop();

  phone.time = 3000;
  car.place = { surah: 67, ayah: 1, at: 2500 };
  const second = start();
  expect(place()).toMatchObject({ surah: 67, ayah: 1 });
  phone.time = 4000;
  second.link.recitationStarted(); // there again, on the phone
  second.link.takePlace({ surah: 1, ayah: 1, at: 3500 });
  expect(place()).toMatchObject({ surah: 67, ayah: 1 });
  expect(second.link.heardStamp).toEqual({ surah: 67, ayah: 1, at: 4000 });
  second.stop();

  phone.time = 1e12; // a wrong clock
  car.place = { surah: 2, ayah: 1, at: 1e12 };
  start().stop();
  phone.time = 5000;
  const { link } = start();
  expect(place()).toMatchObject({ surah: 2, ayah: 1 });
  link.takePlace({ surah: 4, ayah: 1, at: 6000 });
  expect(place()).toMatchObject({ surah: 4, ayah: 1 });
});

test('a voice chosen in the car is taken once, unless another was chosen on the phone since', () => {
  const { settings, phone, car, start, choose } = phoneAndCar();
  const voice = () => settings.read().quran.player.voice;
  const { link } = start();
  car.voice = JSON.stringify({ voice: 'translation', at: 5 });
  car.files = true;
  link.takeFromCar();
  expect([voice(), phone.files]).toEqual(['translation', 1]);
  choose('recitation');
  link.takeFromCar();
  expect([voice(), phone.files]).toEqual(['recitation', 1]);
  car.voice = JSON.stringify({ voice: 'translation', at: 6 });
  choose('both');
  link.takeFromCar();
  expect(voice()).toBe('both');
});
