/** What the tests of all screens open, and with which settings. */
import { readdirSync } from 'node:fs';
import { masjidKey } from '@/core/masjid/in-force';
import { perPrayer } from '@/core/prayer/terms';
import { LONDONER } from './kit';

export const masjid = {
  ...LONDONER.masjid,
  iqamah: perPrayer(() => ({ mode: 'after' as const, minutes: 20 })),
};

/** The addresses that need parameters, with some. */
export const samples = (tv: string): Record<string, string> => ({
  'surah/[n]': 'surah/18',
  'settings/[section]': 'settings/calendar',
  choose: 'choose?row=method',
  time: 'time?row=taraweeh',
  iqamah: 'iqamah?prayer=isha',
  verse: 'verse?ref=2:255',
  adhan: 'adhan?prayer=dhuhr',
  'masjid-page': `masjid-page?key=${encodeURIComponent(masjidKey(masjid, LONDONER.friday))}`,
  'tvs/[tv]': `tvs/${tv}`,
  'tvs/send': `tvs/send?tv=${tv}`,
  'tvs/settings': `tvs/settings?tv=${tv}`,
  'tvs/surah': `tvs/surah?tv=${tv}`,
});

/** The addresses of the app, but for its first run. */
export const ROUTES = readdirSync('app', { recursive: true, encoding: 'utf8' })
  .filter((file) => file.endsWith('.tsx') && !/_layout|not-found|first-run/.test(file))
  .map((file) => file.replace('(tabs)/', '').replace(/(\/?index)?\.tsx$/, ''));

export const RAMADAN = '2026-02-25T12:00:00Z';
const YESTERDAY = Date.UTC(2026, 1, 24) / 86_400_000;
const reading = (id: string, name: string, surah: number, ayah: number) => ({ id, name, surah, ayah });
/** Settings after a year with the app, with the widest names. */
export const LIVED_IN = {
  masjid,
  fasting: { optIn: true, askedYear: 1447 },
  hifz: { ...LONDONER.hifz, setup: true },
  quran: {
    ...LONDONER.quran,
    resume: { surah: 23, ayah: 5 },
    heard: { surah: 60, ayah: 5, playlist: null },
    reading: 'own',
    readings: [
      { ...reading('own', 'My reading', 23, 5), color: 'gold' as const },
      { ...reading('tafsir', 'Tafsir with Yusuf', 2, 255), color: 'aqua' as const },
    ],
    bookmarks: [
      { surah: 2, ayah: 255, at: 1 },
      { surah: 18, ayah: 1, at: 2, page: 293 },
    ],
    playlists: [{ id: 'own', name: 'My revision', items: [{ surah: 2, from: 255, to: 257 }] }],
    player: { ...LONDONER.quran.player, dock: 'full' as const },
  },
};
export const LEARNED = {
  lessons: [{ surah: 113, from: 1, to: 5, day: YESTERDAY, mark: 'clean' }],
  migrated: true,
};
