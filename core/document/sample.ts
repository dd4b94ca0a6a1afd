import { FARD, perPrayer } from '@/core/prayer/terms';
import { SURAHS } from '@/core/quran/surahs';
import { defaultSettings, type Settings } from './document';
import { createFriday } from './masjid-times';
import { noteKey } from './reading';
import { READING_COLORS } from './terms';

/** For tests and benchmarks: settings with every list filled, or filled to a `share`. */
export function fullSettings(share = 1): Settings {
  const many = <Value>(count: number, make: (n: number) => Value): Value[] =>
    Array.from({ length: Math.ceil(count * share) }, (_, n) => make(n));
  const settings = defaultSettings();
  const readings = READING_COLORS.map((color, n) => ({ id: `r${n + 1}`, name: `Reading ${n + 1}`, color }));
  const masjid = {
    ...settings.masjid,
    place: { id: 'm1', name: 'Masjid An-Noor', lat: 41.9, lng: -87.7, website: 'https://noor.example' },
    iqamah: perPrayer(() => ({ mode: 'after' as const, minutes: 15 })),
    changes: many(60, (n) => ({
      from: `2026-03-${String(10 + Math.floor(n / 5)).padStart(2, '0')}`,
      prayer: FARD[n % 5],
      rule: { mode: 'at' as const, minutes: 300 + n },
    })),
    listedAdhan: {
      from: '2026-03-01',
      times: perPrayer((prayer) => many(121, (n) => FARD.indexOf(prayer) * 200 + n)),
    },
  };
  const friday = createFriday('Masjid An-Noor', [{ khutbah: 780, prayer: 810, label: 'First' }]);
  return {
    ...settings,
    setupComplete: true,
    schoolAsked: true,
    location: { label: 'Évry, Île-de-France', lat: 48.63, lng: 2.44, zone: 'Europe/Paris' },
    masjid,
    friday,
    savedMasjids: many(20, (n) => ({
      masjid,
      friday,
      taraweeh: 1290,
      savedAt: new Date(n * 1e9).toISOString(),
    })),
    masjidToday: { ...masjid.place, id: 'm2', until: '2026-03-14', masjid: null, friday: null },
    ramadan: { taraweeh: 1290, quranGoal: true },
    fasting: { optIn: true, askedYear: 1447 },
    hifz: {
      ...settings.hifz,
      learnedUpTo: { surah: 78, ayah: 40 },
      last: { surah: 78, from: 1, to: 40, clean: 38, prompted: 1, corrected: 1, at: 1.7e12 },
    },
    quran: {
      ...settings.quran,
      resume: { surah: 2, ayah: 255 },
      readings: readings.map((reading, n) => ({ ...reading, surah: n + 2, ayah: n === 0 ? 255 : 7 })),
      reading: 'r1',
      heard: { surah: 36, ayah: 12, playlist: 'p1' },
      playlistVoices: { night: 'both' },
      bookmarks: many(100, (n) => ({ surah: 2, ayah: n + 1, at: 1.7e12 + n, ...(n % 2 && { page: n + 1 }) })),
      notes: Object.fromEntries(
        many(500, (n) => [noteKey(2 + (n % 3), 1 + Math.floor(n / 3)), `${n} `.repeat(80).trim()]),
      ),
      playlists: many(24, (n) => ({
        id: `p${n}`,
        name: `Before sleep ${n}`,
        items: many(120, (m) => ({ surah: (m % 114) + 1, from: 1, to: SURAHS[m % 114].ayahs })),
        voice: 'both' as const,
      })),
      plans: readings.map(({ id }, n) => ({
        kind: 'paced' as const,
        reading: id,
        remind: true,
        startDay: 19_000,
        startIdx: 0,
        pos: 3000 + n,
        goal: 'year' as const,
        days: 1000,
        after: [...FARD],
        today: { day: 19_801, from: 3000, to: 3010, pages: 2 },
        hist: many(800, (day) => 19_001 + day),
      })),
    },
  };
}
