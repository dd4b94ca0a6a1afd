import * as v from 'valibot';
import { DEFAULT_RECITER } from '@/core/content/built-in-voices';
import { quranLayers, quranPacks, scriptLayers } from '@/core/content/list';
import { currentPackId } from '@/core/content/packs';
import { isContentId, type QuranLayer } from '@/core/content/terms';
import { FAJR_ENDS, HIJRI_ADJUST_LIMIT, KNOWN_METHODS, perPrayer, SCHOOLS } from '@/core/prayer/terms';
import { DEFAULT_SCRIPT } from '@/core/quran/surahs';
import { QURAN_COLLECTIONS } from '@/core/quran/verses';
import {
  integerBetween,
  latitude,
  longitude,
  minuteOfDay,
  numberBetween,
  oneOf,
  optional,
  orNull,
  record,
  roundedBetween,
  zoneName,
} from './fields';
import { masjidSchema, masjidTodaySchema, savedMasjidsSchema } from './masjid';
import { fridaySchema } from './masjid-times';
import {
  ayahRecord,
  bookmarksSchema,
  notesSchema,
  plansSchema,
  playlistsSchema,
  readingPlaceSchema,
  readingsSchema,
  userItemId,
  yearlyOptInSchema,
} from './reading';
import * as terms from './terms';

// All settings of the user. Each line gives a field's type, the values it accepts, and its default.

const flag = (byDefault: boolean) => v.fallback(v.boolean(), byDefault);
const number = (min: number, max: number, byDefault: number) =>
  v.fallback(numberBetween(min, max), byDefault);
const wholeNumber = (min: number, max: number, byDefault: number) =>
  v.fallback(roundedBetween(min, max), byDefault);
const size = ([min, max, usual]: readonly [number, number, number]) => number(min, max, usual);

/** A record within the document. If anything else is stored there, every field takes its default. */
const section = <Entries extends v.ObjectEntries>(entries: Entries) => {
  const fields = v.object(entries);
  return v.fallback(fields, () => v.parse(fields, {}));
};

/** Needs both coordinates. */
export const locationSchema = record({
  label: v.fallback(v.string(), ''),
  lat: latitude,
  lng: longitude,
  zone: optional(zoneName),
});

/** Keeps an id that the content list lacks, since its text or voice may come back, but not an id of another kind. */
const contentId = v.pipe(v.string(), v.check(isContentId));
const layerId = (kind: QuranLayer['kind']) =>
  v.pipe(
    contentId,
    v.check((id) => quranLayers().every((layer) => layer.id !== id || layer.kind === kind)),
  );
const scriptId = v.pipe(
  contentId,
  v.check((id) =>
    quranLayers().every((layer) => layer.id !== id || scriptLayers().some((script) => script.id === id)),
  ),
);
const reciterId = v.pipe(
  contentId,
  v.transform(currentPackId),
  v.check((id) => quranPacks().every((pack) => pack.id !== id || pack.kind === 'recitation')),
);
const orOff = (id: v.GenericSchema<string, string>) => v.union([v.literal('off'), id]);

const adhan = section({
  style: oneOf(terms.ADHAN_STYLES, 'makkah'),
  windowNotice: flag(true),
  enabled: section(perPrayer(() => flag(true))),
  delayMinutes: section(perPrayer(() => wholeNumber(0, 1440, 0))),
  /** True unless the sound is "adhan". */
  silent: section(perPrayer(() => flag(false))),
  sound: section(perPrayer(() => oneOf(terms.ADHAN_SOUNDS, 'adhan'))),
  volume: oneOf(terms.ADHAN_VOLUME_OPTIONS, 100),
  words: oneOf(terms.ADHAN_WORDS, 'translation'),
  transliteration: flag(true),
  dua: oneOf(terms.DUA_MODES, 'show'),
  artMode: flag(true),
  inCar: flag(false),
});

