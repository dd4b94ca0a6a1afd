// The choices that the settings offer and the limits they keep. The order of a list is the order on the screen.

// Adhan
export const ADJUSTMENT_LIMIT = 30;
export const ADHAN_STYLES = ['makkah', 'madinah', 'egyptian'] as const;
export type AdhanStyle = (typeof ADHAN_STYLES)[number];
export const ADHAN_SOUNDS = ['adhan', 'vibrate', 'silent'] as const;
export type AdhanSound = (typeof ADHAN_SOUNDS)[number];
export const ADHAN_VOLUME_OPTIONS = [100, 75, 50, 25] as const;
export const ADHAN_WORDS = ['translation', 'arabic', 'off'] as const;
export const DUA_MODES = ['play', 'show', 'off'] as const;
export type DuaMode = (typeof DUA_MODES)[number];

// Fasting, the companion and the Hijri years a record may name
export const FASTING_REMINDERS = ['all', 'special', 'off'] as const;
export const COMPANION_LEVELS = ['quiet', 'gentle', 'full'] as const;
export type CompanionLevel = (typeof COMPANION_LEVELS)[number];
export const HIJRI_YEAR_MIN = 1400;
export const HIJRI_YEAR_MAX = 1600;

// Stage and display
export const STAGE_KINDS = ['prayer', 'season', 'ayah', 'names', 'falak', 'calendar'] as const;
export type StageKind = (typeof STAGE_KINDS)[number];
export const STAGE_SLOT_OPTIONS = [5, 10, 0] as const;
export const FOCUS_MINUTES_OPTIONS = [10, 15, 20, 30] as const;
export const CALLIGRAPHY_PALETTES = ['gold', 'silver', 'rose', 'emerald', 'lapis'] as const;
export const ANIMATION_LEVELS = ['full', 'reduced', 'off'] as const;
export const TEXT_SIZES = ['standard', 'larger'] as const;
export const PRAYER_LOOKS = ['card', 'falak'] as const;
export const BRIGHTNESS_OPTIONS = [100, 85, 70, 55, 40] as const;
export const TV_CLOCKS = ['12', '24'] as const;

/** The landscapes behind the home stage, by the names of their pictures. */
export const SCENE_IDS = [
  'black-hole',
  'coast-domes',
  'earth-dawn',
  'lake-mosque',
  'mars-sunset',
  'milky-way',
  'misty-valley',
  'nebula',
  'orion-eso',
  'orion-nebula',
  'ring-galaxy',
  'solar-eclipse',
  'spiral-galaxy',
] as const;
export type SceneId = (typeof SCENE_IDS)[number];

// Quran
export const DEFAULT_TRANSLATION = 'en';
export const DEFAULT_TRANSLITERATION = 'en-translit';

export const VERSE_SIZES = ['small', 'medium', 'large', 'xlarge'] as const;
/** Smallest, largest and usual text size of the reader. */
export const QURAN_SIZE_LIMITS = {
  arabic: [22, 60, 30],
  translit: [12, 26, 15.5],
  translation: [14, 30, 18],
} as const;
export const QURAN_SIDES = ['read', 'listen', 'hifz'] as const;
export type QuranSide = (typeof QURAN_SIDES)[number];
export const QURAN_SEGS = ['surah', 'juz', 'page', 'saved'] as const;
export type QuranSeg = (typeof QURAN_SEGS)[number];
export const READ_MODES = ['page', 'verse'] as const;
export type ReadMode = (typeof READ_MODES)[number];
export const SCRIPT_QUESTIONS = ['unseen', 'shown', 'later'] as const;

// Player
export const VOICE_MODES = ['recitation', 'translation', 'both'] as const;
export type VoiceMode = (typeof VOICE_MODES)[number];
export const REPEAT_MODES = ['off', 'ayah', 'page', 'surah', 'range'] as const;
export type RepeatMode = (typeof REPEAT_MODES)[number];
/** 0 repeats without end. */
export const REPEAT_COUNTS = [2, 3, 5, 10, 0] as const;
/** Milliseconds of quiet after an ayah; -1 is as long as the ayah was. */
export const PLAYER_PAUSE_OPTIONS = [0, 2000, 5000, -1] as const;
export const PLAYER_SPEED_OPTIONS = [0.75, 0.9, 1, 1.25, 1.5] as const;
export const PLAYER_DOCKS = ['slim', 'full'] as const;
export type PlayerDock = (typeof PLAYER_DOCKS)[number];
/** The playlists that come with the app. */
export const READY_PLAYLIST_IDS = ['sleep', 'night', 'prayer', 'ruqyah', 'friday', 'kursi'] as const;
export type ReadyPlaylistId = (typeof READY_PLAYLIST_IDS)[number];

// The user's readings, bookmarks, playlists and notes
export const BOOKMARKS_MAX = 100;
export const READING_COLORS = ['gold', 'aqua', 'green', 'rose'] as const;
export type ReadingColor = (typeof READING_COLORS)[number];
export const READINGS_MAX = 4;
export const READING_NAME_MAX = 24;
/** Id of the first reading. Plans use it even before that reading exists. */
export const FIRST_READING_ID = 'r1';
export const OWN_PLAYLISTS_MAX = 24;
export const OWN_PLAYLIST_ITEMS_MAX = 120;
export const PLAYLIST_NAME_MAX = 40;
export const NOTES_MAX = 500;
export const NOTE_MAX_CHARS = 1000;

// Hifz
export const HIFZ_WHOS = ['adult', 'child'] as const;
export const HIFZ_LESSON_UNITS = ['ayah', 'half', 'page'] as const;
export const HIFZ_LESSON_SIZES = [3, 5, 10] as const;
export const HIFZ_REPEAT_PRESETS = [3, 10, 20] as const;
export const HIFZ_REPEATS_MAX = 20;
export const HIFZ_SPACINGS = ['close', 'standard', 'wide'] as const;
export type HifzSpacing = (typeof HIFZ_SPACINGS)[number];
export const HIFZ_HINTS = ['gentle', 'standard', 'firm'] as const;
export type HifzHint = (typeof HIFZ_HINTS)[number];
export const HIFZ_TERMS = ['south-asian', 'arabic', 'none'] as const;
/** Minutes of a day's session; 0 is without limit. */
export const HIFZ_BUDGETS = [15, 20, 30, 0] as const;