const ambient = section({
  ayah: flag(true),
  names: flag(true),
  calligraphy: oneOf(terms.CALLIGRAPHY_PALETTES, 'gold'),
  calendar: flag(true),
  focusMinutes: oneOf(terms.FOCUS_MINUTES_OPTIONS, 20),
  scene: oneOf(['rotate', ...terms.SCENE_IDS], 'rotate'),
  falak: flag(true),
  slotMinutes: oneOf(terms.STAGE_SLOT_OPTIONS, 10),
  stageMode: oneOf(terms.STAGE_KINDS, 'prayer'),
  railIqamah: flag(false),
});

const player = section({
  repeat: oneOf(terms.REPEAT_MODES, 'off'),
  repeatCount: oneOf(terms.REPEAT_COUNTS, 3),
  pauseAfterMs: oneOf(terms.PLAYER_PAUSE_OPTIONS, 0),
  rate: oneOf(terms.PLAYER_SPEED_OPTIONS, 1),
  continueNext: flag(true),
  voice: oneOf(terms.VOICE_MODES, 'recitation'),
  pauseAtSajdah: flag(false),
  dock: oneOf(terms.PLAYER_DOCKS, 'slim'),
});

const voice = optional(v.picklist(terms.VOICE_MODES));
const playlistVoices = record(
  Object.fromEntries(terms.READY_PLAYLIST_IDS.map((id) => [id, voice])) as Record<
    terms.ReadyPlaylistId,
    typeof voice
  >,
);

const quran = section({
  showArabic: flag(true),
  showTranslation: flag(true),
  collection: oneOf(['all', ...QURAN_COLLECTIONS], 'all'),
  transliteration: v.fallback(orOff(layerId('transliteration')), terms.DEFAULT_TRANSLITERATION),
  translation: v.fallback(orOff(layerId('translation')), terms.DEFAULT_TRANSLATION),
  /** The translation to show when translations are switched on again. */
  lastTranslation: v.fallback(layerId('translation'), terms.DEFAULT_TRANSLATION),
  script: v.fallback(scriptId, DEFAULT_SCRIPT),
  reciter: v.fallback(reciterId, DEFAULT_RECITER),
  player,
  playlists: playlistsSchema,
  playlistVoices: v.fallback(playlistVoices, () => ({})),
  /** The last ayah played on the tab's Listen side. */
  heard: orNull(ayahRecord({ playlist: orNull(userItemId) })),
  followWords: flag(true),
  /** The place of the active reading. */
  resume: orNull(readingPlaceSchema),
  readings: readingsSchema,
  /** Id of the active reading. */
  reading: orNull(v.string()),
  plans: plansSchema,
  bookmarks: bookmarksSchema,
  notes: notesSchema,
  side: oneOf(terms.QURAN_SIDES, 'read'),
  seg: oneOf(terms.QURAN_SEGS, 'surah'),
  listGrid: flag(false),
  readMode: oneOf(terms.READ_MODES, 'verse'),
  verseSize: oneOf(terms.VERSE_SIZES, 'small'),
  sizes: section({
    arabic: size(terms.QURAN_SIZE_LIMITS.arabic),
    translit: size(terms.QURAN_SIZE_LIMITS.translit),
    translation: size(terms.QURAN_SIZE_LIMITS.translation),
  }),
  tajweed: flag(false),
  nativeText: flag(true),
  scriptAsked: flag(false),
  scriptQuestion: oneOf(terms.SCRIPT_QUESTIONS, 'unseen'),
  carDownloads: oneOf(['any', 'wifi'], 'any'),
});

const surahNumber = integerBetween(1, 114);
const ayahCount = v.fallback(numberBetween(0, 286), 0);
const ayahNumber = v.fallback(numberBetween(1, 286), 1);

const hifz = section({
  who: oneOf(terms.HIFZ_WHOS, 'adult'),
  setup: flag(false),
  lessonUnit: oneOf(terms.HIFZ_LESSON_UNITS, 'ayah'),
  newAyahs: wholeNumber(1, 20, 5),
  repeats: wholeNumber(1, terms.HIFZ_REPEATS_MAX, 3),
  joinRepeats: wholeNumber(0, 3, 1),
  budget: oneOf(terms.HIFZ_BUDGETS, 20),
  spacing: oneOf(terms.HIFZ_SPACINGS, 'standard'),
  terms: oneOf(terms.HIFZ_TERMS, 'south-asian'),
  hint: oneOf(terms.HIFZ_HINTS, 'standard'),
  stallSeconds: number(3, 12, 6),
  talqin: flag(true),
  haptics: flag(true),
  breathGroups: flag(true),
  showMeaning: flag(true),
  opening: section({ dua: flag(true) }),
  learnedUpTo: orNull(v.object({ surah: surahNumber, ayah: ayahCount })),
  /** The last recitation check. */
  last: orNull(
    v.object({
      surah: surahNumber,
      from: ayahNumber,
      to: ayahNumber,
      clean: ayahCount,
      prompted: ayahCount,
      corrected: ayahCount,
      at: number(0, Number.MAX_SAFE_INTEGER, 0),
    }),
  ),
});

export const settingsSchema = v.object({
  schemaVersion: v.fallback(v.literal(3), 3),
  setupComplete: flag(false),
  location: v.fallback(locationSchema, () => ({ label: 'Chicago, Illinois', lat: 41.85, lng: -87.65 })),
  followLocation: flag(false),
  followClosed: flag(false),
  method: oneOf(KNOWN_METHODS, 'mwl'),
  school: oneOf(SCHOOLS, 'hanafi'),
  schoolAsked: flag(false),
  fajrDisplayEnd: oneOf(FAJR_ENDS, 'isfar'),
  adjustments: section(perPrayer(() => wholeNumber(-terms.ADJUSTMENT_LIMIT, terms.ADJUSTMENT_LIMIT, 0))),
  adhan,
  hijriAdjustDays: wholeNumber(-HIJRI_ADJUST_LIMIT, HIJRI_ADJUST_LIMIT, 0),
  hijriAtMaghrib: flag(false),
  fastingReminders: oneOf(terms.FASTING_REMINDERS, 'all'),
  ambient,
  quran,
  listener: section({ stallSeconds: number(2, 10, 4.5), showEngine: flag(false) }),
  hifz,
  masjid: masjidSchema,
  friday: fridaySchema,
  savedMasjids: savedMasjidsSchema,
  /** A masjid followed for one day only. */
  masjidToday: masjidTodaySchema,
  ramadan: section({ taraweeh: orNull(minuteOfDay), quranGoal: flag(false) }),
  companion: section({ level: oneOf(terms.COMPANION_LEVELS, 'gentle'), asked: flag(false) }),
  fasting: yearlyOptInSchema,
  shawwal: yearlyOptInSchema,
  display: section({
    brightness: oneOf(terms.BRIGHTNESS_OPTIONS, 100),
    burnIn: flag(true),
    animation: oneOf(terms.ANIMATION_LEVELS, 'full'),
    textSize: oneOf(terms.TEXT_SIZES, 'standard'),
    contrastFocus: flag(false),
    prayerLook: oneOf(terms.PRAYER_LOOKS, 'card'),
    clock: oneOf(terms.TV_CLOCKS, '12'),
  }),
});

export type Settings = v.InferOutput<typeof settingsSchema>;
export type Location = Settings['location'];
export type AdhanSettings = Settings['adhan'];
export type AmbientSettings = Settings['ambient'];
export type QuranSettings = Settings['quran'];
export type PlayerSettings = QuranSettings['player'];
export type HifzSettings = Settings['hifz'];
export type DisplaySettings = Settings['display'];

/** Fields of one device, which it never takes from another device. */
export const DEVICE_FIELDS = [
  'adhan.sound',
  'adhan.silent',
  'quran.player.rate',
  'display.textSize',
  'quran.sizes',
  'quran.verseSize',
  'display.clock',
  'followClosed',
] as const;

/** Fields that a TV's settings never get, not even with their defaults. `core/tv/patches.ts` lists what is sent. */
export const PRIVATE_FIELDS = ['companion', 'fasting', 'shawwal', 'savedMasjids'] as const;

export const defaultSettings = (): Settings => v.parse(settingsSchema, {});

export const withQuran = (settings: Settings, quran: Partial<QuranSettings>): Settings => ({
  ...settings,
  quran: { ...settings.quran, ...quran },
});
